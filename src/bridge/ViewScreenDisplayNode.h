#pragma once

#include "engine/math/NiFrustum.h"
#include "engine/scene/NiNode.h"

#include <optional>

// Where a view screen appears in a camera's image. Both rectangles are in fractions of the render target.
struct ScreenProjection {
    NiViewport whole{};   // may reach beyond 0 and 1
    NiViewport visible{}; // clipped to them
    float aspect;         // of the screen itself: width / height

    // Widens a frustum to the screen's shape and cuts off what is not visible, so the image is cropped at the edge of
    // the view and not squeezed.
    NiFrustum Fit(NiFrustum frustum) const;
};

// The scene node of a view screen. Its child is the screen's model: one flat shape, wide in x and high in z, which is
// measured once when it is attached.
//
// There is no render-to-texture. While the screen is on, this node is hidden and the image shows through; the model
// is drawn only with the off texture, or with translucent static over the image.
class ViewScreenDisplayNode : public NiNode {
public:
    bool IsOn() const { return on; }
    void SetIsOn(bool on_);
    void SetOffTexture(const char* fileName);

    bool IsStaticOn() const { return staticOn; }
    void SetStaticIsOn(bool on_);
    // The opacity of the static flickers between these two.
    void SetStaticVariation(float lowest, float highest);
    // The static flips through the group's textures. It takes effect at the next `SetStaticIsOn`.
    void SetStaticTextureIconGroup(const char* groupName);

    std::optional<ScreenProjection> Project(const NiCamera& eye) const; // nothing when the screen is out of view

protected:
    void OnAttached(NiAVObject& child) override;
    void OnUpdate(float time) override;

private:
    void Measure(NiAVObject& model);
    void MakeUnlit();
    void ReplaceProperty(NiProperty::Type type, NiProperty* property);

    NiPointer<NiTextureProperty> offTexture, staticTexture;
    NiPointer<NiAlphaProperty> alpha; // made on first use, like the material
    NiPointer<NiMaterialProperty> material;
    NiPoint3 center, halfSize; // of the screen's bounding box in the world
    bool on = false, staticOn = false;
    float staticLevel = 1, staticVariation = 0;
};
