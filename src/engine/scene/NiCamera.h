#pragma once

#include "engine/math/NiFrustum.h"
#include "engine/scene/NiAVObject.h"

// The engine's camera, which culls and draws a scene. The columns of its world rotation are the view direction, up and
// right, so an unrotated camera looks along +x.
//
// `Update` and `Draw` compute the view: position, directions, frustum planes and projection. Queries use the last one.
//
// The camera holds a reference to its scene. If it is part of that scene, the cycle keeps both alive until
// `SetScene(nullptr)`.
class NiCamera : public NiAVObject {
    NI_CLASS(NiCamera, NiAVObject)

    NiCamera();
    ~NiCamera() override;

    const NiFrustum& GetFrustum() const { return frustum; }
    void SetFrustum(const NiFrustum& frustum_) { frustum = frustum_, MarkMoved(); }
    const NiViewport& GetViewport() const { return viewport; }
    void SetViewport(const NiViewport& viewport_) { viewport = viewport_, MarkMoved(); }
    NiAVObject* GetScene() const { return scene; }
    void SetScene(NiAVObject* scene_);
    NiRenderer* GetRenderer() const { return renderer; }
    void SetRenderer(NiRenderer* renderer_); // null: everything but drawing works
    // Multiplies the distances by which levels of detail are chosen.
    float GetLODAdjust() const { return lodAdjust; }
    void SetLODAdjust(float adjust) { lodAdjust = adjust; }
    // Where fog is full, as a depth along the view direction: the far plane unless one is set. 0 unsets it.
    float GetFogEnd() const { return fogEnd > 0 ? fogEnd : frustum.m_fFar; }
    void SetFogEnd(float end) { fogEnd = end; }

    // Sets the local rotation so that the camera looks at a world point, with `up` upward on the screen. No effect if
    // the camera is at that point.
    void LookAt(const NiPoint3& point, const NiPoint3& up);

    // -- Drawing ------------------------------------------------------------------------------------------------------

    // Clears the viewport, in the renderer's background colour. Flags: `NiRenderer::ClearFlags`.
    void Clear(int flags);
    // Draws the scene into the renderer's current target.
    void Draw();

    // -- The view -----------------------------------------------------------------------------------------------------

    enum Plane { PLANE_NEAR, PLANE_FAR, PLANE_LEFT, PLANE_RIGHT, PLANE_TOP, PLANE_BOTTOM, PLANES };
    static constexpr unsigned ALL_PLANES = (1u << PLANES) - 1;

    const NiPoint3& GetWorldLocation() const { return view.location; }
    const NiPoint3& GetWorldDirection() const { return view.direction; }
    const NiPoint3& GetWorldUp() const { return view.up; }
    const NiPoint3& GetWorldRight() const { return view.right; }
    const NiPlane& GetPlane(int plane) const { return view.planes[plane]; } // normals point into the view
    // The view-projection matrix. It maps a world point (p, 1) to X, Y, Z, W: X/W and Y/W run from -1 to 1, upward; Z/W
    // from -1 at the near plane to 1 at the far one; W is the depth along the view direction.
    using Matrix = float[4][4];
    const Matrix& GetWorldToCamera() const { return view.matrix; }

    // Does the sphere lie entirely behind the plane?
    bool IsOutside(const NiBound& bound, int plane) const;
    bool CanSee(const NiAVObject& object) const; // its bound is not outside any plane
    // The same for the planes whose bits are set. Clears the bits of planes that the sphere lies entirely in front of,
    // because nothing inside it needs those tests.
    bool MaySee(const NiBound& bound, unsigned& planes) const;
    // x and y: fractions of the target as seen through the viewport, y upward. True when the point lies in front of the
    // camera and within the viewport.
    bool WorldToScreen(const NiPoint3& point, float& x, float& y) const;
    // The ray through a screen position, with a unit direction. False outside the viewport.
    bool ScreenToRay(float x, float y, NiPoint3& origin, NiPoint3& direction) const;

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
    void Fields(NiStream& stream) override;

protected:
    void OnMoved() override { ComputeView(); }
    void CopyMembers(const NiCamera& original, NiCloneMap& copies);

private:
    struct View {
        NiPoint3 location, direction = NiPoint3::UNIT_X, up = NiPoint3::UNIT_Y, right = NiPoint3::UNIT_Z;
        NiPlane planes[PLANES];
        Matrix matrix = {};
    };
    void ComputeView();

    NiFrustum frustum;
    NiViewport viewport;
    float lodAdjust = 1, fogEnd = 0;
    NiPointer<NiAVObject> scene;
    NiPointer<NiRenderer> renderer;
    View view;
};
