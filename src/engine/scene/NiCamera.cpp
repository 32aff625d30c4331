/*
 * Turns a camera's world transform and frustum into culling planes and a projection matrix, and
 * answers visibility and picking queries from them. `ComputeView` fills the cached view, which
 * culling, `WorldToScreen` and `ScreenToRay` read without refreshing it. `Draw` recomputes it
 * before handing the scene to the renderer, so between draws the queries answer for the view as
 * last computed, not for a camera that has moved since.
 */
#include "engine/scene/NiCamera.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiNode.h"

// A point nearer than this counts as behind the camera.
constexpr float LEAST_DEPTH = 1e-5f;

NiCamera::NiCamera() { ComputeView(); }
NiCamera::~NiCamera() = default;

void NiCamera::SetScene(NiAVObject* scene_) { scene = scene_; }
void NiCamera::SetRenderer(NiRenderer* renderer_) { renderer = renderer_; }

void NiCamera::ComputeView()
{
    const auto inverse = [](float size) { return size != 0 ? 1 / size : 0; };
    const NiFrustum& f = frustum;
    const NiPoint3 at = GetWorld().translation;
    const NiMatrix3& rotation = GetWorld().rotation;
    const NiPoint3 d = rotation.GetCol(0), u = rotation.GetCol(1), r = rotation.GetCol(2);
    view.location = at, view.direction = d, view.up = u, view.right = r;

    // The normals point inward. The frustum's sides are slopes, offsets at depth 1: with a left of
    // -0.5, a point at depth 10 and 5 to the left gives -5 + 0.5 * 10 = 0 and lies on the plane.
    const NiPoint3 normals[PLANES] = {
        d, -d, r - d * f.m_fLeft, d * f.m_fRight - r, d * f.m_fTop - u, u - d * f.m_fBottom};
    for (int i = 0; i < PLANES; ++i) {
        const NiPoint3 normal = normals[i].Unitized();
        view.planes[i] = {normal, normal.Dot(at)};
    }
    // The side planes pass through the camera's location; these two are shifted along the view.
    // With near 1 and far 100, a point at depth 40 is 39 inside the one and 60 inside the other.
    view.planes[PLANE_NEAR].constant += f.m_fNear;
    view.planes[PLANE_FAR].constant -= f.m_fFar;

    const float width = inverse(f.m_fRight - f.m_fLeft), height = inverse(f.m_fTop - f.m_fBottom);
    const float length = inverse(f.m_fFar - f.m_fNear);
    const NiPoint3 rows[] = {(r * 2 - d * (f.m_fRight + f.m_fLeft)) * width,
                             (u * 2 - d * (f.m_fTop + f.m_fBottom)) * height, d * ((f.m_fFar + f.m_fNear) * length), d};
    for (int i = 0; i < 4; ++i) {
        for (int j = 0; j < 3; ++j)
            view.matrix[i][j] = rows[i][j];
        view.matrix[i][3] = -rows[i].Dot(at);
    }
    // After division by depth, near maps to -1 and far to 1. With near 1 and far 3, depth 1 gives
    // (4 - 6) / 2 / 1 = -1 and depth 3 gives (12 - 6) / 2 / 3 = 1.
    view.matrix[2][3] -= 2 * f.m_fFar * f.m_fNear * length;
}

void NiCamera::LookAt(const NiPoint3& point, const NiPoint3& up)
{
    const NiTransform above = GetParent() ? GetParent()->GetWorld() : NiTransform();
    // Uses the parent's world and the local translation, so a translation set just before counts
    // without an update of the camera itself.
    const NiPoint3 direction = (point - above.Apply(GetTranslation())).Unitized();
    if (direction == NiPoint3::ZERO)
        return;
    NiPoint3 right = direction.Cross(up).Unitized();
    if (right == NiPoint3::ZERO) // straight up or down: any right will do
        right = direction.Cross(std::abs(direction.x) < 0.5f ? NiPoint3::UNIT_X : NiPoint3::UNIT_Y).Unitized();
    // The axes are in world space; the transposed parent rotation, its inverse, brings them into
    // the parent's.
    SetRotation(above.rotation.Transpose() * NiMatrix3(direction, right.Cross(direction), right));
}

void NiCamera::Clear(int flags)
{
    if (renderer)
        renderer->Clear(flags, viewport);
}

void NiCamera::Draw()
{
    if (!renderer || !scene)
        return;
    ComputeView();
    renderer->DrawScene(*this, *scene);
}

bool NiCamera::IsOutside(const NiBound& bound, int plane) const
{
    return view.planes[plane].Distance(bound.center) < -bound.radius;
}

// Clears the bit of each plane that the sphere lies wholly inside, so that anything enclosed by it
// can skip that test. For radius 2, distance -3 rejects, 1 keeps the bit and 5 clears it.
bool NiCamera::MaySee(const NiBound& bound, unsigned& planes) const
{
    for (int i = 0; i < PLANES; ++i) {
        if (!(planes >> i & 1))
            continue;
        const float distance = view.planes[i].Distance(bound.center);
        if (distance < -bound.radius)
            return false;
        if (distance >= bound.radius)
            planes &= ~(1u << i);
    }
    return true;
}

bool NiCamera::CanSee(const NiAVObject& object) const
{
    unsigned planes = ALL_PLANES;
    return MaySee(object.GetWorldBound(), planes);
}

bool NiCamera::WorldToScreen(const NiPoint3& point, float& x, float& y) const
{
    const NiPoint3 way = point - view.location; // the matrix itself loses the small digits far from the origin
    const auto row = [&](int i) { return way.Dot({view.matrix[i][0], view.matrix[i][1], view.matrix[i][2]}); };
    const float depth = row(3);
    // A point behind the camera has a negative depth, which mirrors it: 2 to the right at depth -4
    // gives -0.5 before scaling. `x` and `y` are written even when the result is false.
    const float across = depth != 0 ? row(0) / depth : 0, upward = depth != 0 ? row(1) / depth : 0;
    x = viewport.left + (across + 1) * 0.5f * (viewport.right - viewport.left);
    y = viewport.bottom + (upward + 1) * 0.5f * (viewport.top - viewport.bottom);
    return depth > LEAST_DEPTH && std::abs(across) <= 1 && std::abs(upward) <= 1;
}

bool NiCamera::ScreenToRay(float x, float y, NiPoint3& origin, NiPoint3& direction) const
{
    const bool inside = x >= viewport.left && x <= viewport.right && y >= viewport.bottom && y <= viewport.top;
    if (!inside || viewport.left == viewport.right || viewport.bottom == viewport.top)
        return false;
    const float across = (x - viewport.left) / (viewport.right - viewport.left);
    const float upward = (y - viewport.bottom) / (viewport.top - viewport.bottom);
    // Undoes the projection by interpolating slopes: from -0.5 to 0.5, a point three quarters
    // across gets 0.25.
    const float rightSlope = frustum.m_fLeft + across * (frustum.m_fRight - frustum.m_fLeft);
    const float upSlope = frustum.m_fBottom + upward * (frustum.m_fTop - frustum.m_fBottom);
    origin = view.location;
    direction = (view.direction + view.right * rightSlope + view.up * upSlope).Unitized();
    return true;
}

void NiCamera::Fields(NiStream& stream)
{
    NiAVObject::Fields(stream); // the scene is not stored; the user of the camera sets it
    stream.Values(frustum, viewport, lodAdjust, fogEnd);
    // Planes and matrix are not stored, as `ComputeView` derives them.
    stream.Values(view.location, view.direction, view.up, view.right);
}

void NiCamera::CopyMembers(const NiCamera& original, NiCloneMap& copies)
{
    NiAVObject::CopyMembers(original, copies);
    frustum = original.frustum, viewport = original.viewport;
    lodAdjust = original.lodAdjust, fogEnd = original.fogEnd;
    // The copy draws the same scene through the same renderer; neither is cloned.
    scene = original.scene, renderer = original.renderer;
    view = original.view;
}

NI_CREATE_CLONE(NiCamera)
