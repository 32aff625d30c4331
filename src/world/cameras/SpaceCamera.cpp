/*
 * Runs a camera that surrounds its view with a fixed number of particles. Whether they should
 * exist is decided in one place, which the setters, a change of set and each update call, so the
 * particle object follows the switches and the containing set. While the camera is rendered,
 * particles that have left the view are placed anew instead of being created and destroyed.
 */
#include "world/cameras/SpaceCamera.h"

#include "framework/objects/Record.h"
#include "platform/Random.h"
#include "ui/drawing/RKIconManager.h"
#include "world/sets/SetManager.h"

constexpr std::size_t DUST_POINTS = 60;
constexpr float DUST_RADIUS = 0.01f;
constexpr float DUST_NEAREST = 8, DUST_FARTHEST = 40; // the depths at which new specks appear
constexpr std::int32_t DUST_ICON = 10;

SpaceCamera* SpaceCamera::Create(const char* name)
{
    auto* const camera = new SpaceCamera;
    camera->SetupSpaceCamera(name);
    return camera;
}

void SpaceCamera::SetupSpaceCamera(const char* name)
{
    TakeCamera(new NiCamera, name);
    SetFrustumValues(0.25f, 1, 5000);
    UpdateNodeOnly();
}

// The dust hangs in the set's scene graph, so it has to be detached there or it could outlive the
// camera.
SpaceCamera::~SpaceCamera() { RemoveDust(); }

void SpaceCamera::Update(float time)
{
    CameraObjectClass::Update(time);
    // This also builds the dust after loading, because only the camera's switch is recorded.
    SyncDust();
    if (dust && IsRendered())
        RefreshDust();
}

void SpaceCamera::SetContainingSet(SetClass* set)
{
    CameraObjectClass::SetContainingSet(set);
    // The old dust is attached to the previous set's effect root, and SyncDust would keep it
    // because it exists. Removing it first makes SyncDust build new dust in the new set.
    RemoveDust();
    SyncDust();
}

bool SpaceCamera::IsRendered() const
{
    const SetClass* set = g_kSetManager.GetRenderedSet();
    return set && (set->GetActiveCamera() == this || set->GetShownCamera() == this);
}

void SpaceCamera::Fields(Record& record)
{
    CameraObjectClass::Fields(record);
    record.Values(dustForCamera);
}

// -- Dust -------------------------------------------------------------------------------------------------------------

void SpaceCamera::SetSpaceDustForCamera(bool on)
{
    dustForCamera = on;
    SyncDust();
}

void SpaceCamera::SetSpaceDustInGame(bool on)
{
    dustInGame = on;
    // The switch is shared, so every camera found has to bring its own dust into line.
    for (SpaceCamera* camera : GetAllObjects<SpaceCamera>())
        camera->SyncDust();
}

void SpaceCamera::SyncDust()
{
    if (!dustInGame || !dustForCamera || !GetContainingSet() || !GetNiCamera())
        RemoveDust();
    else if (!dust)
        BuildDust();
}

void SpaceCamera::BuildDust()
{
    const RKIconGroup* textures = g_kIconManager.GetIconGroup("EffectTextures");
    const RKIconLocation* icon = textures ? textures->GetIcon(DUST_ICON) : nullptr;
    if (!icon) {
        // Turning the shared switch off keeps SyncDust from repeating the failed lookup at each
        // update. Other cameras lose their dust at their next SyncDust, until SetSpaceDustInGame
        // turns it on again.
        dustInGame = false;
        return;
    }

    NiVertexArrays arrays;
    arrays.vertices.resize(DUST_POINTS);
    // The points are placed in world space from the camera's current pose, which is why SyncDust
    // requires the NiCamera to exist.
    for (NiPoint3& point : arrays.vertices)
        PlaceDustPoint(point);
    dust = new NiParticles(std::move(arrays), DUST_RADIUS);

    using VertexColors = NiVertexColorProperty;
    const NiPointer<NiMaterialProperty> material = new NiMaterialProperty;
    material->emissive = NiColor::WHITE;
    dust->AttachProperty(material);
    dust->AttachProperty(icon->texture);
    dust->AttachProperty(new NiTextureModeProperty);
    dust->AttachProperty(new VertexColors(VertexColors::SOURCE_IGNORE, VertexColors::LIGHTING_E));
    dust->AttachProperty(new NiZBufferProperty(true, false));
    dust->AttachProperty(new NiAlphaProperty(NiAlphaProperty::ALPHA_SRCALPHA, NiAlphaProperty::ALPHA_INVSRCALPHA));
    GetContainingSet()->GetEffectRoot()->AttachChild(dust, true);
    dust->UpdateProperties();
}

void SpaceCamera::RemoveDust()
{
    if (dust && dust->GetParent())
        dust->GetParent()->DetachChild(dust);
    dust = nullptr;
}

// Specks that have left the view are moved back into it.
void SpaceCamera::RefreshDust()
{
    const NiCamera& camera = *GetNiCamera();
    const auto isInView = [&camera](const NiPoint3& point) {
        const NiPoint3 offset = point - camera.GetWorldLocation();
        const NiFrustum& frustum = camera.GetFrustum();
        const float depth = offset.Dot(camera.GetWorldDirection());
        const float x = offset.Dot(camera.GetWorldRight()), y = offset.Dot(camera.GetWorldUp());
        // The frustum sides are slopes, so they are multiplied by the depth: a right side of 0.5
        // allows x up to 5 at depth 10. Specks nearer than DUST_NEAREST stay until they leave the
        // view, so they can drift past the camera.
        return depth >= 0 && offset.SqrLength() <= DUST_FARTHEST * DUST_FARTHEST && x >= frustum.m_fLeft * depth &&
               x <= frustum.m_fRight * depth && y >= frustum.m_fBottom * depth && y <= frustum.m_fTop * depth;
    };
    bool moved = false;
    for (NiPoint3& point : dust->GetData()->GetVertices())
        if (!isInView(point)) {
            PlaceDustPoint(point);
            moved = true;
        }
    if (moved)
        dust->GetData()->MarkChanged();
}

// Moves a speck to a random point inside the view frustum.
void SpaceCamera::PlaceDustPoint(NiPoint3& point) const
{
    const auto draw = [](float from, float to) {
        // The cast comes before the division, which would otherwise be done in integers. Half of
        // the largest number turns 8 to 40 into about 24.
        return from + (to - from) * static_cast<float>(Random::Draw()) / Random::LARGEST;
    };
    const NiCamera& camera = *GetNiCamera();
    const float depth = draw(DUST_NEAREST, DUST_FARTHEST);
    // x and y are slopes at depth 1 and are scaled by the depth below: x = -0.2 at depth 10 lies 2
    // units to the left. Mirroring the right and top values presumes a symmetric frustum.
    const float x = draw(-1, 1) * camera.GetFrustum().m_fRight;
    const float y = draw(-1, 1) * camera.GetFrustum().m_fTop;
    point = camera.GetWorldLocation() +
            (camera.GetWorldDirection() + camera.GetWorldRight() * x + camera.GetWorldUp() * y) * depth;
}
