/*
 * Draws a lens flare as additive discs in a plane close to the camera, strung from the source
 * through the middle of the view. Before each draw the node finds the source's direction, fades a
 * material shared by all the discs according to whether the source can be seen, and places the
 * discs if anything is left to show. A separate controller makes the rims of wobbling discs wave,
 * by moving the vertices of their fans.
 */
#include "effects/scenery/LensFlareNode.h"

#include "effects/Quads.h"
#include "effects/RenderState.h"
#include "effects/passes/GlowPass.h"
#include "effects/scene/LineOfSight.h"
#include "engine/animation/NiTimeController.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiCamera.h"
#include "models/ImageManagerClass.h"
#include "world/sets/SetClass.h"

#include <algorithm>
#include <limits>
#include <numbers>

constexpr float FLARE_DISTANCE = 5; // from the camera

// Vertex 0 is the centre, and triangle k has the rim vertices 2k + 1 and 2k + 2.
static void PlaceFlareRim(std::span<NiPoint3> vertices, float wobblePhase, float wobbleAmplitude)
{
    // 9 vertices make 4 segments: one centre and two rim vertices for each triangle.
    const std::size_t segments = vertices.size() / 2;
    for (std::size_t k = 0; k < segments; ++k) {
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(k) / static_cast<float>(segments);
        const float radius = 1 + wobbleAmplitude * std::sin(wobblePhase + angle);
        // Point k starts triangle k and ends the one before: for k = 1 it goes to vertices 3 and
        // 2. Point 0 closes the circle as the last vertex.
        vertices[2 * k + 1] = vertices[2 * (k > 0 ? k : segments)] =
            NiPoint3(std::cos(angle), std::sin(angle), 0) * radius;
    }
}

static NiPointer<NiTriShape> CreateFlareFan(int segments)
{
    NiVertexArrays arrays{.vertices = std::vector<NiPoint3>(static_cast<std::size_t>(2 * segments + 1)),
                          .textures = {{0.5f, 1}}};
    std::vector<NiTriangle> triangles;
    for (int k = 0; k < segments; ++k) {
        // Each triangle shows the same wedge of the texture, which is why neighbours cannot share
        // rim vertices.
        arrays.textures.insert(arrays.textures.end(), {{1, 0}, {0, 0}});
        triangles.push_back(Quads::Triangle(0, 2 * k + 1, 2 * k + 2));
    }
    PlaceFlareRim(arrays.vertices, 0, 0);
    return new NiTriShape(std::move(arrays), std::move(triangles));
}

namespace {

// Sends a wave around the rim of a disc.
class FlareElementController : public NiTimeController {
public:
    FlareElementController(float speed_, float amplitude_) : speed(speed_), amplitude(amplitude_) {}

    void Update(float time) override
    {
        if (!IsRunning())
            return;
        NiGeometryData& fan = *static_cast<NiTriShape*>(GetTargetObject())->GetData();
        PlaceFlareRim(fan.GetVertices(), speed * time, amplitude);
        fan.Revise();
    }

private:
    const float speed, amplitude;
};

} // namespace

// Null when its texture is missing.
static NiPointer<NiTriShape> CreateFlareDisc(const FlareElement& element)
{
    // An element without a texture name gives an untextured disc; only a name that cannot be found
    // drops the element.
    NiImage* const texture = element.texture ? g_kImageManager.GetImage(element.texture.Get()) : nullptr;
    if (element.texture && !texture)
        return nullptr;
    const NiPointer<NiTriShape> disc = CreateFlareFan(std::clamp(element.segments, 1, FlareElement::MOST_SEGMENTS));
    RenderState::SetTexture(*disc, texture, NiTextureModeProperty::CLAMP_S_CLAMP_T,
                            NiTextureModeProperty::FILTER_BILERP);
    GlowPass::Exclude(*disc);
    if (element.wobbleAmplitude != 0) {
        // The wobble moves the rim outward by up to the amplitude: 0.2 needs a bound of radius
        // 1.2.
        disc->GetData()->SetBound({{}, 1 + std::abs(element.wobbleAmplitude)});
        auto* const wobble = new FlareElementController(element.wobbleSpeed, element.wobbleAmplitude);
        wobble->SetTarget(disc);
        wobble->Start();
    }
    return disc;
}

LensFlareNode::LensFlareNode(const SetClass& set_, const FlareSource& source_, std::span<const FlareElement> elements)
    : set(&set_), source(source_)
{
    RenderState::MakeLuminous(*this, RenderState::Blend::ADDITIVE);
    // Starts at alpha 0, so that a new flare fades in.
    material = &RenderState::SetFlatColor(*this, NiColor::WHITE, 0);
    AttachProperty(new NiZBufferProperty(false, false));
    SetFixedBound({{}, std::numeric_limits<float>::max()}); // it must fade also while it is out of view
    for (const FlareElement& element : elements)
        if (const NiPointer<NiTriShape> shape = CreateFlareDisc(element)) {
            discs.push_back({shape, element.position, element.size});
            AttachChild(shape);
        }
}

// While the source is behind the camera, the flare keeps its visibility. One whose source is gone fades where it was.
bool LensFlareNode::PreDisplay(NiCamera& camera)
{
    const BaseObjectClass* const object = FindSource();
    if (object)
        direction = GetDirectionOf(*object, camera.GetWorldLocation());
    const bool isAhead = direction.Dot(camera.GetWorldDirection()) > 0;
    if (isAhead || !object)
        Fade(object, camera);
    if (!isAhead || material->alpha <= 0)
        return false;
    PlaceDiscs(camera);
    return true;
}

const BaseObjectClass* LensFlareNode::FindSource() const
{
    // A source that has moved to another set counts as gone.
    return set && source.object && source.object->GetContainingSet() == set ? source.object.Get() : nullptr;
}

NiPoint3 LensFlareNode::GetDirectionOf(const BaseObjectClass& object, const NiPoint3& eye) const
{
    if (source.mode == FlareSource::POSITION)
        return (object.GetWorldLocation() - eye).Unitized();
    // A zero direction is never ahead, so an unknown mode draws nothing.
    if (source.mode < FlareSource::PLUS_X || source.mode > FlareSource::MINUS_Z)
        return {};
    // The remainder picks the column, so the plus and minus modes of an axis must leave the same
    // one.
    const NiPoint3 axis = object.GetWorldRotation().GetCol(source.mode % 3);
    return source.mode < FlareSource::MINUS_X ? axis : -axis;
}

bool LensFlareNode::IsVisible(const BaseObjectClass& object, const NiCamera& camera) const
{
    constexpr float beyondEverything = 1e6f;

    const NiPoint3& eye = camera.GetWorldLocation();
    if (float x, y; !camera.WorldToScreen(eye + direction * FLARE_DISTANCE, x, y))
        return false;
    // The source object is ignored, or its own model would hide it.
    if (source.mode == FlareSource::POSITION)
        return !IsLineOfSightBlocked(*set, eye, object.GetWorldLocation(), &object);
    return !IsLineOfSightBlocked(*set, eye, eye + direction * beyondEverything);
}

void LensFlareNode::Fade(const BaseObjectClass* object, const NiCamera& camera)
{
    constexpr float step = 0.15f;

    const std::uint32_t frame = camera.GetRenderer()->GetFrameNumber();
    // One step a frame, however often the node is displayed in it: from 0 to 1 takes seven frames.
    if (std::exchange(fadedFrame, frame) != frame)
        material->alpha =
            std::clamp(material->alpha + (object && IsVisible(*object, camera) ? step : -step), 0.0f, 1.0f);
}

// The discs lie in the plane across the view that holds the point towards the source.
void LensFlareNode::PlaceDiscs(const NiCamera& camera)
{
    const NiPoint3& forward = camera.GetWorldDirection();
    const NiMatrix3 facingCamera(camera.GetWorldRight(), camera.GetWorldUp(), -forward);
    const float depth = FLARE_DISTANCE * direction.Dot(forward);
    // Position 0 is at the source, 1 in the middle of the view and 2 as far beyond it.
    const NiPoint3 atSource = direction * FLARE_DISTANCE, toMiddle = forward * depth - atSource;
    // Size grows with depth, so a disc looks equally large wherever the source stands in the view.
    for (const Disc& disc : discs)
        disc.shape->SetLocal({facingCamera, atSource + toMiddle * disc.position, depth * disc.size});
    Update(0);
}
