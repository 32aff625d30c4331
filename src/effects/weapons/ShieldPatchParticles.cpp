/*
 * Keeps a pool of curved patches on an ellipsoid, one for each direction from which hits have
 * come. AddHit looks for a patch that already faces the hit and restarts it, or else attaches a
 * new one. A patch keeps its grid on the unit sphere and maps it onto the shield anew with each
 * hit, then flickers and fades in its own OnUpdate until it hides itself. The parent hides and
 * rests once no patch shows, so AddHit has to wake it first.
 */
#include "effects/weapons/ShieldPatchParticles.h"

#include "effects/EffectRandom.h"
#include "effects/Quads.h"
#include "effects/RenderState.h"
#include "effects/passes/GlowPass.h"

#include <algorithm>

class ShieldPatchParticles::PatchInstance : public NiTriShape {
    NI_CLASS(ShieldPatchParticles::PatchInstance, NiTriShape)

    explicit PatchInstance(const NiPoint3& radii_) : radii(radii_)
    {
        GlowPass::Include(*this, {RenderState::NewEmissiveMaterial(NiColor::BLACK, 0.5f)});
    }

    // Both vectors must have unit length. The limit of 0.9 is a cosine, so directions up to about
    // 26 degrees apart share a patch.
    bool Faces(const NiPoint3& other) const { return direction.Dot(other) > 0.9f; }

    void Hit(float time, const NiPoint3& direction_, const NiColorA& color, std::uint32_t count_, float size_)
    {
        hitTime = time, direction = direction_, opacity = color.a;
        // The grid depends on these two values alone, so a repeated hit of the same kind reuses
        // the buffers.
        if (!GetData() || count != count_ || size != size_) {
            count = count_, size = size_;
            BuildGrid();
        }
        const NiPoint3 side = direction.Perpendicular();
        // The rotation carries +y, the grid's middle, to the hit direction, and the stretch must
        // come after it. With radii 2, 4, 1 and a hit from +x, the middle goes from (0, 1, 0) to
        // (1, 0, 0) and then to (2, 0, 0).
        const NiMatrix3 ontoShield =
            NiMatrix3::Diagonal(radii.x, radii.y, radii.z) * NiMatrix3(side, direction, side.Cross(direction));
        // The source is the unit grid, since the vertices in the buffer still carry the previous
        // hit's mapping.
        std::ranges::transform(unitGrid, GetData()->GetVertices().begin(),
                               [&](const NiPoint3& point) { return ontoShield * point; });
        std::ranges::fill(GetData()->GetColors(), color);
        GetData()->MarkChanged();
        SetHidden(false);
        // The parent's bound leaves hidden patches out, so showing or hiding one changes it.
        MarkBoundChanged();
        Update(time);
    }

    void Hide()
    {
        SetHidden(true);
        MarkBoundChanged();
    }

protected:
    void OnUpdate(float time) override
    {
        constexpr float fadeTime = 3;
        if (IsHidden())
            return;
        if (time - hitTime >= fadeTime)
            return Hide();
        // A hit with an alpha of 0.8 is down to 0.4 after 1.5 seconds. The original alpha has to
        // be kept in a field, because the loop below overwrites the colours.
        const float strength = (1 - (time - hitTime) / fadeTime) * opacity;
        EffectNoise noise;
        // A fresh random factor for each vertex in each update makes the sparkle.
        for (NiColorA& vertexColor : GetData()->GetColors())
            vertexColor.a = strength * noise.NextFraction();
        GetData()->Revise();
    }

private:
    // A square piece of the unit sphere around +y.
    void BuildGrid()
    {
        // A count of 200 gives sqrt(100) + 1 = 11 vertices a side, 121 in all. At least 2 are
        // needed, or the step below would divide by zero.
        const int side = std::clamp(static_cast<int>(std::sqrt(count / 2) + 1), 2, 128);
        const float span = size * std::numbers::pi_v<float>, step = 1 / static_cast<float>(side - 1);
        NiVertexArrays arrays;
        std::vector<NiTriangle> triangles;
        for (int row = 0; row < side; ++row)
            for (int column = 0; column < side; ++column) {
                const NiPoint2 uv{static_cast<float>(column) * step, static_cast<float>(row) * step};
                // The middle of the texture has both angles at 0 and so lands on +y. With a size
                // of 0.5 each angle runs over 90 degrees, from -45 to 45.
                const float longitude = (uv.x - 0.5f) * span, latitude = (0.5f - uv.y) * span;
                arrays.vertices.emplace_back(std::sin(longitude) * std::cos(latitude),
                                             std::cos(longitude) * std::cos(latitude), std::sin(latitude));
                arrays.textures.push_back(uv);
                // Each vertex past the first row and column closes the cell between itself and its
                // neighbours in the previous row and column.
                if (const int v = column + row * side; row > 0 && column > 0) {
                    triangles.push_back(Quads::Triangle(v, v - side, v - 1));
                    triangles.push_back(Quads::Triangle(v - side, v - side - 1, v - 1));
                }
            }
        Quads::AddBackFaces(triangles);
        arrays.colors.resize(arrays.vertices.size());
        // The copy must be taken before the arrays are moved into the shape's data.
        unitGrid = arrays.vertices;
        SetData(new NiTriShapeData(std::move(arrays), std::move(triangles)));
    }

    const NiPoint3 radii;
    float hitTime = 0, opacity = 1;
    NiPoint3 direction;
    std::uint32_t count = 0;
    float size = 0;
    std::vector<NiPoint3> unitGrid;
};

ShieldPatchParticles::ShieldPatchParticles(const NiPoint3& radii_, const NiPoint3& center, NiImage* image)
    : radii(radii_)
{
    SetTranslation(center);
    RenderState::MakeLuminous(*this, RenderState::Blend::TRANSPARENT);
    RenderState::SetTexture(*this, image, NiTextureModeProperty::CLAMP_S_CLAMP_T, NiTextureModeProperty::FILTER_BILERP);
}

void ShieldPatchParticles::AddHit(float time, NiPoint3 direction, const NiColorA& color, std::uint32_t count,
                                  float size)
{
    direction.Unitize();
    if (direction == NiPoint3::ZERO) // its patch would have no area, and would never be reused
        return;
    SetHidden(false);
    SetAtRest(false);
    for (NiAVObject* child : GetChildren())
        if (auto* const patch = NiDynamicCast<PatchInstance>(child); patch && patch->Faces(direction))
            return patch->Hit(time, direction, color, count, size);

    const NiPointer<PatchInstance> patch = new PatchInstance(radii);
    AttachChild(patch);
    // A patch attached after construction still has to pick up the texture and blending set on
    // this node.
    patch->UpdateProperties();
    patch->Hit(time, direction, color, count, size);
}

void ShieldPatchParticles::HidePatchesFacing(const NiPoint3& direction)
{
    // The search goes on after a match, because two patches too far apart to share hits can both
    // face a direction between them.
    for (NiAVObject* child : GetChildren())
        if (auto* const patch = NiDynamicCast<PatchInstance>(child); patch && patch->Faces(direction))
            patch->Hide();
}

// A shield on which no patch shows costs nothing until the next hit.
void ShieldPatchParticles::OnUpdate(float)
{
    // Empty child slots count as dark, and so does a shield that has not been hit yet.
    const bool isDark =
        std::ranges::all_of(GetChildren(), [](const NiAVObject* patch) { return !patch || patch->IsHidden(); });
    SetHidden(isDark);
    SetAtRest(isDark);
}

NiBound ShieldPatchParticles::ComputeWorldBound() const
{
    NiBound bound{GetWorld().translation, 0};
    for (const NiAVObject* child : GetChildren()) {
        // Asked of hidden ones too: a bound that is not known does not report its changes.
        const NiBound childBound = child ? child->GetWorldBound() : NiBound();
        if (child && !child->IsHidden())
            bound.Merge(childBound);
    }
    return bound;
}
