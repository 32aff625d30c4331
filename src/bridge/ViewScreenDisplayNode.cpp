/*
 * Decides what a view screen's model draws and finds where the screen lies in a camera's image.
 * The switches for on and static and the off texture come together in the node's texture, opacity
 * and hidden flag. Attaching a model measures its box in world space; Project turns that box into
 * rectangles for an eye, and Fit cuts a camera's frustum to match them.
 */
#include "bridge/ViewScreenDisplayNode.h"

#include "engine/animation/NiFlipController.h"
#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiCamera.h"
#include "framework/GameClock.h"
#include "models/ImageManagerClass.h"
#include "models/ModelTree.h"
#include "platform/Random.h"
#include "ui/drawing/RKIconManager.h"

#include <algorithm>
#include <limits>

// -- What the model shows ---------------------------------------------------------------------------------------------

void ViewScreenDisplayNode::SetIsOn(bool on_)
{
    on = on_;
    // Static keeps the model visible even while the screen is on, since it has to be drawn over
    // the image.
    SetHidden(on && !staticOn);
}

void ViewScreenDisplayNode::SetOffTexture(const char* fileName)
{
    offTexture = new NiTextureProperty(g_kImageManager.GetImage(fileName, true, false));
    MakeUnlit();
    // While static is showing, the new texture is just stored; SetStaticIsOn(false) puts it on the
    // model.
    if (!staticOn)
        ReplaceProperty(NiProperty::TEXTURE, offTexture);
    UpdateProperties();
}

void ViewScreenDisplayNode::SetStaticIsOn(bool on_)
{
    staticOn = on_;
    ReplaceProperty(NiProperty::TEXTURE, staticOn ? staticTexture : offTexture);
    // Has to come before the next two lines, as it makes the alpha and material that they change.
    MakeUnlit();
    alpha->SetBlend(staticOn);
    material->alpha = staticOn ? staticLevel : 1;
    UpdateProperties();
    // The on state stays the same, but whether the node is hidden also depends on the static and
    // must be worked out again.
    SetIsOn(on);
}

void ViewScreenDisplayNode::SetStaticVariation(float lowest, float highest)
{
    staticLevel = std::clamp(lowest, 0.0f, 1.0f);
    // The upper limit is raised to the lower one if need be, so the variation is never negative:
    // 0.3 and 0.8 give a level of 0.3 and a variation of 0.5, while 0.6 and 0.2 give 0.6 and 0.
    staticVariation = std::clamp(highest, staticLevel, 1.0f) - staticLevel;
}

void ViewScreenDisplayNode::SetStaticTextureIconGroup(const char* groupName)
{
    const RKIconGroup* group = g_kIconManager.GetIconGroup(groupName);
    if (!group)
        return;
    std::vector<NiPointer<NiImage>> images;
    for (std::int32_t number = 0; number < group->GetCount(); ++number) {
        const RKIconLocation* icon = group->GetIcon(number);
        // One missing icon or texture gives up the whole group, and the former static stays as it
        // was.
        if (!icon || !icon->texture)
            return;
        images.emplace_back(icon->texture->GetImage());
    }
    staticTexture = new NiTextureProperty(images.empty() ? nullptr : images.front());
    const NiPointer<NiFlipController> flipbook = new NiFlipController;
    flipbook->SetImages(std::move(images), 0.1f);
    flipbook->SetFlags(NiTimeController::OWN_CLOCK | NiTimeController::CYCLE_LOOP);
    flipbook->SetTarget(staticTexture);
    flipbook->Start(gameClock.gameTime);
}

void ViewScreenDisplayNode::OnUpdate(float)
{
    // The material exists by now, because SetStaticIsOn makes it when it turns the static on. With
    // a level of 0.3 and a variation of 0.5, a random fraction of 0.5 gives an opacity of 0.55.
    if (staticOn && staticVariation != 0)
        material->alpha = staticLevel + staticVariation * Random::Fraction();
}

// From now on the model shows its texture at full brightness, whatever its file says.
void ViewScreenDisplayNode::MakeUnlit()
{
    // The material also marks that this has been done. Doing it again would throw away the
    // blending and opacity that SetStaticIsOn has set.
    if (material)
        return;
    alpha = new NiAlphaProperty;
    material = new NiMaterialProperty;
    material->emissive = NiColor::WHITE;
    ReplaceProperty(NiProperty::ALPHA, alpha);
    ReplaceProperty(NiProperty::MATERIAL, material);
    ReplaceProperty(NiProperty::VERTEX_COLOR,
                    new NiVertexColorProperty(NiVertexColorProperty::SOURCE_IGNORE, NiVertexColorProperty::LIGHTING_E));
    ReplaceProperty(NiProperty::TEXTURE_MODE, new NiTextureModeProperty(NiTextureModeProperty::CLAMP_S_CLAMP_T));
}

// For the whole model. Null only removes.
void ViewScreenDisplayNode::ReplaceProperty(NiProperty::Type type, NiProperty* property)
{
    // The removal goes through the whole tree because a property deeper in the model would
    // override the one attached here.
    RemovePropertyFromTree(this, type);
    if (property)
        AttachProperty(property);
}

// -- Where the screen is ----------------------------------------------------------------------------------------------

void ViewScreenDisplayNode::OnAttached(NiAVObject& child)
{
    // Full and steady opacity. A variation set before the model is attached is lost, so it has to
    // be set afterwards.
    SetStaticVariation(1, 1);
    Measure(child);
}

void ViewScreenDisplayNode::Measure(NiAVObject& model)
{
    const NiTriShape* shape = nullptr;
    ForEachObject(&model, [&shape](NiAVObject& part) { shape = shape ? shape : NiDynamicCast<NiTriShape>(&part); });
    // Without a usable shape the measures stay as they are.
    if (!shape || !shape->GetData() || shape->GetData()->GetVertexCount() == 0)
        return;
    // The vertices are moved by the shape's world transform, which must be current.
    Update(0);
    const auto vertices = shape->GetData()->GetVertices();
    NiPoint3 lowest = shape->GetWorld().Apply(vertices.front()), highest = lowest;
    for (const NiPoint3& vertex : vertices) {
        const NiPoint3 point = shape->GetWorld().Apply(vertex);
        for (int axis = 0; axis < 3; ++axis) {
            lowest[axis] = std::min(lowest[axis], point[axis]);
            highest[axis] = std::max(highest[axis], point[axis]);
        }
    }
    center = (highest + lowest) * 0.5f;
    halfSize = (highest - lowest) * 0.5f;
}

std::optional<ScreenProjection> ViewScreenDisplayNode::Project(const NiCamera& eye) const
{
    // A flat screen may have no depth in y, but it needs a width and a height; the height also
    // divides the aspect below.
    if (!(halfSize.x > 0 && halfSize.z > 0) || !eye.CanSee(*this))
        return std::nullopt;
    constexpr float far = std::numeric_limits<float>::max(), leastDepth = 1e-5f;
    // Starts inside out, so that the first corner counted sets all four sides.
    NiViewport whole{.left = far, .right = -far, .top = -far, .bottom = far};
    for (int corner = 0; corner < 8; ++corner) {
        NiPoint3 point = center;
        // Each bit of the number picks a side on one axis: corner 5 is binary 101, which means +x,
        // -y and +z.
        for (int axis = 0; axis < 3; ++axis)
            point[axis] += corner >> axis & 1 ? halfSize[axis] : -halfSize[axis];
        // A corner level with the eye or behind it has no usable place in the image. If all eight
        // are skipped, the rectangle stays inside out and the last test returns nothing.
        if ((point - eye.GetWorldLocation()).Dot(eye.GetWorldDirection()) <= leastDepth)
            continue;
        float x, y;
        eye.WorldToScreen(point, x, y);
        whole = {std::min(whole.left, x), std::max(whole.right, x), std::max(whole.top, y), std::min(whole.bottom, y)};
    }
    const NiViewport visible{std::max(whole.left, 0.0f), std::min(whole.right, 1.0f), std::min(whole.top, 1.0f),
                             std::max(whole.bottom, 0.0f)};
    // A screen beside the view ends here as well: from 1.2 to 1.5 in x is clipped to a left of 1.2
    // and a right of 1.
    if (!(visible.left < visible.right && visible.bottom < visible.top))
        return std::nullopt;
    return ScreenProjection{whole, visible, halfSize.x / halfSize.z};
}

NiFrustum ScreenProjection::Fit(NiFrustum frustum) const
{
    // The height is kept and the width follows from the aspect around the old middle. A frustum
    // from -0.5 to 0.5 both ways with an aspect of 2 gets a width of 2, from -1 to 1. If the whole
    // screen spans 0.5 to 1.5 in x and is visible up to 1, the result runs from -1 to 0, the left
    // half.
    const float height = frustum.m_fTop - frustum.m_fBottom, width = aspect * height;
    const float left = (frustum.m_fLeft + frustum.m_fRight - width) / 2, bottom = frustum.m_fBottom;
    const auto slopeAtX = [&](float x) { return left + width * (x - whole.left) / (whole.right - whole.left); };
    const auto slopeAtY = [&](float y) { return bottom + height * (y - whole.bottom) / (whole.top - whole.bottom); };
    frustum.m_fLeft = slopeAtX(visible.left), frustum.m_fRight = slopeAtX(visible.right);
    frustum.m_fTop = slopeAtY(visible.top), frustum.m_fBottom = slopeAtY(visible.bottom);
    return frustum;
}
