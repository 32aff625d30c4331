/*
 * Gives a ship's private model copy its fade and its stretch by rewriting vertex colours and
 * positions. Both requests are kept as optionals, and `Rebuild` makes the copy anew from whichever
 * are set. While a suitable copy exists, `SetFade` and `SetStretch` only update it in place. A
 * fade needs `PrepareFade` once per copy before `ApplyFade` can write its alphas.
 */
#include "ships/ModelCopy.h"

#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiProperty.h"
#include "models/ModelTree.h"
#include "platform/Random.h"
#include "world/objects/DamageableObject.h"

#include <algorithm>
#include <cmath>
#include <utility>

static NiTriShapeData* GetTriangleData(NiAVObject& object)
{
    const auto* shape = NiDynamicCast<NiTriShape>(&object);
    return shape ? shape->GetData() : nullptr;
}

// The shape must have data. The fade is written into vertex colours, so a shape without any first
// gets new data with opaque white for each vertex.
static void MakeFadeable(NiTriShape& shape)
{
    if (const NiTriShapeData& data = *shape.GetData(); data.GetColors().empty()) {
        NiVertexArrays arrays = data.GetArrays();
        arrays.colors.assign(arrays.vertices.size(), NiColorA(1, 1, 1, 1));
        const auto triangles = data.GetTriangles();
        shape.SetData(new NiTriShapeData(std::move(arrays), {triangles.begin(), triangles.end()}));
    }
    if (!shape.GetProperty<NiAlphaProperty>())
        shape.AttachProperty(new NiAlphaProperty);
    shape.GetProperty<NiAlphaProperty>()->SetBlend(true);

    // The alpha of a hull's texture is its glow mask, which must not count as transparency.
    if (!shape.GetProperty<NiTextureModeProperty>())
        shape.AttachProperty(new NiTextureModeProperty);
    shape.GetProperty<NiTextureModeProperty>()->SetApply(NiTextureModeProperty::APPLY_HIGHLIGHT);

    shape.AttachProperty(new NiVertexColorProperty(NiVertexColorProperty::SOURCE_AMB_DIFF));
}

// `parentToShip` leads from the space of the object's parent to that of the ship.
static void StretchTree(NiAVObject& object, const NiTransform& parentToShip, float factor)
{
    const NiTransform toShip = parentToShip * object.GetLocal();
    if (NiTriShapeData* data = GetTriangleData(object); data && toShip.scale > 0) {
        // Row 1 of the rotation is the ship's y axis as seen from the object, so vertices move
        // along the ship even if the part is turned.
        const NiPoint3 forward = toShip.rotation.GetRow(1), growth = forward * (factor - 1);
        // Adds the part's own offset, in its own units, so that all parts stretch about the ship's
        // origin. At scale 2, offset 4 and factor 1.25, a vertex at y = 3 lies at 10 in the ship;
        // it moves by 0.25 * (3 + 2) to 4.25, which lies at 12.5.
        const float originAhead = toShip.translation.y / toShip.scale;
        for (NiPoint3& vertex : data->GetVertices())
            vertex += growth * (forward.Dot(vertex) + originAhead);
        data->MarkChanged();
    }
    for (NiAVObject* child : object.GetChildren())
        if (child)
            StretchTree(*child, toShip, factor);
}

NiAVObject* ModelCopy::GetCopy() const { return owner.HasClonedModel() ? owner.GetNiObject() : nullptr; }

void ModelCopy::Rebuild()
{
    // The light must let go of the old copy before that is given up.
    if (playerLight)
        playerLight->DetachAllAffectedNodes();
    while (owner.GetClonedModelCount() > 0)
        owner.EndClonedModel();
    if (stretchSteps) {
        owner.BeginClonedModel();
        // A fresh copy has its original length, so all steps are applied at once.
        ApplyStretch(*stretchSteps);
    }
    if (fade) {
        owner.BeginClonedModel();
        if (NiAVObject* copy = GetCopy())
            PrepareFade(*copy);
        ApplyFade();
    }
}

// -- Fading -----------------------------------------------------------------------------------------------------------

void ModelCopy::SetFade(const Fade& newFade)
{
    // Compared before `fade` is overwritten. A change of `staysVisible` needs a new copy, because
    // the light is attached only during preparation.
    const bool isPrepared = fade && fade->staysVisible == newFade.staysVisible && GetCopy();
    fade = newFade;
    if (isPrepared)
        ApplyFade();
    else
        Rebuild();
}

void ModelCopy::EndFade()
{
    // The exchange returns the old request, so a second call in a row does nothing.
    if (std::exchange(fade, std::nullopt))
        Rebuild();
}

void ModelCopy::PrepareFade(NiAVObject& copy)
{
    ForEachObject(&copy, [](NiAVObject& object) {
        if (GetTriangleData(object))
            MakeFadeable(static_cast<NiTriShape&>(object));
    });
    if (fade->staysVisible) {
        if (!playerLight) {
            playerLight = new NiAmbientLight;
            playerLight->SetAmbient(NiColor::WHITE);
        }
        playerLight->AttachAffectedNode(&copy);
    }
    copy.UpdateProperties();
}

void ModelCopy::ApplyFade()
{
    constexpr float shimmer = 0.4f, playerAlpha = 0.3f;

    if (playerLight)
        playerLight->SetDimmer(fade->amount / 3);

    const float solidity = 1 - fade->amount;
    // Alpha runs from solidity * share up to solidity * (share + shimmer). At amount 0.5 that is
    // 0.05 to 0.25 when fading out and 0.15 to 0.35 when fading in. Fading in ends at amount 0
    // with a share of 1, so every vertex is then opaque.
    const float share = fade->isFadingIn ? (1 + shimmer) * solidity - shimmer : std::max(solidity - shimmer, 0.0f);
    const float lowest = solidity * share, perDraw = solidity * shimmer / Random::LARGEST;
    const float added = fade->staysVisible ? playerAlpha : 0;

    // One draw seeds a generator of our own. Else the level of detail on screen would change every later random number.
    auto noise = static_cast<std::uint32_t>(Random::Draw());
    ForEachObject(GetCopy(), [&](NiAVObject& object) {
        NiTriShapeData* const data = GetTriangleData(object);
        if (!data)
            return;
        std::uint32_t state = noise;
        for (NiColorA& color : data->GetColors()) {
            state = state * 1664525u + 1013904223u;
            const float alpha = lowest + perDraw * static_cast<float>(state >> 17); // 15 bits, as in a draw
            // Near the start of fading in, the share is negative, so alpha is cut at 0 before the
            // addition. The player's ship thus never falls below 0.3.
            color.a = std::min(std::max(alpha, 0.0f) + added, 1.0f);
        }
        // The next shape continues the sequence instead of repeating this one's pattern.
        noise = state;
        data->Revise();
    });
}

// -- Stretching -------------------------------------------------------------------------------------------------------

void ModelCopy::SetStretch(int steps)
{
    const std::optional<int> before = std::exchange(stretchSteps, steps);
    if (before && GetCopy())
        ApplyStretch(steps - *before);
    else
        Rebuild();
}

void ModelCopy::EndStretch()
{
    if (std::exchange(stretchSteps, std::nullopt))
        Rebuild();
}

void ModelCopy::ApplyStretch(int steps)
{
    if (NiAVObject* copy = GetCopy(); copy && steps != 0)
        StretchTree(*copy, {}, std::pow(STRETCH_PER_STEP, static_cast<float>(steps)));
}
