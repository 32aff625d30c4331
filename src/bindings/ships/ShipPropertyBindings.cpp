/*
 * Builds the script tables of the ship property classes as compile-time constants and registers
 * them. Every table but the ammo type's comes out of Functions, which combines the accessors made
 * from a list of rows with a Create function and extra entries. withoutRows, withRows and
 * WithRowsAnd are its ready-made forms, and WithFiringArc adds what weapons with an arc share. The
 * ammo type has a table written out by hand, with fields as well as methods.
 */
#include "bindings/ships/PropertyAccessors.h"
#include "script/binding/Bindings.h"
#include "ships/properties/PropertyClasses.h"

namespace Bindings {
namespace ship_properties {

using namespace PropertyAccessors;

// `Create`, the accessors of the rows, and whatever else the class offers.
template <class Property> static constexpr auto Functions(auto rows, auto... more)
{
    return Accessors<Property>(rows, function<&RKModelProperty::Create<Property>>("Create"), more...);
}

// The empty row list is passed explicitly because `typename Property::Rows` would also find a Rows
// inherited from a base class.
template <class Property> static constexpr auto withoutRows = Functions<Property>(PropertyRows<>());

// As a variable template this yields one constant table per class, so a class with nothing but
// rows needs no named table of its own.
template <class Property> static constexpr auto withRows = Functions<Property>(typename Property::Rows());

// A function rather than a variable template, because the extra entries arrive as arguments.
template <class Property> static constexpr auto WithRowsAnd(auto... more)
{
    return Functions<Property>(typename Property::Rows(), more...);
}

// Wrapped in a function because `&Property::SetOrientation` has the type of the class that
// declares the method, which may be a base. Here the first parameter is Property itself.
template <class Property> static void SetArcOrientation(Property& property, const RKPoint3& forward, const RKPoint3& up)
{
    property.SetOrientation(forward, up);
}

// Right comes from a method of the property, while the forward and up getters read FiringArc
// members directly.
template <class Property> static RKPoint3 GetArcRight(const Property& property)
{
    return property.GetOrientationRight();
}

// Reads one end of one angle range: Range picks the range inside the property, End picks its min
// or max. With WIDTH and &AngleRange::max the result is property.arcWidthAngles.max. One template
// thus serves all four angle getters.
template <class Property, auto Range, auto End> static float GetArcAngle(const Property& property)
{
    // `.*` groups from the left, so the range is selected first and End is then applied to that
    // range.
    return property.*Range.*End;
}

// Table for a weapon with a firing arc. Property must derive from FiringArc, since the getters
// apply FiringArc member pointers to it.
template <class Property> static constexpr auto WithFiringArc(auto rows)
{
    // constexpr is required: both pointers are used as template arguments below.
    constexpr auto WIDTH = &FiringArc::arcWidthAngles, HEIGHT = &FiringArc::arcHeightAngles;
    // The arc's rows go ahead of the weapon's own, and callers pass only the latter. Adding
    // FiringArc::Rows() in a caller as well would list the arc twice.
    return Functions<Property>(FiringArc::Rows() + rows, method<&SetArcOrientation<Property>>("SetOrientation"),
                               method<&Get<Property, &FiringArc::forward>>("GetOrientationForward"),
                               method<&Get<Property, &FiringArc::up>>("GetOrientationUp"),
                               method<&GetArcRight<Property>>("GetOrientationRight"),
                               method<&GetArcAngle<Property, WIDTH, &AngleRange::min>>("GetArcWidthAngleMin"),
                               method<&GetArcAngle<Property, WIDTH, &AngleRange::max>>("GetArcWidthAngleMax"),
                               method<&GetArcAngle<Property, HEIGHT, &AngleRange::min>>("GetArcHeightAngleMin"),
                               method<&GetArcAngle<Property, HEIGHT, &AngleRange::max>>("GetArcHeightAngleMax"));
}

using Oriented = PositionOrientationProperty;
// Forward, up and right are all read as members here, whereas the arc weapons ask a method for
// right.
constexpr auto positionOrientationFunctions = WithRowsAnd<Oriented>(
    method<&Oriented::SetOrientation>("SetOrientation"), method<&Get<Oriented, &Oriented::forward>>("GetForward"),
    method<&Get<Oriented, &Oriented::up>>("GetUp"), method<&Get<Oriented, &Oriented::right>>("GetRight"));

// Constants are spelled out as ScriptFunction objects because the `auto...` parameters cannot
// deduce a type from a braced pair. The plain arrays, whose element type is known, can use braces.
constexpr auto objectEmitterFunctions =
    WithRowsAnd<ObjectEmitterProperty>(ScriptFunction("OEP_UNKNOWN", ObjectEmitterProperty::OEP_UNKNOWN),
                                       ScriptFunction("OEP_SHUTTLE", ObjectEmitterProperty::OEP_SHUTTLE),
                                       ScriptFunction("OEP_PROBE", ObjectEmitterProperty::OEP_PROBE),
                                       ScriptFunction("OEP_DECOY", ObjectEmitterProperty::OEP_DECOY));

// GetPositionRK builds a new RKPoint3 from the stored position, so a script that changes the
// result does not change the property.
constexpr auto subsystemFunctions = WithRowsAnd<SubsystemProperty>(
    method<+[](const SubsystemProperty& p) { return RKPoint3(p.position); }>("GetPositionRK"));

constexpr auto engineFunctions = WithRowsAnd<EngineProperty>(ScriptFunction("EP_IMPULSE", EngineProperty::EP_IMPULSE),
                                                             ScriptFunction("EP_WARP", EngineProperty::EP_WARP));

constexpr auto shieldFunctions = WithRowsAnd<ShieldProperty>(
    ScriptFunction("FRONT_SHIELDS", ShieldProperty::FRONT_SHIELDS),
    ScriptFunction("REAR_SHIELDS", ShieldProperty::REAR_SHIELDS),
    ScriptFunction("TOP_SHIELDS", ShieldProperty::TOP_SHIELDS),
    ScriptFunction("BOTTOM_SHIELDS", ShieldProperty::BOTTOM_SHIELDS),
    ScriptFunction("LEFT_SHIELDS", ShieldProperty::LEFT_SHIELDS),
    ScriptFunction("RIGHT_SHIELDS", ShieldProperty::RIGHT_SHIELDS),
    ScriptFunction("NUM_SHIELDS", ShieldProperty::NUM_SHIELDS), method<&ShieldProperty::GetMaxShields>("GetMaxShields"),
    method<&ShieldProperty::SetMaxShields>("SetMaxShields"),
    method<&ShieldProperty::GetShieldChargePerSecond>("GetShieldChargePerSecond"),
    method<&ShieldProperty::SetShieldChargePerSecond>("SetShieldChargePerSecond"));

constexpr auto weaponSystemFunctions =
    WithRowsAnd<WeaponSystemProperty>(ScriptFunction("WST_UNKNOWN", WeaponSystemProperty::WST_UNKNOWN),
                                      ScriptFunction("WST_PHASER", WeaponSystemProperty::WST_PHASER),
                                      ScriptFunction("WST_TORPEDO", WeaponSystemProperty::WST_TORPEDO),
                                      ScriptFunction("WST_PULSE", WeaponSystemProperty::WST_PULSE),
                                      ScriptFunction("WST_TRACTOR", WeaponSystemProperty::WST_TRACTOR));

// Calling GetAmmoType inside a lambda lets the compiler choose the overload for a non-const
// property and one index. A bare method pointer would be ambiguous if the name were overloaded.
constexpr auto torpedoSystemFunctions = WithRowsAnd<TorpedoSystemProperty>(
    method<+[](TorpedoSystemProperty& p, std::int32_t index) { return p.GetAmmoType(index); }>("GetAmmoType"),
    method<&TorpedoSystemProperty::GetMaxTorpedoes>("GetMaxTorpedoes"),
    method<&TorpedoSystemProperty::SetMaxTorpedoes>("SetMaxTorpedoes"),
    method<&TorpedoSystemProperty::GetTorpedoScript>("GetTorpedoScript"),
    method<&TorpedoSystemProperty::SetTorpedoScript>("SetTorpedoScript"));

using Ammo = TorpedoAmmoType;
// Makes a readable and writable text field. Getter and setter are built from the same Member, so
// they cannot drift apart.
template <auto Member> static constexpr ScriptFunction TextField(const char* name)
{
    return field<&Get<Ammo, Member>, &Set<Ammo, Member, OptionalText, const char*>>(name);
}
// The numeric fields bind to their members directly, while the text fields need the TextField
// pair. Create comes from create<Ammo>() and not from RKModelProperty::Create, which the property
// tables use.
constexpr ScriptFunction ammoTypeFunctions[] = {
    create<Ammo>(),
    field<&Ammo::m_iMaxTorpedoes>("m_iMaxTorpedoes"),
    TextField<&Ammo::m_pcModule>("m_pcModule"),
    field<&Ammo::m_fLaunchSpeed>("m_fLaunchSpeed"),
    TextField<&Ammo::m_pcLaunchSound>("m_pcLaunchSound"),
    method<&Ammo::GetMaxTorpedoes>("GetMaxTorpedoes"),
    method<&Ammo::SetMaxTorpedoes>("SetMaxTorpedoes"),
    method<&Ammo::GetTorpedoScript>("GetTorpedoScript"),
    method<&Ammo::SetTorpedoScript>("SetTorpedoScript"),
    method<&Ammo::GetLaunchSpeed>("GetLaunchSpeed"),
    method<&Ammo::GetLaunchSound>("GetLaunchSound"),
    method<&Ammo::GetPowerCost>("GetPowerCost"),
    method<&Ammo::GetAmmoName>("GetAmmoName"),
};

constexpr auto weaponFunctions =
    WithRowsAnd<WeaponProperty>(method<&WeaponProperty::IsMemberOfGroup>("IsMemberOfGroup"));
// Phasers and tractor beams add the BeamStyle rows to their own; pulse weapons below do without
// them.
constexpr auto phaserFunctions = WithFiringArc<PhaserProperty>(PhaserProperty::Rows() + BeamStyle::Rows());
constexpr auto pulseWeaponFunctions = WithFiringArc<PulseWeaponProperty>(PulseWeaponProperty::Rows());
constexpr auto tractorBeamFunctions =
    WithFiringArc<TractorBeamProperty>(TractorBeamProperty::Rows() + BeamStyle::Rows());

} // namespace ship_properties

// Each call names its class twice, once for the registration and once through the table. The two
// must agree.
void AddShipPropertyBindings()
{
    using namespace ship_properties;
    AddClass(scriptClass<PositionOrientationProperty>(positionOrientationFunctions));
    // Classes that offer no rows come first, followed by those fully described by their rows.
    AddClass(scriptClass<EffectEmitterProperty>(withoutRows<EffectEmitterProperty>));
    AddClass(scriptClass<SmokeEmitterProperty>(withoutRows<SmokeEmitterProperty>));
    AddClass(scriptClass<SparkEmitterProperty>(withoutRows<SparkEmitterProperty>));
    AddClass(scriptClass<ExplodeEmitterProperty>(withoutRows<ExplodeEmitterProperty>));
    AddClass(scriptClass<EngineGlowProperty>(withoutRows<EngineGlowProperty>));
    AddClass(scriptClass<HullProperty>(withoutRows<HullProperty>));
    AddClass(scriptClass<WarpEngineProperty>(withoutRows<WarpEngineProperty>));
    AddClass(scriptClass<BlinkingLightProperty>(withRows<BlinkingLightProperty>));
    AddClass(scriptClass<ShipProperty>(withRows<ShipProperty>));
    AddClass(scriptClass<PowerProperty>(withRows<PowerProperty>));
    AddClass(scriptClass<PoweredSubsystemProperty>(withRows<PoweredSubsystemProperty>));
    AddClass(scriptClass<CloakingSubsystemProperty>(withRows<CloakingSubsystemProperty>));
    AddClass(scriptClass<ImpulseEngineProperty>(withRows<ImpulseEngineProperty>));
    AddClass(scriptClass<RepairSubsystemProperty>(withRows<RepairSubsystemProperty>));
    AddClass(scriptClass<SensorProperty>(withRows<SensorProperty>));
    AddClass(scriptClass<EnergyWeaponProperty>(withRows<EnergyWeaponProperty>));
    AddClass(scriptClass<TorpedoTubeProperty>(withRows<TorpedoTubeProperty>));
    // From here on the tables carry entries beyond Create and the rows, so each one is a named
    // constant above.
    AddClass(scriptClass<ObjectEmitterProperty>(objectEmitterFunctions));
    AddClass(scriptClass<SubsystemProperty>(subsystemFunctions));
    AddClass(scriptClass<EngineProperty>(engineFunctions));
    AddClass(scriptClass<ShieldProperty>(shieldFunctions));
    AddClass(scriptClass<WeaponSystemProperty>(weaponSystemFunctions));
    AddClass(scriptClass<TorpedoSystemProperty>(torpedoSystemFunctions));
    AddClass(scriptClass<WeaponProperty>(weaponFunctions));
    AddClass(scriptClass<PhaserProperty>(phaserFunctions));
    AddClass(scriptClass<PulseWeaponProperty>(pulseWeaponFunctions));
    AddClass(scriptClass<TractorBeamProperty>(tractorBeamFunctions));
    // The only class registered here with DIES_WITH_SHADOW; the property classes take the default.
    AddClass(scriptClass<TorpedoAmmoType>(ammoTypeFunctions, DIES_WITH_SHADOW));
}

} // namespace Bindings
