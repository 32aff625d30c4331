// The lines that each ship property writes into a hardpoint script. Their order is part of the format, and for some
// classes it is not the order of the saved record.

#include "framework/texts/ScriptWriter.h"
#include "ships/properties/HardpointText.h"
#include "ships/properties/PropertyClasses.h"

// Writes the lines of the base class and returns the writer for the property's own.
template <class Base> static HardpointText AfterBase(Base& property, RKFileStream& stream, const char* variable)
{
    // The qualified name switches off virtual dispatch. A plain property.WriteInit would land in
    // the override that is just running and recurse without end.
    property.Base::WriteInit(stream, variable);
    // Each base does the same in turn, so the lines come out from the root class down. A repair
    // system writes those of RKModelProperty, SubsystemProperty and PoweredSubsystemProperty
    // before its own two.
    return {stream, variable, property};
}

// The first name also stands for values that have none.
static const char* NameOf(std::int32_t value, std::initializer_list<const char*> names)
{
    // With four names, 2 picks the third, while -1 and 4 both fall back to the first. The list
    // must hold at least one name, because entry 0 is read without a check. The returned pointer
    // outlives the list, since the callers pass string literals.
    return names.begin()[value >= 0 && value < std::ssize(names) ? value : 0];
}

// -- Classes that write their rows as they are listed -----------------------------------------------------------------

void CloakingSubsystemProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    // What is written, and in which order, comes from the class's Rows list, so moving a row in
    // the header also moves its line in the script.
    AfterBase<PoweredSubsystemProperty>(*this, stream, variable).SetRows(*this);
}

void PoweredSubsystemProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    AfterBase<SubsystemProperty>(*this, stream, variable).SetRows(*this);
}

void PowerProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    AfterBase<SubsystemProperty>(*this, stream, variable).SetRows(*this);
}

void RepairSubsystemProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    AfterBase<PoweredSubsystemProperty>(*this, stream, variable).SetRows(*this);
}

void SensorProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    AfterBase<PoweredSubsystemProperty>(*this, stream, variable).SetRows(*this);
}

void ShipProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    AfterBase<RKModelProperty>(*this, stream, variable).SetRows(*this);
}

void SubsystemProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    AfterBase<RKModelProperty>(*this, stream, variable).SetRows(*this);
}

void WeaponProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    AfterBase<SubsystemProperty>(*this, stream, variable).SetRows(*this);
}

// -- Emitters ---------------------------------------------------------------------------------------------------------

void PositionOrientationProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    HardpointText text = AfterBase<RKModelProperty>(*this, stream, variable);
    // A braced list is evaluated from left to right, so the points are made in the order Forward,
    // Up, Right, and all three exist before Orientation is called with them.
    text.Call("Orientation",
              {text.NewPoint("Forward", forward), text.NewPoint("Up", up), text.NewPoint("Right", right)});
    text.SetRows(*this);
}

void BlinkingLightProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    HardpointText text = AfterBase<EffectEmitterProperty>(*this, stream, variable);
    text.Call("Color", {text.NewColor("LightColor", color)});
    text.Set("Radius", radius);
    text.Set("Period", period);
    text.Set("Duration", duration);
    text.Set("TextureName", textureName);
}

void ObjectEmitterProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    HardpointText text = AfterBase<PositionOrientationProperty>(*this, stream, variable);
    // The names are picked by position and must stay in step with the numbers of the enumeration:
    // 2 is written as OEP_PROBE, and 7, which has no name here, as OEP_UNKNOWN.
    const char* const type = NameOf(emittedObjectType, {"OEP_UNKNOWN", "OEP_SHUTTLE", "OEP_PROBE", "OEP_DECOY"});
    text.Call("EmittedObjectType", {text.Constant(type)});
}

// -- Engines and shields ----------------------------------------------------------------------------------------------

void EngineProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    HardpointText text = AfterBase<SubsystemProperty>(*this, stream, variable);
    // There is no unknown case here: every value other than EP_IMPULSE is written as EP_WARP.
    text.Call("EngineType", {text.Constant(engineType == EP_IMPULSE ? "EP_IMPULSE" : "EP_WARP")});
}

void ImpulseEngineProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    HardpointText text = AfterBase<PoweredSubsystemProperty>(*this, stream, variable);
    text.Set("MaxAccel", maxAccel);
    text.Set("MaxAngularAccel", maxAngularAccel);
    text.Set("MaxAngularVelocity", maxAngularVelocity);
    text.Set("MaxSpeed", maxSpeed);
    text.Set("EngineSound", engineSound);
}

void ShieldProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    HardpointText text = AfterBase<PoweredSubsystemProperty>(*this, stream, variable);
    // Rows holds only the glow color and its decay. The values per facing are not in it, because
    // each of their calls also needs the constant of its facing.
    text.SetRows(*this);
    const auto setFacings = [&](const char* field, const PerFacing& values) {
        // The facing's number is the index, so the names must keep the order of the Facing
        // enumeration. A facing added there needs a name here as well, or the loop reads past the
        // end.
        constexpr const char* names[] = {"FRONT_SHIELDS",  "REAR_SHIELDS", "TOP_SHIELDS",
                                         "BOTTOM_SHIELDS", "LEFT_SHIELDS", "RIGHT_SHIELDS"};
        for (std::size_t facing = 0; facing < NUM_SHIELDS; ++facing)
            text.Call(field, {text.Constant(names[facing]), ScriptWriter::Number(values[facing])});
    };
    // All six strengths are written before the first charge rate, twelve calls in total. With the
    // default values the first one passes FRONT_SHIELDS and 1000.
    setFacings("MaxShields", maxShields);
    setFacings("ShieldChargePerSecond", chargePerSecond);
}

// -- Weapon systems and weapons ---------------------------------------------------------------------------------------

void WeaponSystemProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    HardpointText text = AfterBase<PoweredSubsystemProperty>(*this, stream, variable);
    // The position of a name is its value in the Type enumeration. A torpedo system, whose
    // constructor sets the value 2, is written as WST_TORPEDO.
    const char* const type =
        NameOf(weaponSystemType, {"WST_UNKNOWN", "WST_PHASER", "WST_TORPEDO", "WST_PULSE", "WST_TRACTOR"});
    // These four lines keep the order of Rows, but the type appears as a named constant.
    text.Call("WeaponSystemType", {text.Constant(type)});
    text.Set("SingleFire", singleFire);
    text.Set("AimedWeapon", aimedWeapon);
    text.Set("FiringChainString", firingChainString);
}

void TorpedoSystemProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    HardpointText text = AfterBase<WeaponSystemProperty>(*this, stream, variable);
    // Scripts may set a count above the four slots that exist. A count of 6 writes slots 0 to 3,
    // and without the limit slots 4 and 5 would be written with 0 torpedoes. A count of 0 or less
    // writes no slot.
    for (std::int32_t i = 0; i < std::min(numAmmoTypes, MAX_AMMO_TYPES); ++i) {
        text.Call("MaxTorpedoes", {std::to_string(i), std::to_string(GetMaxTorpedoes(i))});
        // A slot without a module gets its MaxTorpedoes line but no TorpedoScript line.
        if (const char* const module = GetTorpedoScript(i))
            text.Call("TorpedoScript", {std::to_string(i), ScriptWriter::Quote(module)});
    }
    // NumAmmoTypes follows the slots and keeps the number as it was set, so a count of 6 is still
    // written as 6.
    text.SetRows(*this);
}

void EnergyWeaponProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    HardpointText text = AfterBase<WeaponProperty>(*this, stream, variable);
    text.Set("FireSound", fireSound);
    text.Set("MaxCharge", maxCharge);
    text.Set("MaxDamage", maxDamage);
    text.Set("MaxDamageDistance", maxDamageDistance);
    text.Set("MinFiringCharge", minFiringCharge);
    text.Set("NormalDischargeRate", normalDischargeRate);
    text.Set("RechargeRate", rechargeRate);
    text.Set("IndicatorIconNum", indicatorIconNum);
    text.Set("IndicatorIconPositionX", indicatorIconPositionX);
    text.Set("IndicatorIconPositionY", indicatorIconPositionY);
}

void TorpedoTubeProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    HardpointText text = AfterBase<WeaponProperty>(*this, stream, variable);
    // The calls are spelled out because the order differs from Rows, which starts with Direction
    // and Right. Here they come last.
    text.Set("ImmediateDelay", immediateDelay);
    text.Set("ReloadDelay", reloadDelay);
    text.Set("MaxReady", maxReady);
    text.Set("Direction", direction);
    text.Set("Right", right);
}

void PhaserProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    HardpointText text = AfterBase<EnergyWeaponProperty>(*this, stream, variable);
    text.SetArcOrientation(*this);
    text.Set("Width", width);
    text.Set("Length", length);
    // Naming FiringArc selects the rows of that base class instead of the phaser's own, which are
    // written one by one around them.
    text.SetRows<FiringArc>(*this);
    text.Set("PhaserTextureStart", phaserTextureStart);
    text.Set("PhaserTextureEnd", phaserTextureEnd);
    text.Set("PhaserWidth", phaserWidth);
    text.SetBeamStyle(*this);
}

void PulseWeaponProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    HardpointText text = AfterBase<EnergyWeaponProperty>(*this, stream, variable);
    text.SetArcOrientation(*this);
    text.SetRows<FiringArc>(*this);
    // The type is deduced as PulseWeaponProperty here, so this call adds CooldownTime and
    // ModuleName after the rows of the arc.
    text.SetRows(*this);
}

void TractorBeamProperty::WriteInit(RKFileStream& stream, const char* variable)
{
    HardpointText text = AfterBase<EnergyWeaponProperty>(*this, stream, variable);
    text.SetArcOrientation(*this);
    text.SetRows<FiringArc>(*this);
    // The width comes first here but last in Rows, so SetRows cannot write these three lines.
    text.Set("TractorBeamWidth", tractorBeamWidth);
    text.Set("TextureStart", textureStart);
    text.Set("TextureEnd", textureEnd);
    text.Set("TextureName", textureName); // the format has this line twice
    text.SetBeamStyle(*this);
}
