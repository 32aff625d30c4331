/*
 * Blends the vertices of a shape between its bind pose and its bones, and caches the result until
 * something it depends on changes. `SetBone` keeps the bone list and the bones' `skins` lists in
 * step, and `OnBoneMoved` merely marks the result as stale. `GetBentData` later copies the shape's
 * data if that has changed and calls `Bend`, which starts from the bind pose and adds the bones'
 * displacements. Cloning and loading also fill the list through `SetBone`, so that the links back
 * from the bones exist for them too.
 */
#include "engine/animation/NiSkinController.h"

#include "engine/meshes/NiTriShape.h"
#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"
#include "engine/scene/NiBone.h"

#include <algorithm>

// The size is taken from the member, which is declared before `bones` and so already holds the
// moved list.
NiSkinController::NiSkinController(std::vector<Influence> influences_)
    : influences(std::move(influences_)), bones(influences.size())
{}

NiSkinController::~NiSkinController()
{
    // Takes this controller out of the `skins` of its bones, which would otherwise keep a dangling
    // pointer.
    for (int i = 0; i < GetBoneCount(); ++i)
        SetBone(i, nullptr);
}

// Rule: a bone's `skins` names this controller once for each slot that holds the bone. Hence one
// entry is erased for the old bone and one added for the new, even if both are the same bone.
void NiSkinController::SetBone(int index, NiBone* bone)
{
    NiBone*& place = bones[static_cast<std::size_t>(index)];
    if (place)
        place->skins.erase(std::find(place->skins.begin(), place->skins.end(), this));
    place = bone;
    if (place)
        place->skins.push_back(this);
    OnBoneMoved();
}

// Clears one slot a call, the first that holds the bone, so a bone that serves two influences
// takes two calls. The bone must be in the list, since the index would otherwise lie past its end.
void NiSkinController::Forget(NiBone& bone)
{
    SetBone(static_cast<int>(std::find(bones.begin(), bones.end(), &bone) - bones.begin()), nullptr);
}

// Does no skinning, so several bones can move between two draws at the cost of one `Bend`. The
// bound is marked too because `ComputeWorldBound` depends on the bones.
void NiSkinController::OnBoneMoved()
{
    mustBend = true;
    if (NiAVObject* shape = GetTargetObject())
        shape->MarkBoundChanged();
}

NiTriShapeData* NiSkinController::GetTargetData() const
{
    // The cast relies on `AcceptsTarget`, which refuses all but NiTriShape.
    return GetTarget() ? static_cast<NiTriShape*>(GetTarget())->GetData() : nullptr;
}

const NiTriShapeData* NiSkinController::GetBentData()
{
    NiTriShapeData* const data = GetTargetData();
    if (!data)
        return nullptr;
    // `source` holds a reference, so new data cannot turn up at the old address and pass for the
    // same. The revision catches changes within the same data.
    if (data != source || data->GetRevision() != sourceRevision) {
        const std::span triangles = data->GetTriangles();
        bent = new NiTriShapeData(data->GetArrays(), {triangles.begin(), triangles.end()});
        source = data, sourceRevision = data->GetRevision();
        mustBend = true;
    }
    // `Bend` works in the shape's space, so a shape that moves while its bones rest needs new
    // vertices as well.
    const std::uint32_t revision = GetTargetObject()->GetWorldRevision();
    if (mustBend || shapeRevision != revision) {
        mustBend = false, shapeRevision = revision;
        Bend(*data);
    }
    return bent;
}

// Adds `weight * (moved.Apply(point) - point)` for each weighted point. Nearly all the time of skinning is spent here,
// so the transform and the subtraction are folded into one matrix, whose columns are held in vector registers.
static void AddDisplacement(const NiTransform& moved, std::span<const NiSkinController::Weight> weights,
                            std::span<const NiPoint3> from, std::span<NiPoint3> to)
{
    using Lanes [[gnu::vector_size(16)]] = float;
    const auto toLanes = [](const NiPoint3& p) { return Lanes{p.x, p.y, p.z, 0}; };
    // Columns of rotation * scale minus the unit matrix. For a quarter turn about Z, the first
    // column (0, 1, 0) becomes (-1, 1, 0): the point (1, 0, 0) moves by just that to (0, 1, 0),
    // and by half of it at weight 0.5.
    const Lanes perX = toLanes(moved.rotation.GetCol(0) * moved.scale - NiPoint3::UNIT_X),
                perY = toLanes(moved.rotation.GetCol(1) * moved.scale - NiPoint3::UNIT_Y),
                perZ = toLanes(moved.rotation.GetCol(2) * moved.scale - NiPoint3::UNIT_Z),
                offset = toLanes(moved.translation);
    for (const auto [vertex, weight] : weights) {
        // Weights can come from a stream, so an index beyond the vertices is skipped.
        if (vertex >= from.size())
            continue;
        // Read from the bind pose and not from `to`, which already contains the shares of earlier
        // bones.
        const NiPoint3& point = from[vertex];
        const Lanes step = (perX * point.x + perY * point.y + (perZ * point.z + offset)) * weight;
        to[vertex] += {step[0], step[1], step[2]};
    }
}

void NiSkinController::Bend(const NiTriShapeData& data)
{
    const NiTransform toShape = GetTargetObject()->GetWorld().Inverse();
    const std::span from = data.GetVertices(), normalsFrom = data.GetNormals();
    const std::span to = bent->GetVertices(), normalsTo = bent->GetNormals();
    const bool bendsNormals = flags & BENDS_NORMALS && !normalsFrom.empty();
    // Starting from the bind pose lets weights add up to less than 1: a vertex with 0.75 on one
    // bone goes three quarters of the way. It also wipes out the previous pose.
    std::copy(from.begin(), from.end(), to.begin());
    std::copy(normalsFrom.begin(), normalsFrom.end(), normalsTo.begin());

    // Each bone adds its weighted displacement of the vertex from the bind pose.
    for (std::size_t i = 0; i < bones.size(); ++i) {
        if (!bones[i])
            continue;
        // Read from right to left: shape space to bone space in the bind pose, on to the world
        // where the bone is now, and back to shape space. In the bind pose this gives the
        // identity, so nothing is displaced.
        const NiTransform moved = toShape * (bones[i]->GetWorld() * influences[i].rest);
        AddDisplacement(moved, influences[i].weights, from, to);
        // Normals are directions, so they take the rotation without translation or scale.
        if (bendsNormals)
            AddDisplacement({moved.rotation, NiPoint3::ZERO, 1}, influences[i].weights, normalsFrom, normalsTo);
    }
    bent->MarkChanged();
}

NiBound NiSkinController::ComputeWorldBound() const
{
    // A skinned vertex lies between the positions that its bones give it, and each of those lies within the bind pose's
    // bounding sphere as that bone transforms it.
    NiTriShapeData* const data = GetTargetData();
    if (!data)
        return {};
    // The shape's own sphere counts too, for weight left over or belonging to an empty slot holds
    // vertices back in the bind pose.
    NiBound bound = GetTargetObject()->GetWorld() * data->GetBound();
    for (std::size_t i = 0; i < bones.size(); ++i)
        if (bones[i])
            bound.Merge(bones[i]->GetWorld() * influences[i].rest * data->GetBound());
    return bound;
}

bool NiSkinController::AcceptsTarget(const NiAnimatable& candidate) const
{
    return candidate.IsKindOf(NiTriShape::ms_RTTI);
}

NI_CREATE_CLONE(NiSkinController)

void NiSkinController::CopyMembers(const NiSkinController& original, NiCloneMap& copies)
{
    NiTimeController::CopyMembers(original, copies);
    // The skinned copy and its revisions are not taken over, so the clone makes its own at its
    // first `GetBentData`.
    influences = original.influences;
    bones.resize(influences.size());
    // The clone is linked to the original's bones for now. `SetBone` enters it in their `skins`,
    // where a plain copy of the list would leave no entry for `PostClone` to erase.
    for (int i = 0; i < GetBoneCount(); ++i)
        SetBone(i, original.GetBone(i));
}

void NiSkinController::PostClone(const NiCloneMap& copies)
{
    NiTimeController::PostClone(copies);
    // Exchanges the original's bones for those that the map gives in their place.
    for (int i = 0; i < GetBoneCount(); ++i)
        SetBone(i, copies.Replace(GetBone(i)));
}

void NiSkinController::Fields(NiStream& stream)
{
    NiTimeController::Fields(stream);
    stream.List(influences, [&](Influence& influence) {
        stream.Values(influence.rest.rotation, influence.rest.translation, influence.rest.scale);
        stream.List(influence.weights, [&](Weight& weight) { stream.Values(weight.vertex, weight.weight); });
    });
    // The stream works on a copy, because pointers written straight into `bones` would bypass the
    // bones' `skins`.
    std::vector<NiBone*> links = bones;
    // When loading, the number of influences has just been read and `bones` does not match it yet.
    links.resize(influences.size());
    for (NiBone*& link : links)
        stream.Link(link);
    if (!stream.IsLoading())
        return;
    bones.resize(influences.size());
    for (int i = 0; i < GetBoneCount(); ++i)
        SetBone(i, links[static_cast<std::size_t>(i)]);
}
