#include "effects/scenery/RKFuzzyClusterGeom.h"

#include "effects/EffectRandom.h"
#include "effects/Quads.h"
#include "effects/RenderState.h"
#include "effects/passes/GlowPass.h"
#include "engine/scene/NiCamera.h"
#include "geometry/SphereListShape.h"

#include <algorithm>

namespace {

enum class Facing { OUTWARD, INWARD };

} // namespace

// An icosahedron whose faces are divided twice: 162 vertices and 320 triangles on the unit sphere.
static NiPointer<NiTriShapeData> BuildIcosphere()
{
    constexpr float phi = std::numbers::phi_v<float>;
    // clang-format off
    std::vector<NiPoint3> vertices = {
        {phi, 1, 0}, {-phi, 1, 0}, {phi, -1, 0}, {-phi, -1, 0}, {1, 0, phi},  {1, 0, -phi},
        {-1, 0, phi}, {-1, 0, -phi}, {0, phi, 1}, {0, -phi, 1}, {0, phi, -1}, {0, -phi, -1}};
    std::vector<NiTriangle> triangles = {
        {{0, 8, 4}}, {{0, 5, 10}}, {{2, 4, 9}},  {{2, 11, 5}}, {{1, 6, 8}},  {{1, 10, 7}}, {{3, 9, 6}},
        {{3, 7, 11}}, {{0, 10, 8}}, {{1, 8, 10}}, {{2, 9, 11}}, {{3, 11, 9}}, {{4, 2, 0}},  {{5, 0, 2}},
        {{6, 1, 3}}, {{7, 3, 1}},  {{8, 6, 4}},  {{9, 4, 6}},  {{10, 5, 7}}, {{11, 7, 5}}};
    // clang-format on
    for (NiPoint3& vertex : vertices)
        vertex.Unitize();

    const auto addMidpoint = [&vertices](std::size_t a, std::size_t b) {
        vertices.push_back((vertices[a] + vertices[b]).Unitized());
        return static_cast<int>(vertices.size()) - 1;
    };
    for (int level = 0; level < 2; ++level)
        for (const NiTriangle& t : std::exchange(triangles, {})) {
            const int ab = addMidpoint(t[0], t[1]), bc = addMidpoint(t[1], t[2]), ca = addMidpoint(t[2], t[0]);
            triangles.insert(triangles.end(), {Quads::Triangle(t[0], ab, ca), Quads::Triangle(t[1], bc, ab),
                                               Quads::Triangle(t[2], ca, bc), Quads::Triangle(ab, bc, ca)});
        }
    const NiPointer<NiTriShapeData> mesh = new NiTriShapeData({std::move(vertices)}, std::move(triangles));
    mesh->MergeVertices();
    return mesh;
}

// Each half of the sphere, along the z axis of the rotation, gets a stereographic projection of the texture. That has
// no seam, and does not stretch the pattern into streaks where the halves meet. A twist about that axis keeps the
// halves from looking like mirror images.
static NiTriShapeData* BuildNebulaSphereMesh(Facing facing, const NiColor& color, const NiMatrix3& textureRotation)
{
    constexpr float twist = 0.9f; // radians at the poles

    const NiPointer<NiTriShapeData> sphere = BuildIcosphere();
    NiVertexArrays arrays = sphere->GetArrays();
    arrays.normals = arrays.vertices;
    arrays.colors.assign(arrays.vertices.size(), {color.r, color.g, color.b, 1});
    for (const NiPoint3& vertex : arrays.vertices) {
        const NiPoint3 tilted = textureRotation * vertex, turned = NiMatrix3::ZRotation(twist * tilted.z) * tilted;
        arrays.textures.push_back(NiPoint2{turned.x, turned.y} * (1.5f / (1 + std::abs(turned.z))));
    }
    std::vector<NiTriangle> triangles(sphere->GetTriangles().begin(), sphere->GetTriangles().end());
    if (facing == Facing::INWARD)
        for (NiTriangle& triangle : triangles)
            std::swap(triangle[0], triangle[2]);

    auto* const mesh = new NiTriShapeData(std::move(arrays), std::move(triangles));
    mesh->SetBound({{}, 1});
    return mesh;
}

// -- RKFuzzyClusterGeom -----------------------------------------------------------------------------------------------

RKFuzzyClusterGeom::RKFuzzyClusterGeom(const NiBound& sphere, float fadeDistance_) : fadeDistance(fadeDistance_)
{
    EffectNoise noise{sphere.center.x, sphere.center.y, sphere.center.z, sphere.radius};
    SetData(BuildNebulaSphereMesh(Facing::OUTWARD, NiColor::WHITE, noise.NextRotation()));
    SetTranslation(sphere.center);
    SetScale(sphere.radius);
    GlowPass::Exclude(*this);
}

// Alpha is the fourth power of the cosine between the normal and the direction to the eye. Within the fade distance,
// that cosine is first scaled by distance / fade distance. On the unit sphere all of it follows from one dot product.
void RKFuzzyClusterGeom::UpdateVertexAlpha(const NiPoint3& eye, float opacity)
{
    const NiPoint3 modelEye = GetWorld().ApplyInverse(eye);
    const float sqrEye = modelEye.SqrLength();
    const float fade = fadeDistance / GetWorld().scale, sqrFade = fade * fade;

    NiColorA* color = GetData()->GetColors().data();
    for (const NiPoint3& vertex : GetData()->GetVertices()) {
        const float along = vertex.Dot(modelEye);
        const float height = std::max(along - 1, 0.0f); // of the eye above the tangent plane
        const float sqrCosine = height * height / std::max(sqrEye - 2 * along + 1, sqrFade);
        color++->a = sqrCosine * sqrCosine * opacity;
    }
    GetData()->Revise();
}

// The far plane closes in with the fog, and would cut a hard rim into the cloud. So the cloud fades while the end of
// the fog moves from its silhouette toward its nearest point.
float RKFuzzyClusterGeom::GetOpacityInFog(const NiCamera& camera)
{
    const float radius = GetWorld().scale, distance = (camera.GetWorldLocation() - GetWorld().translation).Length();
    if (distance <= radius)
        return 0;
    const auto* const fog = GetPropertyState().Get<NiFogProperty>();
    if (!fog || !fog->GetFog())
        return 1;
    const float nearest = distance - radius, silhouette = std::sqrt(distance * distance - radius * radius);
    return silhouette > nearest
               ? std::clamp(2 * (camera.GetFogEnd() - nearest) / (silhouette - nearest) - 0.6f, 0.0f, 1.0f)
               : 0;
}

bool RKFuzzyClusterGeom::PreDisplay(NiCamera& camera)
{
    const float opacity = GetOpacityInFog(camera);
    if (opacity > 0)
        UpdateVertexAlpha(camera.GetWorldLocation(), opacity);
    return opacity > 0;
}

// -- RKFuzzyClusterInnerGeom ------------------------------------------------------------------------------------------

RKFuzzyClusterInnerGeom::RKFuzzyClusterInnerGeom(const NiColor& color, std::shared_ptr<const SphereListShape> volume_)
    : NiTriShape(BuildNebulaSphereMesh(Facing::INWARD, color, NiMatrix3::Identity())), volume(std::move(volume_))
{
    RenderState::MakeLuminous(*this, RenderState::Blend::TRANSPARENT);
    AttachProperty(new NiZBufferProperty(false, false));
    AttachProperty(new NiFogProperty);
    GlowPass::Exclude(*this);
}

bool RKFuzzyClusterInnerGeom::PreDisplay(NiCamera&)
{
    if (opacity <= 0 || (volume && !CoverByVolume()))
        return false;
    for (NiColorA& color : GetData()->GetColors())
        color.a = volume ? std::min(color.a, 1.0f) * opacity : opacity;
    GetData()->Revise();
    return true;
}

// A sphere of the volume adds 1 to the alpha of the vertices inside it, and less to those that are up to this cloud's
// radius away. Returns false when no sphere is near enough.
bool RKFuzzyClusterInnerGeom::CoverByVolume()
{
    const NiTransform& own = GetWorld();
    if (!volume->Touches({own.translation, 2 * own.scale}))
        return false;
    const std::span<NiColorA> colors = GetData()->GetColors();
    const std::span<const NiPoint3> vertices = GetData()->GetVertices();
    for (NiColorA& color : colors)
        color.a = 0;
    for (const NiBound& worldSphere : volume->GetSpheres()) {
        const NiBound sphere = own.Inverse() * worldSphere;
        if (sphere.center.Length() >= sphere.radius + 2)
            continue;
        for (std::size_t i = 0; i < vertices.size(); ++i)
            colors[i].a += std::clamp(sphere.radius + 1 - (vertices[i] - sphere.center).Length(), 0.0f, 1.0f);
    }
    return true;
}
