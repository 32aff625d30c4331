#include "engine/meshes/NiAtmosphere.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"
#include "engine/scene/NiCamera.h"

#include <array>
#include <cmath>
#include <numbers>

constexpr float PI = std::numbers::pi_v<float>;
constexpr int SECTORS = 96;

namespace {

// The mesh consists of rings around the direction to the planet's centre. Over the ground, `position` is the fraction
// of the angle from the edge to the centre; above it, that of the air's thickness.
struct Ring {
    float position, alpha;
};

} // namespace

constexpr Ring OVER_GROUND[] = {{0.35f, 0},      {0.17f, 0.07f},  {0.07f, 0.16f}, {0.025f, 0.3f},
                                {0.007f, 0.52f}, {0.001f, 0.85f}, {0, 1}};
constexpr Ring ABOVE_GROUND[] = {{0, 1},        {0.06f, 0.86f}, {0.14f, 0.69f}, {0.25f, 0.49f},
                                 {0.4f, 0.28f}, {0.6f, 0.1f},   {0.8f, 0.018f}, {1, 0}};
constexpr int LOWER = std::size(OVER_GROUND), RINGS = LOWER + std::size(ABOVE_GROUND);

static std::array<NiPoint2, SECTORS> MakeCircle()
{
    std::array<NiPoint2, SECTORS> circle;
    for (int i = 0; i < SECTORS; ++i) {
        const float angle = 2 * PI * static_cast<float>(i) / SECTORS;
        circle[static_cast<std::size_t>(i)] = {std::cos(angle), std::sin(angle)};
    }
    return circle;
}

NiAtmosphere::NiAtmosphere(float radius_, float thickness_) : radius(radius_), thickness(thickness_) { BuildMesh(); }

void NiAtmosphere::BuildMesh()
{
    constexpr std::size_t vertices = RINGS * SECTORS;
    NiVertexArrays arrays{.vertices = std::vector<NiPoint3>(vertices), .normals = std::vector<NiPoint3>(vertices)};
    std::vector<NiTriangle> triangles;
    for (int ring = 0; ring < RINGS; ++ring)
        for (int sector = 0; sector < SECTORS; ++sector) {
            const float alpha = ring < LOWER ? OVER_GROUND[ring].alpha : ABOVE_GROUND[ring - LOWER].alpha;
            arrays.colors.push_back({0, 0, 0, alpha});
            if (ring == 0 || ring == LOWER)
                continue;
            const int next = (sector + 1) % SECTORS, outer = ring * SECTORS, inner = outer - SECTORS;
            const auto add = [&](int a, int b, int c) {
                triangles.push_back(
                    {{static_cast<std::uint16_t>(a), static_cast<std::uint16_t>(b), static_cast<std::uint16_t>(c)}});
            };
            add(inner + sector, outer + sector, outer + next);
            add(inner + sector, outer + next, inner + next);
        }
    SetData(new NiTriShapeData(std::move(arrays), std::move(triangles)));
    GetData()->SetBound({{}, radius + thickness});
}

bool NiAtmosphere::PreDisplay(NiCamera& camera)
{
    static const std::array<NiPoint2, SECTORS> circle = MakeCircle();

    const NiPoint3 eye = GetWorld().ApplyInverse(camera.GetWorldLocation());
    const float distance = std::max(eye.Length(), radius * 1.0001f);
    const NiPoint3 down = eye.Length() > 0 ? -eye.Unitized() : NiPoint3::UNIT_Z;
    const NiPoint3 right = down.Cross(std::abs(down.z) < 0.8f ? NiPoint3::UNIT_Z : NiPoint3::UNIT_X).Unitized(),
                   up = right.Cross(down);
    NiPoint3 *vertex = GetData()->GetVertices().data(), *normal = GetData()->GetNormals().data();
    const auto place = [&](float angle, float far) { // a ring so far away, at this angle from the planet's centre
        const NiPoint3 middle = eye + down * (std::cos(angle) * far);
        const float width = std::sin(angle) * far;
        for (const NiPoint2& at : circle) {
            *vertex = middle + (right * at.x + up * at.y) * width;
            *normal++ = vertex->Unitized();
            ++vertex;
        }
    };

    // In front of the ground by a little of its distance, or the ground would cut the mesh's straight edges.
    constexpr float nearer = 0.97f;
    const float edge = std::asin(radius / distance);
    for (const Ring& ring : OVER_GROUND) {
        const float angle = edge * (1 - ring.position), across = distance * std::sin(angle);
        place(angle,
              nearer * (distance * std::cos(angle) - std::sqrt(std::max(radius * radius - across * across, 0.0f))));
    }
    // Where the sight line passes through the air at its lowest point. From within, the air reaches up to the sky.
    const float depth = std::max(1 - (distance - radius) / std::max(thickness, 1e-6f), 0.0f);
    for (const Ring& ring : ABOVE_GROUND) {
        const float lowest = std::min((radius + thickness * ring.position) / distance, 1.0f);
        const float angle = std::asin(lowest) + std::sqrt(depth) * ring.position * PI / 2;
        place(angle, std::max(distance * std::cos(angle), radius * 0.1f));
    }
    GetData()->Revise();
    return true;
}

NI_CREATE_CLONE(NiAtmosphere)

// A clone may be seen from elsewhere in the same frame, so it has vertices of its own.
void NiAtmosphere::CopyMembers(const NiAtmosphere& original, NiCloneMap& copies)
{
    NiTriShape::CopyMembers(original, copies);
    radius = original.radius;
    thickness = original.thickness;
    BuildMesh();
}

void NiAtmosphere::Fields(NiStream& stream)
{
    NiTriShape::Fields(stream);
    stream.Values(radius, thickness);
}
