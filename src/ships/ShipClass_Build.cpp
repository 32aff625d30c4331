/*
 * Turns the properties of a hardpoint module into the subsystems and running lights of a ship.
 * This takes two passes. `SetupProperty` handles one property at a time: it applies ship-wide
 * values, adds a light, or looks up a recipe that tidies the property and builds a subsystem from
 * it. `LinkProperties` then needs all subsystems to exist, because it connects consumers to the
 * power plant and moves weapons and engines under their principal systems. Lights can also be
 * rebuilt later from the same property set.
 */
#include "ships/ShipClass.h"
#include "effects/scene/BlinkingLight.h"
#include "framework/properties/RKModelPropertySet.h"
#include "ships/ShipClass_Local.h"
#include "ships/properties/BlinkingLightProperty.h"
#include "ships/properties/EngineProperty.h"
#include "ships/properties/PhaserProperty.h"
#include "ships/properties/PulseWeaponProperty.h"
#include "ships/properties/ShipProperty.h"
#include "ships/properties/TorpedoTubeProperty.h"
#include "ships/properties/TractorBeamProperty.h"
#include "ships/subsystems/CloakingSubsystem.h"
#include "ships/subsystems/HullClass.h"
#include "ships/subsystems/ImpulseEngineSubsystem.h"
#include "ships/subsystems/PowerSubsystem.h"
#include "ships/subsystems/RepairSubsystem.h"
#include "ships/subsystems/SensorSubsystem.h"
#include "ships/subsystems/ShieldClass.h"
#include "ships/subsystems/WarpEngineSubsystem.h"
#include "ships/weapons/PhaserBank.h"
#include "ships/weapons/PhaserSystem.h"
#include "ships/weapons/PulseWeapon.h"
#include "ships/weapons/PulseWeaponSystem.h"
#include "ships/weapons/TorpedoSystem.h"
#include "ships/weapons/TorpedoTube.h"
#include "ships/weapons/TractorBeamProjector.h"
#include "ships/weapons/TractorBeamSystem.h"

#include <algorithm>
#include <optional>

// -- Tidying ----------------------------------------------------------------------------------------------------------
// Weapons, the AI and the multiplayer checksum read these values from the ship's own copy of the property.

static void MakeDirection(NiPoint3& vector, const NiPoint3& fallback)
{
    // `Unitize` scales the vector to length 1 and returns its former length, so (0, 0, 4) becomes
    // (0, 0, 1). A zero vector has no direction to keep and takes the fallback.
    if (vector.Unitize() == 0)
        vector = fallback;
}

// The concrete class is a template parameter because the firing arc is reached through it: first
// down to the property's own class, then up to its arc. The recipe table must pair each property
// type with the matching argument, since the cast is unchecked.
template <class Property> static void TidyArc(SubsystemProperty& property)
{
    FiringArc& arc = static_cast<Property&>(property);
    // A range entered as 30 to -30 becomes -30 to 30. A test for min <= angle <= max would
    // otherwise fail for every angle.
    for (AngleRange* angles : {&arc.arcWidthAngles, &arc.arcHeightAngles})
        if (angles->min > angles->max)
            std::swap(angles->min, angles->max);
    MakeDirection(arc.forward, RKPoint3::GetModelForward());
    MakeDirection(arc.up, RKPoint3::GetModelUp());
}

static void TidyTube(SubsystemProperty& property)
{
    auto& tube = static_cast<TorpedoTubeProperty&>(property);
    MakeDirection(tube.direction, RKPoint3::GetModelForward());
    MakeDirection(tube.right, RKPoint3::GetModelRight());
}

// Torpedoes turn only so far, so an AI brings the bow to bear first.
static void TidyTorpedoSystem(SubsystemProperty& property)
{
    // Overrides whatever value the property held.
    static_cast<TorpedoSystemProperty&>(property).aimedWeapon = true;
}

// -- What each class of property builds -------------------------------------------------------------------------------

template <class Subsystem> static ShipSubsystem* Build(SubsystemProperty& property)
{
    // The caller gets a bare pointer without an owner. `SetupProperty` hands it to the subsystem
    // table through `AddSubsystem`.
    auto* subsystem = new Subsystem;
    subsystem->SetProperty(&property);
    return subsystem;
}

template <class System> static ShipSubsystem* BuildWeaponSystem(SubsystemProperty& property)
{
    auto* system = new System;
    system->SetProperty(&property);
    system->BuildFiringChains(static_cast<WeaponSystemProperty&>(property).firingChainString);
    return system;
}

// A torpedo system needs a property class of its own.
static ShipSubsystem* BuildEnergyWeaponSystem(SubsystemProperty& property)
{
    // One property class covers three kinds of system, so its type field decides. Any other value
    // builds nothing, and `SetupProperty` then skips the property.
    switch (static_cast<WeaponSystemProperty&>(property).weaponSystemType) {
    case WeaponSystemProperty::WST_PHASER: return BuildWeaponSystem<PhaserSystem>(property);
    case WeaponSystemProperty::WST_PULSE: return BuildWeaponSystem<PulseWeaponSystem>(property);
    case WeaponSystemProperty::WST_TRACTOR: return BuildWeaponSystem<TractorBeamSystem>(property);
    default: return nullptr;
    }
}

namespace {

// One row of the table that maps a property class to the way its subsystem is made. Both functions
// may cast the property to that class without a check, because `SetupProperty` calls them only for
// the row whose type matched.
struct Recipe {
    std::int32_t propertyType;
    ShipSubsystem* (*build)(SubsystemProperty&); // Returns the new subsystem with its property set, or null.
    void (*tidy)(SubsystemProperty&) = nullptr;  // Runs before `build`.
};

} // namespace

// A new kind of subsystem needs a row here, or its property is ignored. An engine property builds
// a plain `ShipSubsystem`, which linking later puts under the impulse or warp engines.
constexpr Recipe RECIPES[] = {
    {CT_HULL_PROPERTY, &Build<HullClass>},
    {CT_POWER_PROPERTY, &Build<PowerSubsystem>},
    {CT_IMPULSE_ENGINE_PROPERTY, &Build<ImpulseEngineSubsystem>},
    {CT_WARP_ENGINE_PROPERTY, &Build<WarpEngineSubsystem>},
    {CT_CLOAKING_SUBSYSTEM_PROPERTY, &Build<CloakingSubsystem>},
    {CT_REPAIR_SUBSYSTEM_PROPERTY, &Build<RepairSubsystem>},
    {CT_ENGINE_PROPERTY, &Build<ShipSubsystem>},
    {CT_SHIELD_PROPERTY, &Build<ShieldClass>},
    {CT_SENSOR_PROPERTY, &Build<SensorSubsystem>},
    {CT_WEAPON_SYSTEM_PROPERTY, &BuildEnergyWeaponSystem},
    {CT_TORPEDO_SYSTEM_PROPERTY, &BuildWeaponSystem<TorpedoSystem>, &TidyTorpedoSystem},
    {CT_PHASER_PROPERTY, &Build<PhaserBank>, &TidyArc<PhaserProperty>},
    {CT_PULSE_WEAPON_PROPERTY, &Build<PulseWeapon>, &TidyArc<PulseWeaponProperty>},
    {CT_TRACTOR_BEAM_PROPERTY, &Build<TractorBeamProjector>, &TidyArc<TractorBeamProperty>},
    {CT_TORPEDO_TUBE_PROPERTY, &Build<TorpedoTube>, &TidyTube},
};

static const Recipe* FindRecipe(const RKModelProperty& property)
{
    // The type has to be equal, so a class derived from a listed one needs its own row.
    const Recipe* found = std::ranges::find(RECIPES, property.GetObjType(), &Recipe::propertyType);
    return found != std::end(RECIPES) ? found : nullptr;
}

// The system under which a weapon or an engine belongs.
static std::optional<Principal> FindParentSystem(const ShipSubsystem& subsystem)
{
    // Weapons are recognised by the class of the subsystem. Engines are plain subsystems, so
    // further down their property has to tell them apart.
    constexpr std::pair<std::int32_t, Principal> weaponSystems[] = {
        {CT_PHASER_BANK, Principal::PHASERS},
        {CT_PULSE_WEAPON, Principal::PULSE_WEAPONS},
        {CT_TRACTOR_BEAM_PROJECTOR, Principal::TRACTOR_BEAMS},
        {CT_TORPEDO_TUBE, Principal::TORPEDOES},
    };
    for (const auto& [weaponType, system] : weaponSystems)
        if (subsystem.IsTypeOf(weaponType))
            return system;

    const auto* engine = Cast<EngineProperty>(subsystem.GetProperty());
    if (engine && engine->engineType == EngineProperty::EP_IMPULSE)
        return Principal::IMPULSE_ENGINES;
    if (engine && engine->engineType == EngineProperty::EP_WARP)
        return Principal::WARP_ENGINE;
    // Hull, shields, sensors and the systems themselves have no parent and stay at the top level.
    return {};
}

// -- One property -----------------------------------------------------------------------------------------------------

void ShipClass::SetupProperty(RKModelProperty& property)
{
    if (auto* shipWide = Cast<ShipProperty>(&property))
        return ApplyShipProperty(*shipWide);
    if (const auto* light = Cast<BlinkingLightProperty>(&property))
        return AddBlinkingLight(*light);
    // A property without a recipe is skipped without an error.
    const Recipe* recipe = FindRecipe(property);
    if (!recipe)
        return;

    // This cast holds only as long as every row of the table names a subsystem property, so it has
    // to come after the search.
    auto& tuning = static_cast<SubsystemProperty&>(property);
    // Tidying changes the property in place. It comes before the build so that the new subsystem
    // starts from the corrected values.
    if (recipe->tidy)
        recipe->tidy(tuning);
    ShipSubsystem* subsystem = recipe->build(tuning);
    if (!subsystem)
        return;
    // Only a principal system can be found by getters such as `GetHull`, or serve as a parent in
    // `LinkSubsystem`. `AddSubsystem` does not see to that, nor does it set the parent ship, hence
    // the separate calls.
    if (tuning.primary)
        subsystems.MakePrincipal(*subsystem);
    AddSubsystem(subsystem);
    subsystem->SetParentShip(this);
}

ShipProperty* ShipClass::GetShipProperty() const { return Cast<ShipProperty>(shipProperty.Get()); }

void ShipClass::ApplyShipProperty(ShipProperty& property)
{
    // Kept so that `GetShipProperty` can return it later.
    shipProperty.Reset(&property);
    SetAffiliation(property.affiliation);
    SetMass(property.mass);
    SetRotationalInertia(property.rotationalInertia);
    SetStatic(property.stationary);
}

// -- Linking ----------------------------------------------------------------------------------------------------------

void ShipClass::LinkProperties()
{
    UpdateNodeOnly(); // The search for damage points casts rays at the hull.

    // Linking may take the subsystem out of the list. Its successor then has the same index.
    const ShipSubsystem::List& topLevel = GetSubsystems();
    // The size is read anew in each round because the list can shrink. With A, B and C in the
    // list, moving B away at index 1 leaves A and C, so the index stays at 1 and C is next.
    // Advancing it would skip C.
    for (std::size_t i = 0; i < topLevel.size();) {
        const std::size_t countBefore = topLevel.size();
        LinkSubsystem(*topLevel[i]);
        if (topLevel.size() == countBefore)
            ++i;
    }
}

void ShipClass::LinkSubsystem(ShipSubsystem& subsystem)
{
    subsystem.UpdateDamagePoint();
    // Without a power plant a consumer gets no source, and the return also skips the move below,
    // so it stays at the top level.
    if (auto* consumer = Cast<PoweredSubsystem>(&subsystem)) {
        if (!GetPowerSubsystem())
            return;
        consumer->SetPowerSource(GetPowerSubsystem());
    }
    const std::optional<Principal> system = FindParentSystem(subsystem);
    // A weapon or engine whose system the ship lacks stays at the top level too. The move takes
    // the subsystem out of the list that `LinkProperties` is walking.
    if (ShipSubsystem* parent = system ? subsystems.GetPrincipal(*system) : nullptr)
        subsystems.MoveUnder(subsystem, *parent);
}

// -- Running lights ---------------------------------------------------------------------------------------------------

void HideIfCutAway(NiNode& light, const ShipClass& ship)
{
    // The first child's translation serves as the light's place in the ship's model space, and the
    // ship's world transform turns it into the world point to test. The result is set either way,
    // so a light that is no longer cut away shows again.
    light.SetHidden(ship.IsCutAway(ship.GetNode()->GetWorld().Apply(light.GetChildAt(0)->GetTranslation())));
}

void ShipClass::AddBlinkingLight(const BlinkingLightProperty& property)
{
    const NiPointer<NiNode> light = CreateBlinkingLight(property.position, property.color.Opaque(), property.radius,
                                                        property.period, property.duration, property.textureName.Get());
    GetNode()->AttachChild(light, true);
    // The list is what lets `RemoveBlinkingLights` find these nodes among the other children of
    // the ship's node.
    blinkingLights.push_back(light);
    HideIfCutAway(*light, *this);
}

void ShipClass::RemoveBlinkingLights()
{
    // Detach before clearing, because the list holds the pointers needed to find the nodes. With
    // no lights this does nothing.
    for (const NiPointer<NiNode>& light : blinkingLights)
        GetNode()->DetachChild(light);
    blinkingLights.clear();
}

// Scene nodes are not saved.
void ShipClass::RebuildBlinkingLights()
{
    // Removing the old lights first means that a repeated call does not double them.
    RemoveBlinkingLights();
    // An empty list of subsystems serves as the sign for that. The setup adds each light itself,
    // so adding them here as well would give two of each.
    if (!GetPropertySet() || GetSubsystems().empty()) // `SetupProperties` has not run yet.
        return;
    const auto lights = GetPropertySet()->GetPropertiesByType(CT_BLINKING_LIGHT_PROPERTY);
    for (lights->RKBeginIteration(); const RKModelPropertyInstance* light = lights->RKGetNext();)
        AddBlinkingLight(static_cast<const BlinkingLightProperty&>(*light->GetProperty()));
}
