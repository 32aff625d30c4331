/*
 * Draws two surfaces of revolution whose topology is fixed at construction and whose vertices are
 * computed anew at every update. Set only stores the intensity and the radii; Refill then turns
 * them into positions, colours and texture coordinates, ring by ring through Layer::WriteRing.
 * Both layers share the intensity, which sets how far each cap wraps around the ship, how long the
 * sheath's tail is and how opaque they are.
 */
#include "effects/weapons/AtmosphereEffect.h"

#include "effects/EffectRandom.h"
#include "effects/Quads.h"
#include "effects/RenderState.h"

#include <algorithm>

constexpr int ATMOSPHERE_TAIL_RINGS = 4;

static int GetGridLines(std::uint32_t vertices, float aspect)
{
    // Called with an aspect and with its reciprocal, this splits a vertex budget into columns and
    // rings whose product is about the budget. For 150 vertices, aspects 2 and 0.5 give 17 and 8.
    // The lower limit of 2 leaves at least one ring after the caller takes one off for the pole,
    // and keeps the divisor columns - 1 above zero.
    return std::clamp(static_cast<int>(std::sqrt(aspect * static_cast<float>(vertices))), 2, 100);
}

AtmosphereEffect::Layer::Layer(int columns_, int rings_, NiImage* image, NiTextureModeProperty::Clamp clamp)
    : columns(columns_), rings(rings_)
{
    std::vector<NiTriangle> triangles;
    for (int ring = 1; ring <= rings; ++ring)
        for (int column = 1; column < columns; ++column) {
            // Vertex 0 is the pole and ring r starts at 1 + (r - 1) * columns. With 17 columns,
            // column 1 of ring 2 is vertex 19, and its neighbour in ring 1 is vertex 2. The first
            // ring needs just one triangle per step, since its inner side is the single pole.
            const int v = 1 + (ring - 1) * columns + column;
            triangles.push_back(Quads::Triangle(v, ring == 1 ? 0 : v - columns, v - 1));
            if (ring > 1)
                triangles.push_back(Quads::Triangle(v - columns, v - columns - 1, v - 1));
        }
    // The surfaces are open at the rear, so their inside can be seen too.
    Quads::AddBackFaces(triangles);

    const auto vertices = static_cast<std::size_t>(1 + rings * columns);
    shape = new NiTriShape({.vertices = std::vector<NiPoint3>(vertices),
                            .colors = std::vector<NiColorA>(vertices),
                            .textures = std::vector<NiPoint2>(vertices)},
                           std::move(triangles));
    RenderState::SetTexture(*shape, image, clamp, NiTextureModeProperty::FILTER_BILERP);
    RenderState::MakeLuminous(*shape, RenderState::Blend::ADDITIVE);
}

// Overwrites one ring in place without marking the mesh as changed; Refill does that once for each
// layer after all rings are written.
void AtmosphereEffect::Layer::WriteRing(int ring, float x, float radius, float alpha, const auto& getUV)
{
    NiTriShapeData& mesh = *shape->GetData();
    for (int column = 0; column < (ring == 0 ? 1 : columns); ++column) {
        const auto v = static_cast<std::size_t>(ring == 0 ? 0 : 1 + (ring - 1) * columns + column);
        // The last column reaches exactly 1, which closes the circle while it keeps a texture
        // coordinate of its own.
        const float around = static_cast<float>(column) / static_cast<float>(columns - 1);
        const float angle = around * 2 * std::numbers::pi_v<float>;
        mesh.GetVertices()[v] = {radii.x * x, radii.y * radius * std::cos(angle), radii.z * radius * std::sin(angle)};
        mesh.GetColors()[v] = {1, 1, 1, alpha};
        mesh.GetTextures()[v] = getUV(around);
    }
}

AtmosphereEffect::AtmosphereEffect(float, float intensity_, const NiPoint3& radii, NiImage* shockImage,
                                   NiImage* flowImage, std::uint32_t count)
    : intensity(intensity_), shock(GetGridLines(count / 4, 2), GetGridLines(count / 4, 0.5f) - 1, shockImage,
                                   NiTextureModeProperty::CLAMP_S_CLAMP_T),
      flow(GetGridLines(count / 3, 1.5f), GetGridLines(count / 3, 0.6666667f) - 1 + ATMOSPHERE_TAIL_RINGS, flowImage,
           NiTextureModeProperty::WRAP_S_CLAMP_T)
{
    // WriteRing reads the radii, so they must be set before the first refill.
    shock.radii = flow.radii = radii;
    Refill();
    AttachChild(shock.shape);
    AttachChild(flow.shape);
    UpdateProperties();
}

void AtmosphereEffect::Set(float, float intensity_, const NiPoint3& radii)
{
    intensity = intensity_;
    flow.radii = radii;
    shock.radii = {radii.x * 1.1f, radii.y * 1.3f, radii.z * 1.3f};
}

// Each refill turns the textures to a new random angle, which is the shimmer.
void AtmosphereEffect::Refill()
{
    FillFlow();
    FillShock();
    flow.shape->GetData()->MarkChanged();
    shock.shape->GetData()->MarkChanged();
}

void AtmosphereEffect::FillShock()
{
    // The shock cap spans 45 degrees from the pole at intensity 0 and 135 degrees at 1, where it
    // reaches back past its widest point. Its alpha is already full at intensity 0.5.
    const float capAngle = std::numbers::pi_v<float> * (0.5f * intensity + 0.25f);
    const float swirl = RandomAngle();
    for (int ring = 0; ring <= shock.rings; ++ring) {
        const float outward = static_cast<float>(ring) / static_cast<float>(shock.rings);
        shock.WriteRing(ring, std::cos(outward * capAngle), std::sin(outward * capAngle), std::min(2 * intensity, 1.0f),
                        [&](float around) {
                            // Maps the cap onto a disc of the texture: the pole takes the centre
                            // and the last ring the circle of radius 0.5 that touches the borders.
                            // The swirl turns this disc.
                            const float angle = swirl + around * 2 * std::numbers::pi_v<float>;
                            return NiPoint2{0.5f, 0.5f} + NiPoint2{std::sin(angle), std::cos(angle)} * (0.5f * outward);
                        });
    }
}

void AtmosphereEffect::FillFlow()
{
    // The sheath's cap is a half sphere at intensity 0 and spans 135 degrees at 1.
    const float capAngle = std::numbers::pi_v<float> * (0.25f * intensity + 0.5f);
    const float tailLength = 5 * intensity + 1;
    const float offset = RandomAngle();
    const int capRings = flow.rings - ATMOSPHERE_TAIL_RINGS;
    for (int ring = 0; ring <= flow.rings; ++ring) {
        // The tail rings keep the angle of the last cap ring, from which they are then moved back.
        const float angle = capAngle * static_cast<float>(std::min(ring, capRings)) / static_cast<float>(capRings);
        float x = std::cos(angle), radius = std::sin(angle);
        // The tail is a tube that narrows at once to 0.8 of the cap's rim and then widens
        // slightly. At intensity 1 the rim has x -0.707 and radius 0.707; the first tail ring lies
        // at -2.207 with radius 0.566, the fourth at -6.707 with 0.651.
        if (const auto band = static_cast<float>(ring - capRings); band > 0) {
            x -= band * tailLength / ATMOSPHERE_TAIL_RINGS;
            radius *= 0.8f * (1 + 0.05f * (band - 1));
        }
        const float v = static_cast<float>(ring) / static_cast<float>(flow.rings);
        // The random offset slides the texture around the axis. It wraps in that direction, so
        // offset and offset + 1 meet without a seam.
        flow.WriteRing(ring, x, radius, 0.75f * intensity + 0.25f,
                       [&](float around) { return NiPoint2{ring == 0 ? 0.5f : offset + around, v}; });
    }
}
