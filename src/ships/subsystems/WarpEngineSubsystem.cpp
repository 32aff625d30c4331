/*
 * Flies a ship through a warp as a state machine. STAGES gives each state an optional entry step,
 * run once by TransitionToState, and an optional update step, run by each Update while the state
 * lasts. Some update steps move on by themselves; the leap, the stay in the warp set and both
 * arrival states last until a caller changes the state. The steps share the stretch count, the
 * time left and the invincibility to restore, which is noted when the warp is initiated and given
 * back by FinishWarp.
 */
#include "ships/subsystems/WarpEngineSubsystem.h"

#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/properties/WarpEngineProperty.h"
#include "ships/warp/WarpSequence.h"
#include "world/placements/PlacementObject.h"

#include <algorithm>
#include <utility>

// In the order of `WarpState`.
const WarpEngineSubsystem::Stage WarpEngineSubsystem::STAGES[] = {
    {&WarpEngineSubsystem::FinishWarp, nullptr},
    {&WarpEngineSubsystem::MakeInvincible, &WarpEngineSubsystem::GoToNextState},
    {&WarpEngineSubsystem::BeginStretch, &WarpEngineSubsystem::Stretch},
    {nullptr, &WarpEngineSubsystem::Leap},
    {&WarpEngineSubsystem::StopAndUnstretch, nullptr},
    {&WarpEngineSubsystem::PlaceAtExit, &WarpEngineSubsystem::GoToNextState},
    {&WarpEngineSubsystem::BeginArrival, &WarpEngineSubsystem::Arrive},
    {&WarpEngineSubsystem::Stop, &WarpEngineSubsystem::ArriveAndShrink},
};

// An AI that is still waiting is deleted too, since no arrival will start it any more.
WarpEngineSubsystem::~WarpEngineSubsystem() { ClearPendingAI(true); }

WarpEngineProperty* WarpEngineSubsystem::GetProperty() const { return GetPropertyAs<WarpEngineProperty>(); }
WarpSequence* WarpEngineSubsystem::GetWarpSequence() const { return sequence; }
PlacementObject* WarpEngineSubsystem::GetPlacement() const { return placement; }
void WarpEngineSubsystem::SetPlacement(PlacementObject* arrival) { placement = arrival; }

void WarpEngineSubsystem::Update(float dt)
{
    PoweredSubsystem::Update(dt);
    // A step may change the state. The update step of the new state then waits for the next
    // Update.
    if (ShipClass* ship = GetParentShip(); ship && STAGES[state].update)
        (this->*STAGES[state].update)(*ship, dt);
    for (const auto& engine : GetChildSubsystems())
        engine->Update(dt);
}

void WarpEngineSubsystem::SetWarpState(std::int32_t newState)
{
    if (IsState(newState))
        state = static_cast<WarpState>(newState);
}

void WarpEngineSubsystem::TransitionToState(std::int32_t newState)
{
    if (!IsState(newState) || newState == state)
        return;
    ShipClass* const ship = GetParentShip();
    // Must come before the entry step, which makes the ship invincible. The IsWarping test matters
    // when a running warp is initiated again: the warp's own invincibility would be noted and
    // would then stay on after the arrival.
    if (ship && !IsWarping() && newState == WES_WARP_INITIATED)
        savedInvincibility = ship->IsInvincible();
    // The state changes before its entry step runs, so scripts started by FinishWarp already see a
    // ship that is not warping and can begin another warp.
    SetWarpState(newState);
    if (ship && STAGES[state].enter)
        (this->*STAGES[state].enter)(*ship);
}

RKPoint3 WarpEngineSubsystem::GetWarpExitLocation() const
{
    const ShipClass* const ship = GetParentShip();
    // Half the warp speed, kept up for the whole arrival: 700 * 2 / 2 = 700 units with the
    // defaults, flown at 350 units a second.
    const float approach = warpSpeed * warpEffectTime / 2;
    if (ship && localMachine.IsMultiplayer())
        return exitPoint - ship->GetWorldForward() * approach;
    if (placement)
        return placement->GetWorldLocation() - placement->GetWorldForward() * approach;
    return ship ? ship->GetWorldLocation() : RKPoint3();
}

RKMatrix3 WarpEngineSubsystem::GetWarpExitRotation() const
{
    // Unlike the location, the rotation follows a placement in a multiplayer game too.
    if (placement)
        return placement->GetWorldRotation();
    return GetParentShip() ? GetParentShip()->GetWorldRotation() : RKMatrix3(NiMatrix3::Identity());
}

// -- Entry steps ------------------------------------------------------------------------------------------------------

void WarpEngineSubsystem::FinishWarp(ShipClass& ship)
{
    StopAndUnstretch(ship);
    // Puts the ship exactly on its goal, even if the arrival was cut short.
    if (placement)
        ship.SetTranslate(placement->GetWorldLocation());
    ship.UpdateNodeOnly();
    placement = nullptr;
    remainingTime = 0;
    ship.SetInvincible(std::exchange(savedInvincibility, false));
    StartPendingAI(ship); // Last, because it runs scripts.
}

void WarpEngineSubsystem::MakeInvincible(ShipClass& ship)
{
    const bool afterWarp = savedInvincibility; // During a warp `SetInvincible` overwrites it.
    ship.SetInvincible(true);
    savedInvincibility = afterWarp;
}

void WarpEngineSubsystem::BeginStretch(ShipClass& ship)
{
    remainingTime = warpEffectTime;
    stretchCount = 0;
    ship.GetModelCopy().SetStretch(stretchCount);
    ship.SetImpulse(0, RKPoint3::GetModelForward(), Spin::MODEL_SPACE);
}

void WarpEngineSubsystem::StopAndUnstretch(ShipClass& ship)
{
    Stop(ship);
    // Resetting the count along with the model keeps RestoreStretch from stretching the ship again
    // after a load.
    stretchCount = 0;
    ship.GetModelCopy().EndStretch();
}

void WarpEngineSubsystem::PlaceAtExit(ShipClass& ship)
{
    ship.SetTranslate(GetWarpExitLocation());
    ship.SetMatrixRotation(GetWarpExitRotation());
    // The arrival steps read the ship's world location and heading, so the node is updated after
    // both changes.
    ship.UpdateNodeOnly();
}

void WarpEngineSubsystem::BeginArrival(ShipClass& ship)
{
    remainingTime = warpEffectTime;
    stretchCount = FULL_STRETCH;
    ship.GetModelCopy().SetStretch(stretchCount);
}

void WarpEngineSubsystem::Stop(ShipClass& ship) { ship.SetVelocity({}); }

// -- Update steps -----------------------------------------------------------------------------------------------------

void WarpEngineSubsystem::GoToNextState(ShipClass&, float) { TransitionToState(state + 1); }

void WarpEngineSubsystem::Stretch(ShipClass& ship, float dt)
{
    // Six updates raise the count from 0 to 6, and the seventh moves on. A ship without a scene
    // object skips the stretch, because StepStretch needs its bounds.
    if (stretchCount < FULL_STRETCH && ship.GetNiObject())
        StepStretch(ship, 1);
    else
        GoToNextState(ship, dt);
}

void WarpEngineSubsystem::Leap(ShipClass& ship, float) { ship.SetVelocity(ship.GetWorldForward() * warpSpeed); }

void WarpEngineSubsystem::Arrive(ShipClass& ship, float dt)
{
    if (localMachine.IsMultiplayer()) {
        // The other machines follow the ship by its velocity, so it flies and is not placed.
        if (remainingTime > dt) {
            // Worked out anew each time, so errors even out: 700 units in 2 seconds give 350 a
            // second, and 525 units in the remaining 1.5 seconds give 350 again. The last step
            // places the ship instead, which also avoids dividing by a time of 0.
            const float distance = (exitPoint - ship.GetWorldLocation()).Length();
            ship.SetVelocity(ship.GetWorldForward() * (distance / remainingTime));
        } else {
            Stop(ship);
            ship.SetTranslate(exitPoint);
        }
    } else if (placement) {
        // Falls from 1 to 0. With 0.5 of 2 seconds left it is 0.25, which puts the ship 175 of the
        // 700 units short of the goal. Once the time is used up it stays 0, so the ship does not
        // overshoot.
        const float wayLeft = remainingTime > 0 && warpEffectTime > 0 ? remainingTime / warpEffectTime : 0;
        const NiPoint3 goal = placement->GetWorldLocation();
        Stop(ship);
        ship.SetTranslate(goal + (GetWarpExitLocation() - goal) * wayLeft);
    } else {
        // With no goal the ship just flies on, and the clock below stands still.
        return Leap(ship, dt);
    }
    remainingTime -= dt;
}

void WarpEngineSubsystem::ArriveAndShrink(ShipClass& ship, float dt)
{
    // Comes first because it may set the position outright, which would wipe out the shift made by
    // StepStretch.
    Arrive(ship, dt);
    if (stretchCount > 0 && ship.GetNiObject())
        StepStretch(ship, -1);
}

// The ship moves with each step, or it would grow backwards through whatever lies astern.
void WarpEngineSubsystem::StepStretch(ShipClass& ship, int direction)
{
    constexpr float advancePerRadius = 0.2f;

    stretchCount += direction;
    ship.GetModelCopy().SetStretch(stretchCount);
    // A radius of 100 gives 20 units a step: 120 forward over a full stretch, and the same
    // backward while shrinking. The callers check that the scene object exists.
    const float advance = static_cast<float>(direction) * advancePerRadius * ship.GetNiObject()->GetWorldBound().radius;
    ship.SetTranslate(ship.GetTranslate() + ship.GetWorldForward() * advance);
}

// -- Events and saved games -------------------------------------------------------------------------------------------

void WarpEngineSubsystem::SetWarpSequence(RKEvent* event) { sequence = Cast<WarpSequence>(event->GetSource()); }

ClassHandlers WarpEngineSubsystem::Handlers()
{
    return {On<&WarpEngineSubsystem::SetWarpSequence>(ET_SET_WARP_SEQUENCE, "WarpEngineSubsystem::SetWarpSequence")};
}

void WarpEngineSubsystem::Fields(Record& record)
{
    PoweredSubsystem::Fields(record);
    // Read as a plain number so that it can be checked before it becomes a WarpState and an index
    // into STAGES.
    std::int32_t stateNumber = state;
    record.Values(savedInvincibility, remainingTime, stateNumber, stretchCount);
    if (!IsState(stateNumber) || stretchCount < 0 || stretchCount > FULL_STRETCH)
        record.Fail();
    // Sets the state without its entry step, since loading must not move the ship or start an AI.
    SetWarpState(stateNumber);
    record.Ref(placement);
    record.Values(exitPoint, pendingAI.id, pendingAI.keepOld, pendingAI.notify);
    record.Ref(sequence);
}

// Fields brings back only the count, so the model has to be stretched to match once the ship is
// available.
void WarpEngineSubsystem::RestoreStretch()
{
    if (ShipClass* ship = GetParentShip(); ship && stretchCount > 0)
        ship->GetModelCopy().SetStretch(stretchCount);
}
