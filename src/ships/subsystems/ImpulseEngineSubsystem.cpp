/*
 * Scales the rated values of the property down to the limits that the ship can reach now.
 * `ComputeLimits` takes in the engines, the tractor load and the power wanted, and the getters for
 * the maxima run it afresh. `Update` also applies the power that arrived and keeps the result in
 * `current`, which therefore changes only with updates.
 */
#include "ships/subsystems/ImpulseEngineSubsystem.h"

#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/properties/ImpulseEngineProperty.h"

#include <algorithm>

ImpulseEngineProperty* ImpulseEngineSubsystem::GetProperty() const { return GetPropertyAs<ImpulseEngineProperty>(); }

void ImpulseEngineSubsystem::SetParentShip(ShipClass* ship)
{
    PoweredSubsystem::SetParentShip(ship);
    if (auto* tractors = ship ? ship->GetTractorBeamSystem<PoweredSubsystem>() : nullptr)
        SetTractorBeamSystem(tractors);
    current = GetRatedLimits();
}

void ImpulseEngineSubsystem::Update(float dt)
{
    PoweredSubsystem::Update(dt);
    current = ComputeLimits() * GetPowerPercentage();
    // The engines come last, so what their own updates change shows in `current` one update later.
    for (const auto& engine : GetChildSubsystems())
        engine->Update(dt);
}

ImpulseEngineSubsystem::Limits ImpulseEngineSubsystem::GetRatedLimits() const
{
    const ImpulseEngineProperty* rated = GetProperty();
    return rated ? Limits{rated->maxSpeed, rated->maxAccel, rated->maxAngularVelocity, rated->maxAngularAccel}
                 : Limits{};
}

ImpulseEngineSubsystem::Limits ImpulseEngineSubsystem::ComputeLimits() const
{
    if (!IsOperating())
        return {};
    const float load = tractorBeamSystem ? std::clamp(tractorBeamSystem->GetLoadFraction(), 0.0f, 1.0f) : 0;
    // With one whole engine, one at half condition and a load of 0.2, the factor is 0.75 * 0.8 =
    // 0.6.
    Limits limits = GetRatedLimits() * (GetWorkingShare() * (1 - load));
    limits.speed = std::max(limits.speed, 0.0f);
    return limits * GetPowerPercentageWanted();
}

float ImpulseEngineSubsystem::GetWorkingShare() const
{
    const List& engines = GetChildSubsystems();
    if (engines.empty())
        return 1;
    float sum = 0;
    for (const auto& engine : engines)
        sum += engine->IsDisabled() ? 0 : engine->GetConditionPercentage();
    return sum / static_cast<float>(engines.size());
}

void ImpulseEngineSubsystem::Fields(Record& record)
{
    PoweredSubsystem::Fields(record);
    record.NeededRef(tractorBeamSystem);
    record.Values(current.speed, current.accel, current.angularVelocity, current.angularAccel);
}
