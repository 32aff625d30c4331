#pragma once

#include "framework/properties/RKModelPropertySet.h"
#include "ships/ShipClass.h"
#include "ships/properties/EngineProperty.h"
#include "ships/properties/HullProperty.h"
#include "ships/properties/ImpulseEngineProperty.h"
#include "ships/properties/PowerProperty.h"
#include "ships/properties/SensorProperty.h"
#include "ships/properties/ShieldProperty.h"
#include "ships/properties/ShipProperty.h"
#include "ships/subsystems/HullClass.h"
#include "ships/subsystems/ImpulseEngineSubsystem.h"
#include "ships/subsystems/PowerSubsystem.h"
#include "world/sets/SetClass.h"

#include <memory>

// Ships without a model, for tests and benchmarks.
namespace TestShips {

// Adds a property with default values, and returns the ship's own copy of it for the caller to change.
template <class Property> Property& AddProperty(ShipClass& ship, const char* name)
{
    Property* original = RKModelProperty::Create<Property>(name);
    ship.GetPropertySet()->AddToSet(name, original);
    original->DecRefCount();
    RKModelPropertyList* atHardpoint = ship.GetPropertySet()->GetPropertyList(name);
    atHardpoint->RKBeginIteration();
    return static_cast<Property&>(*atHardpoint->RKGetNext()->GetProperty());
}

// A ship without properties.
inline std::unique_ptr<ShipClass> MakeEmpty(const char* model = "No Model")
{
    return std::make_unique<ShipClass>(model);
}

// Hull, power plant and two impulse engines: speed 8, acceleration 2, angular acceleration 0.12, 10 power a second.
// Add more properties if needed, then call `SetupProperties`.
inline std::unique_ptr<ShipClass> MakeUnbuilt(const char* model = "No Model")
{
    auto ship = MakeEmpty(model);
    AddProperty<ShipProperty>(*ship, "Ship");
    AddProperty<HullProperty>(*ship, "Hull");
    AddProperty<EngineProperty>(*ship, "Port Engine");
    AddProperty<EngineProperty>(*ship, "Starboard Engine");
    auto& drive = AddProperty<ImpulseEngineProperty>(*ship, "Impulse System");
    drive.targetable = false;
    drive.normalPowerPerSecond = 10;
    drive.maxSpeed = 8;
    drive.maxAccel = 2;
    drive.maxAngularAccel = 0.12f;
    AddProperty<PowerProperty>(*ship, "Power Plant");
    return ship;
}

inline std::unique_ptr<ShipClass> Make(const char* model = "No Model")
{
    auto ship = MakeUnbuilt(model);
    ship->SetupProperties();
    return ship;
}

// The same with sensors (range 1,000) and shields, as a member of the set. Its hull's damage point is (0, 0, 1).
inline ShipClass& AddEquipped(SetClass& set, const char* name, const NiPoint3& position)
{
    ShipClass& ship = *MakeUnbuilt().release();
    AddProperty<HullProperty>(ship, "Main Hull").position = {0, 0, 1};
    AddProperty<SensorProperty>(ship, "Sensors");
    AddProperty<ShieldProperty>(ship, "Shields");
    ship.SetupProperties();
    ship.SetTranslate(position);
    set.AddObjectToSet(&ship, name);
    ship.UpdateNodeOnly();
    return ship;
}

} // namespace TestShips
