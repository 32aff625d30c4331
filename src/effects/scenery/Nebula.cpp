/*
 * Runs a nebula from its settings to its effects on a set. Configure builds a volume and a cloud
 * of wisps, and joining a set hands both over and turns on the fog. Each update then works out
 * anew which damageable objects are inside, posts events for the differences and, where this
 * machine decides damage, one for each object inside. Subclasses change the shape by overriding
 * Build, IsObjectInside and the two scene methods. The list of IDs inside must stay sorted,
 * because the lookups are binary searches.
 */
#include "effects/scenery/Nebula.h"

#include "effects/RenderState.h"
#include "effects/scenery/NebulaDriftController.h"
#include "effects/scenery/RKFuzzyClusterGeom.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "geometry/SphereListShape.h"
#include "models/ImageManagerClass.h"
#include "world/objects/DamageableObject.h"
#include "world/sets/SetClass.h"

#include <algorithm>

Nebula::Nebula(std::int32_t id) : ObjectClass(id)
{
    SetCollisionFlags(CFB_NO_COLLISIONS);
    BeScenery();
    // In a constructor this reaches only Nebula::Build, so a subclass has to configure itself
    // again.
    Configure(settings);
}

Nebula::Nebula(const Settings& settings_) : Nebula(0) { Configure(settings_); }

Nebula::~Nebula()
{
    if (SetClass* const set = GetContainingSet())
        Nebula::RemoveFromSetScene(*set);
}

// -- Building ---------------------------------------------------------------------------------------------------------

void Nebula::Configure(const Settings& newSettings)
{
    constexpr float leastVisibility = 0.001f;

    settings = newSettings;
    // Zero and negative values become 0.001, since subclasses may divide by the visibility.
    settings.visibility = std::max(settings.visibility, leastVisibility);
    // The new model has to be in place before Build, as an override may set properties on it.
    SetNiObject(new NiNode);
    Build();
}

void Nebula::Build() { BuildCloud(nullptr); }

void Nebula::BuildCloud(std::shared_ptr<const SphereListShape> spheres)
{
    // Leaving a set removes whatever volume is held at that time, so one replaced while in a set
    // would stay behind there.
    volume = spheres;
    if (!volume)
        volume = std::make_shared<UniformVolumeShape>(settings.distanceFactor);

    // The node holds one cloud at most, so slot 0 is that of an earlier build.
    clusterNode->DetachChildAt(0);
    NiImage* const texture = settings.texture ? g_kImageManager.GetImage(settings.texture.Get()) : nullptr;
    if (!texture) // the cloud would be a solid wall around the camera
        return;
    const NiColor& color = settings.color;
    EffectNoise noise{color.r, color.g, color.b};
    const auto vary = [&noise](float channel) {
        // Shifts a channel by up to a tenth: a fraction of 0 turns 0.5 into 0.4, and a fraction of
        // 1 turns it into 0.6. The clamp stops 0.95 from passing 1.
        return std::clamp(channel + 0.2f * noise.NextFraction() - 0.1f, 0.0f, 1.0f);
    };
    const NiPointer<NiAVObject> cloud =
        new RKFuzzyClusterInnerGeom({vary(color.r), vary(color.g), vary(color.b)}, std::move(spheres));
    // The drift controller measures its fading by the same constant: the wisps are gone once the
    // camera is half this radius from their centre, well before the wall.
    cloud->SetScale(NebulaDriftController::CLOUD_RADIUS);
    RenderState::SetTexture(*cloud, texture);
    clusterNode->AttachChild(cloud);

    auto* const drift = new NebulaDriftController;
    drift->SetTarget(cloud);
    drift->Start();
}

// -- Joining and leaving a set ----------------------------------------------------------------------------------------

void Nebula::SetContainingSet(SetClass* set)
{
    // The old scene is cleared while the nebula still belongs to it. A null set means only
    // leaving.
    if (SetClass* const old = GetContainingSet(); old && old != set)
        RemoveFromSetScene(*old);
    ObjectClass::SetContainingSet(set);
    if (set)
        AddToSetScene(*set);
}

void Nebula::AddToSetScene(SetClass& set)
{
    set.SetSceneValues(settings.color);
    set.SetSceneFlag(true);
    AddVolumeAndWisps(set);
}

void Nebula::AddVolumeAndWisps(SetClass& set)
{
    set.AppendNode(volume);
    set.GetForegroundRoot()->AttachChild(clusterNode);
    clusterNode->UpdateProperties();
}

void Nebula::RemoveFromSetScene(SetClass& set)
{
    set.RemoveNode(volume.get());
    set.GetForegroundRoot()->DetachChild(clusterNode);
    if (!set.GetNebula() || set.GetNebula() == this) { // or the fog is another's
        set.SetSceneValues(NiColor::BLACK);
        set.SetSceneFlag(false);
    }
    // Emptying the list first keeps a later update or the destructor from reporting the same exits
    // again.
    for (const std::int32_t id : std::exchange(inside, {}))
        Post(ET_EXITED_NEBULA, id);
}

// -- Who is inside ----------------------------------------------------------------------------------------------------

void Nebula::Update(float time)
{
    ObjectClass::Update(time);
    UpdateMembership();
    // Every machine tracks membership and posts entries and exits, but in multiplayer only the
    // host posts damage. The event carries no amount; the rates come from GetEnvironmentDamage.
    const bool decidesDamage = !localMachine.IsMultiplayer() || localMachine.IsHost();
    if (decidesDamage && (hullDamageRate != 0 || shieldDamageRate != 0))
        for (const std::int32_t id : inside)
            Post(ET_ENVIRONMENT_DAMAGE, id);
}

void Nebula::UpdateMembership()
{
    // Swapping keeps the last result for comparison and reuses the memory of both lists. Without a
    // set the new list stays empty, so everyone who was inside exits.
    wasInside.swap(inside);
    inside.clear();
    if (const SetClass* const set = GetContainingSet())
        for (const DamageableObject* object : set->GetClassObjects<DamageableObject>())
            if (IsObjectInside(*object))
                inside.push_back(object->GetObjID());
    // Compared before sorting: equality means the new list is already in rising order. The same
    // IDs in another order pass on, get sorted and post nothing.
    if (inside == wasInside)
        return;

    std::ranges::sort(inside);
    // From {3, 7} to {7, 9}, this loop reports 9 as entered and the next one 3 as exited.
    for (const std::int32_t id : inside)
        if (!std::ranges::binary_search(wasInside, id))
            Post(ET_ENTERED_NEBULA, id);
    for (const std::int32_t id : wasInside)
        if (!std::ranges::binary_search(inside, id))
            Post(ET_EXITED_NEBULA, id);
}

void Nebula::Post(std::int32_t eventType, std::int32_t objectID)
{
    // Only IDs are kept between updates, so an object that has ceased to exist is simply not
    // found, and gets no event.
    if (auto* const object = GetObjectByID<DamageableObject>(objectID))
        g_kEventManager.AddEvent(NewEvent(eventType, this, object));
}

bool Nebula::IsObjectInNebula(const ObjectClass* object) const
{
    return object && std::ranges::binary_search(inside, object->GetObjID());
}

// -- Effects on those inside ------------------------------------------------------------------------------------------

void Nebula::SetupDamage(float hullRate, float shieldRate)
{
    hullDamageRate = hullRate;
    // A single argument of 10 sets both rates to 10, while (10, 0) spares the shields.
    shieldDamageRate = shieldRate == -1 ? hullRate : shieldRate;
}

ObjectClass::EnvironmentDamage Nebula::GetEnvironmentDamage(const ObjectClass&) const
{
    // The rates are the same for any ship, and whether it is inside is not checked here.
    return {.shieldRate = shieldDamageRate, .hullRate = hullDamageRate, .direction = {}};
}

// The fog is everywhere, so a line is already inside at its start.
std::optional<NiPoint3> Nebula::FindLineEntry(const NiPoint3& start, const NiPoint3&) const { return start; }

bool Nebula::IsWithinVisibility(const NiPoint3& a, const NiPoint3& b) const
{
    return (a - b).Length() < GetVisibility();
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void Nebula::Fields(Record& record)
{
    ObjectClass::Fields(record);
    record.Values(settings.visibility, settings.distanceFactor, settings.color);
    record.TextOrNull(settings.texture);
    // Saved so that objects already inside do not enter a second time after loading.
    record.List(inside, [&record](std::int32_t& id) { record.Values(id); }, 4);
    record.Values(hullDamageRate, shieldDamageRate);
    if (record.IsLoading() && record.IsOk()) {
        // The searches need rising order, whatever order the record holds.
        std::ranges::sort(inside);
        // Comes last, when all settings are read. Unlike in the constructors, the call to Build
        // now reaches a subclass's override.
        Configure(settings);
    }
}
