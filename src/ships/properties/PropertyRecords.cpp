// The saved records of the ship properties. Copies are made from the same field lists.

#include "framework/objects/Record.h"
#include "ships/properties/PropertyClasses.h"

// These overloads pick the stored form by the member's type. An exact match beats the generic one
// at the end, which takes numbers, enumerations, points and colours.
static void RecordField(Record& record, OptionalText& text) { record.TextOrNull(text); }
static void RecordField(Record& record, RKString& text) { record.WideText(text); }
static void RecordField(Record& record, NiPoint2& point) { record.Values(point.x, point.y); }
static void RecordField(Record& record, AngleRange& range) { record.Values(range.min, range.max); }
static void RecordField(Record& record, auto& value) { record.Values(value); }

// Fields are passed by reference, so the same list serves reading, writing and copying. The order
// of the rows is the layout: inserting or moving one shifts the values after it.
template <class Owner> static void RecordRows(Record& record, Owner& owner)
{
    Owner::Rows::ForEach(owner, [&](const char*, auto& field) { RecordField(record, field); });
}

template <class Base, class Property> static void RecordBaseAndRows(Record& record, Property& property)
{
    // The qualified name bypasses virtual dispatch; a plain call to `Fields` would come back to
    // the derived class and recurse without end.
    property.Base::Fields(record);
    // `Property` needs a `Rows` list of its own, or the inherited list would be recorded a second
    // time.
    RecordRows(record, property);
}

// A value that the file format has but no member holds: it is written, and skipped when read.
template <class T> static void RecordDerived(Record& record, T value)
{
    // `value` is a local copy, so whatever is read into it is dropped on return.
    if (!record.IsCopying())
        record.Values(value);
}

static void RecordArc(Record& record, FiringArc& arc)
{
    constexpr std::int32_t NO_MARKER = 0;
    RecordDerived(record, NO_MARKER);
    // The static type `FiringArc` selects the arc's own rows here, not those of the weapon that
    // contains it.
    RecordRows(record, arc);
    record.Values(arc.forward, arc.up);
    // When reading, the computed vector only supplies the type, and so the space to skip.
    RecordDerived(record, arc.GetOrientationRight());
}

// -- Classes whose record is their base's followed by their rows ------------------------------------------------------

void BlinkingLightProperty::Fields(Record& record) { RecordBaseAndRows<EffectEmitterProperty>(record, *this); }
void CloakingSubsystemProperty::Fields(Record& record) { RecordBaseAndRows<PoweredSubsystemProperty>(record, *this); }
void EnergyWeaponProperty::Fields(Record& record) { RecordBaseAndRows<WeaponProperty>(record, *this); }
void EngineProperty::Fields(Record& record) { RecordBaseAndRows<SubsystemProperty>(record, *this); }
// The calls nest down to the root: the model property's fields come first, then the subsystem's
// rows, `NormalPowerPerSecond`, and last `MaxSpeed` to `EngineSound`.
void ImpulseEngineProperty::Fields(Record& record) { RecordBaseAndRows<PoweredSubsystemProperty>(record, *this); }
void ObjectEmitterProperty::Fields(Record& record) { RecordBaseAndRows<PositionOrientationProperty>(record, *this); }
void PoweredSubsystemProperty::Fields(Record& record) { RecordBaseAndRows<SubsystemProperty>(record, *this); }
void PowerProperty::Fields(Record& record) { RecordBaseAndRows<SubsystemProperty>(record, *this); }
void RepairSubsystemProperty::Fields(Record& record) { RecordBaseAndRows<PoweredSubsystemProperty>(record, *this); }
void SensorProperty::Fields(Record& record) { RecordBaseAndRows<PoweredSubsystemProperty>(record, *this); }
void ShipProperty::Fields(Record& record) { RecordBaseAndRows<RKModelProperty>(record, *this); }
void SubsystemProperty::Fields(Record& record) { RecordBaseAndRows<RKModelProperty>(record, *this); }
void TorpedoTubeProperty::Fields(Record& record) { RecordBaseAndRows<WeaponProperty>(record, *this); }
void WeaponProperty::Fields(Record& record) { RecordBaseAndRows<SubsystemProperty>(record, *this); }
void WeaponSystemProperty::Fields(Record& record) { RecordBaseAndRows<PoweredSubsystemProperty>(record, *this); }

// -- Classes with more than rows --------------------------------------------------------------------------------------

void PositionOrientationProperty::Fields(Record& record)
{
    RKModelProperty::Fields(record);
    // The axes are not in `Rows`, so they are recorded here, ahead of `Position`.
    record.Values(forward, up, right);
    RecordRows(record, *this);
}

void ShieldProperty::Fields(Record& record)
{
    RecordBaseAndRows<PoweredSubsystemProperty>(record, *this);
    // The two arrays are interleaved: maximum and charge rate of facing 0, then both of facing 1,
    // and so on.
    for (std::size_t facing = 0; facing < NUM_SHIELDS; ++facing)
        record.Values(maxShields[facing], chargePerSecond[facing]);
}

void TorpedoSystemProperty::Fields(Record& record)
{
    RecordBaseAndRows<WeaponSystemProperty>(record, *this);
    // No count is recorded in this loop, so the number of entries must be the same when reading as
    // when writing.
    for (TorpedoAmmoType& type : ammoTypes)
        type.Fields(record);
}

void PhaserProperty::Fields(Record& record)
{
    constexpr std::int32_t TRAILER = 45; // has no meaning, but belongs to the format
    // The arc lies between the base's fields and the class's own rows, so `RecordBaseAndRows` does
    // not fit here.
    EnergyWeaponProperty::Fields(record);
    RecordArc(record, *this);
    RecordRows(record, *this);
    // The explicit argument selects the rows of `BeamStyle`; deduction would record the phaser's
    // own rows again.
    RecordRows<BeamStyle>(record, *this);
    RecordDerived(record, TRAILER);
}

void PulseWeaponProperty::Fields(Record& record)
{
    EnergyWeaponProperty::Fields(record);
    RecordArc(record, *this);
    RecordRows(record, *this);
}

// Has the phaser's order of parts, but no trailer at the end.
void TractorBeamProperty::Fields(Record& record)
{
    EnergyWeaponProperty::Fields(record);
    RecordArc(record, *this);
    RecordRows(record, *this);
    RecordRows<BeamStyle>(record, *this);
}
