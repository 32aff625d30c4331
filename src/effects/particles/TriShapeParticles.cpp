/*
 * Turns a list of particles into the quads of one dynamic mesh, whose arrays are sized once in the
 * constructor. After the owner's edits, MarkChanged renews the bound, and PreDisplay has
 * UpdateQuads rewrite the vertices for the camera at hand. GetCorners alone decides the shape of a
 * quad, so the streak class overrides just that.
 */
#include "effects/particles/TriShapeParticles.h"

#include "effects/Quads.h"
#include "effects/passes/GlowPass.h"
#include "engine/meshes/NiTriShapeDynamicData.h"
#include "engine/scene/NiCamera.h"

#include <algorithm>

TriShapeParticles::TriShapeParticles(int capacity)
{
    capacity = std::clamp(capacity, 0, Quads::MOST);
    // Each quad takes four vertices, which is how GetMaxParticles recovers the capacity from the
    // vertex count. A negative capacity ends as 0.
    const auto vertices = static_cast<std::size_t>(4 * capacity);
    SetData(new NiTriShapeDynamicData({.vertices = std::vector<NiPoint3>(vertices),
                                       .colors = std::vector<NiColorA>(vertices),
                                       .textures = std::vector<NiPoint2>(vertices)},
                                      Quads::MakeTriangles(capacity)));
    particles.reserve(vertices / 4);
    GlowPass::Exclude(*this); // or thin smoke would be a black square there, and put out every halo behind it
}

void TriShapeParticles::MarkChanged()
{
    NiBound bound;
    if (!particles.empty()) {
        NiPoint3 low = particles.front().center, high = low;
        float size = 0, sqrExtent = 0;
        for (const Particle& particle : particles) {
            const NiPoint3& p = particle.center;
            low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
            high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
            size = std::max(size, std::abs(particle.size));
            sqrExtent = std::max(sqrExtent, particle.extent.SqrLength());
        }
        // The radius must cover what GetCorners can produce for any camera. A square pulled
        // forward by half its size reaches about 0.87 of its size from its centre, and a streak
        // reaches its extent plus half its width, so adding the largest size and the longest
        // extent is enough for both.
        bound = {(low + high) / 2, (high - low).Length() / 2 + size + std::sqrt(sqrExtent)};
    }
    GetData()->SetBound(bound);
    MarkBoundChanged();
}

// The square is pulled toward the camera by half its size, so that the surface it was emitted from cuts it less.
std::array<NiPoint3, 4> TriShapeParticles::GetCorners(const Particle& particle, const ViewAxes& view) const
{
    const float half = particle.size / 2;
    const NiPoint3 center = particle.center - view.direction * half, up = view.up * half, right = view.right * half;
    return {center - up - right, center - up + right, center + up + right, center + up - right};
}

std::array<NiPoint3, 4> TriShapeOrientedParticles::GetCorners(const Particle& particle, const ViewAxes& view) const
{
    // For a streak that points up in the view, this cross product points right, which keeps the
    // corners counter-clockwise from the lower left.
    const NiPoint3 side = view.direction.Cross(particle.extent).Unitized() * (particle.size / 2);
    const NiPoint3 start = particle.center, end = start + particle.extent;
    return {start - side, start + side, end + side, end - side};
}

void TriShapeParticles::UpdateQuads(const NiCamera& camera)
{
    const NiMatrix3& rotation = GetWorld().rotation;
    // The corners are built in model space, so the camera's axes are first turned back by the
    // shape's rotation.
    const ViewAxes view{rotation.TransposeTimes(camera.GetWorldDirection()),
                        rotation.TransposeTimes(camera.GetWorldUp()), rotation.TransposeTimes(camera.GetWorldRight())};
    auto& mesh = static_cast<NiTriShapeDynamicData&>(*GetData());
    NiPoint3* vertex = mesh.GetVertices().data();
    NiColorA* color = mesh.GetColors().data();
    NiPoint2* uv = mesh.GetTextures().data();
    const int count = std::min(static_cast<int>(particles.size()), GetMaxParticles());
    for (int i = 0; i < count; ++i) {
        // With a count of 3, reverse order reads 2, 1, 0. A list longer than the capacity loses
        // its tail in either order.
        const Particle& particle = particles[static_cast<std::size_t>(inReverse ? count - 1 - i : i)];
        vertex = std::ranges::copy(GetCorners(particle, view), vertex).out;
        color = std::fill_n(color, 4, particle.color);
        const auto& [first, second] = particle.frame;
        *uv++ = first, *uv++ = {second.x, first.y}, *uv++ = second, *uv++ = {first.x, second.y};
    }
    // Quads of an earlier, fuller batch stay in the arrays, and only these counts keep them from
    // being drawn.
    mesh.SetActive(4 * count, 2 * count);
}

bool TriShapeParticles::PreDisplay(NiCamera& camera)
{
    if (particles.empty())
        return false;
    UpdateQuads(camera);
    return true;
}
