// The model that the object shows, and the queries that test against it.

#include "world/objects/DamageableObject.h"
#include "effects/passes/ModelPasses.h"
#include "effects/passes/SpecularPass.h"
#include "engine/scene/NiPick.h"
#include "geometry/HullVolume.h"
#include "models/ModelTree.h"
#include "models/RKModelManager.h"
#include "world/lod/LODModelManager.h"

#include <cmath>

// Puts a model under the object and answers picks and hull queries against it. An LODModel comes
// as an instance, which may have a hull and collision trees; a plain cloned node clears the
// instance, so the hull queries then find nothing cut and picks go to the base class.
// BeginClonedModel shows a copy for a while and keeps the real model hidden in savedModel, where a
// model installed meanwhile waits too. Each BeginClonedModel needs its EndClonedModel, because
// clonedModelRequests counts them and the last one brings the real model back.
void DamageableObject::SetupModel(const char* name)
{
    if (LODModel* const model = g_kLODModelManager.GetModel(name)) {
        InstallInstanceOf(*model);
    } else if (const NiPointer<NiNode> plain = g_kModelManager.CloneModel(name)) {
        instance.reset();
        InstallModelNode(*plain);
    } else if (name && GetNiObject()) {
        // An unknown name leaves the present model and its modelName as they were.
        return;
    }
    modelName = name;
}

void DamageableObject::InstallInstanceOf(LODModel& model)
{
    // SplitPieces numbers loose parts with cutPieces and looks them up in pieces. Kept entries
    // would make old piece objects show parts of the new hull.
    pieces.clear();
    cutPieces = 0;
    instance = model.CreateInstance();
    instance->SetDamageSwitches({damageGeometryEnabled, volumeDamageGeometryEnabled, breakableComponentsEnabled});
    InstallModelNode(instance->GetNode());
    // Comes after the install, because it works on the installed nodes.
    if (dead)
        DisableGlowAlphaMaps();
}

// While a clone stands in, the new model waits behind it.
void DamageableObject::InstallModelNode(NiAVObject& node)
{
    if (savedModel)
        HideBehindClone(node);
    else
        SetNiObject(&node);
    node.Update(0);
}

OBBModel* DamageableObject::GetCollisionRoot() const { return instance ? instance->GetCollisionRoot() : nullptr; }

// -- Queries ----------------------------------------------------------------------------------------------------------

bool DamageableObject::IsInsideHull(const NiPoint3& modelPoint) const
{
    const HullVolume* const hull = instance ? instance->GetHull() : nullptr;
    // The hull is asked in world space.
    return hull && hull->Contains(GetNode()->GetWorld().Apply(modelPoint));
}

// Takes a world-space place, unlike IsInsideHull and FindPointOnHull, which take model space.
bool DamageableObject::IsCutAway(const NiPoint3& place) const
{
    const HullVolume* const hull = instance ? instance->GetHull() : nullptr;
    return hull && hull->IsCutAway(place);
}

// The point itself comes back when it is still solid or nothing was ever cut. Otherwise it moves
// to solid hull nearby, and the result is empty if there is none.
std::optional<NiPoint3> DamageableObject::FindPointOnHull(const NiPoint3& modelPoint) const
{
    const HullVolume* const hull = instance ? instance->GetHull() : nullptr;
    if (!hull || GetDamageVolumes().empty())
        return modelPoint;
    const NiPoint3 place = GetNode()->GetWorld().Apply(modelPoint);
    if (!hull->IsCutAway(place))
        return modelPoint;
    const std::optional<NiPoint3> solid = hull->FindSolidNear(place);
    return solid ? std::optional(ToModelSpace(*solid)) : std::nullopt;
}

bool DamageableObject::PickSegment(const NiPoint3& start, const NiPoint3& offset, NiPick& pick)
{
    const OBBModel* const trees = GetCollisionRoot();
    // The trees belong to the instance, so picks still meet the real model while a clone is shown.
    return trees ? trees->PickSegment(start, offset, pick) : PhysicsObjectClass::PickSegment(start, offset, pick);
}

bool DamageableObject::PickRay(const NiPoint3& origin, const NiPoint3& direction, NiPick& pick)
{
    const OBBModel* const trees = GetCollisionRoot();
    return trees ? trees->PickRay(origin, direction, pick) : PhysicsObjectClass::PickRay(origin, direction, pick);
}

bool DamageableObject::SegmentHitTest(const NiPoint3& start, const NiPoint3& end, NiPoint3& point, NiPoint3& normal,
                                      bool)
{
    NiPick pick;
    pick.pickType = NiPick::PICK_FIRST;
    // Distance counts in lengths of the offset: on a segment 50 long, a hit 20 from the start has
    // 0.4, and 1 or more lies past the end. Without a hit, point and normal stay untouched.
    if (!PickSegment(start, end - start, pick) || pick.GetRecords().front().distance >= 1)
        return false;
    point = pick.GetRecords().front().point;
    normal = pick.GetRecords().front().normal;
    return true;
}

// -- Looks ------------------------------------------------------------------------------------------------------------

void DamageableObject::ApplyGlowTextures()
{
    if (instance && !dead)
        instance->ApplyGlowTextures();
}

void DamageableObject::DisableGlowAlphaMaps()
{
    // The hidden real model must go dark too, or its glow would return with EndClonedModel.
    for (NiAVObject* model : {GetNiObject(), savedModel.Get()})
        if (model) {
            RemoveGlowAlphaMapFromTree(model);
            if (dead) // its lights never come on again
                UnmarkGlowingShapes(model);
            model->UpdateProperties();
        }
}

void DamageableObject::SetSpecularKs(float ks)
{
    // NaN or infinity keeps the old value, which is then applied again.
    if (std::isfinite(ks))
        specularKs = ks;
    if (instance)
        SpecularPass::SetKsInTree(instance->GetNode(), specularKs);
}

// -- The cloned model -------------------------------------------------------------------------------------------------

void DamageableObject::BeginClonedModel()
{
    // This reference keeps the real model alive while SetNiObject puts the clone in its place.
    const NiPointer<NiAVObject> real = GetNiObject();
    // Counts even when no clone is made, so that nested calls stay balanced: after two requests,
    // the first EndClonedModel leaves 1 and changes nothing, the second restores.
    if (++clonedModelRequests > 1 || !real || savedModel)
        return;
    const NiAVObject* const level = instance ? instance->GetVisibleLevel() : nullptr;
    const NiPointer<NiAVObject> clone = static_cast<NiAVObject*>((level ? level : real.Get())->Clone().Get());
    if (level)
        clone->SetLocal(real->GetLocal() * level->GetLocal()); // the switch node has the model's scale
    UniquifyGeometryInTree(clone);
    clone->AttachProperty(new NiVertexColorProperty(NiVertexColorProperty::SOURCE_AMB_DIFF));
    SetNiObject(clone);
    clone->UpdateEffects();
    HideBehindClone(*real);
    GetNode()->Update(gameClock.gameTime);
}

// The real model stays in the scene graph, so its bounding-box trees follow the object wherever it goes.
void DamageableObject::HideBehindClone(NiAVObject& model)
{
    // A model that already waited gives way to the newer one.
    GetNode()->DetachChild(savedModel);
    savedModel = &model;
    savedModel->SetHidden(true);
    GetNode()->AttachChild(savedModel);
}

void DamageableObject::EndClonedModel()
{
    // A surplus call does nothing, so the count stays at zero or above.
    if (clonedModelRequests == 0 || --clonedModelRequests > 0 || !savedModel)
        return;
    savedModel->SetHidden(false);
    SetNiObject(savedModel);
    savedModel = nullptr;
    RefreshReplacedTextures();
    GetNode()->Update(gameClock.gameTime);
}

float DamageableObject::GetClonedModelRadius() const { return savedModel ? savedModel->GetWorldBound().radius : 0; }
