/*
 * Fades a ship into and out of its cloak and reports each stage by events. The member trying holds
 * what is wanted and state what the device is doing. Orders change the first, and Update moves the
 * second after it while the device is on. The timer runs from 0 up to cloakTime while cloaking and
 * back down while decloaking, so a fade can turn around halfway. Shields are lowered when cloaking
 * starts and raised again, after a delay, once decloaking is complete.
 */
#include "ships/subsystems/CloakingSubsystem.h"

#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/actions/RKSequence.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/properties/CloakingSubsystemProperty.h"
#include "ships/subsystems/ShieldClass.h"
#include "world/sets/SetClass.h"
#include "world/sets/SetSounds.h"

#include <algorithm>

CloakingSubsystem::CloakingSubsystem(std::int32_t id) : PoweredSubsystem(id, DrawMode::RESERVE)
{
    // A device from a saved game or from another machine gets its state from there.
    isOn = id != 0 || (localMachine.IsMultiplayer() && localMachine.IsProcessingPackets());
}

CloakingSubsystemProperty* CloakingSubsystem::GetProperty() const { return GetPropertyAs<CloakingSubsystemProperty>(); }

void CloakingSubsystem::SetParentShip(ShipClass* ship)
{
    PoweredSubsystem::SetParentShip(ship);
    SetPowerWanted(0);
}

void CloakingSubsystem::Update(float dt)
{
    constexpr float leastPower = 0.8f;

    PoweredSubsystem::Update(dt);
    // Runs before the test for being on, because StopCloaking switches the device off at once and
    // the fade that it began must still reach its end.
    AdvanceFade(dt);
    if (!IsOn())
        return;
    // Repeating this in every update does no harm, since the Begin methods return early when the
    // state already fits. A disabled device stays as it is and is tried again next time. Lack of
    // power only ends a complete cloak, not one that is still fading in.
    if (!trying)
        BeginDecloaking();
    else if (!IsCloakingOrCloaked())
        BeginCloaking();
    else if (state == State::CLOAKED && GetPowerPercentage() < leastPower)
        StopCloaking();
}

void CloakingSubsystem::AdvanceFade(float dt)
{
    if (IsCloaking()) {
        cloakTimer += dt;
        // CompleteCloak refreshes the effect itself, so the call at the end is skipped.
        if (cloakTimer >= cloakTime)
            return CompleteCloak();
    } else if (IsDecloaking()) {
        // The cloak of a dying ship fails, and she burns in full view.
        constexpr float failingSpeed = 5;
        const ShipClass* const ship = GetParentShip();
        // For a dying ship, a step of 0.1 seconds takes 0.5 off the timer.
        cloakTimer -= ship && ship->IsDying() ? dt * failingSpeed : dt;
        if (cloakTimer <= 0)
            return CompleteDecloak();
    } else {
        return;
    }
    RefreshCloakEffect();
}

// -- Orders -----------------------------------------------------------------------------------------------------------

void CloakingSubsystem::StartCloaking()
{
    // Only records the wish: the fade and the lowering of the shields begin with the next Update.
    // The event handler below begins them at once.
    TurnOn();
    trying = true;
}

void CloakingSubsystem::StopCloaking()
{
    BeginDecloaking();
    trying = false;
    // Calls the base class directly, because this class's TurnOff can itself lead here.
    PoweredSubsystem::TurnOff();
}

void CloakingSubsystem::TurnOff()
{
    if (!IsOn())
        return;
    PoweredSubsystem::TurnOff();
    if (state == State::CLOAKED || trying)
        StopCloaking();
}

void CloakingSubsystem::InstantCloak()
{
    if (cloaked)
        return;
    StartCloaking();
    // False leaves out the report that cloaking begins, since the cloak is complete in the next
    // line.
    LowerShields(false);
    CompleteCloak();
}

void CloakingSubsystem::InstantDecloak()
{
    if (!cloaked)
        return;
    StopCloaking();
    g_kEventManager.AddEvent(NewReport(ET_DECLOAK_COMPLETED));
}

void CloakingSubsystem::StartCloakingHandler(RKEvent* event)
{
    // The wish has to change along with the state. If it stayed false, the next Update of a
    // running device would start to decloak again.
    trying = true;
    BeginCloaking();
    CallNextHandler(event);
}

void CloakingSubsystem::StopCloakingHandler(RKEvent* event)
{
    trying = false;
    BeginDecloaking();
    CallNextHandler(event);
}

ClassHandlers CloakingSubsystem::Handlers()
{
    return {
        On<&CloakingSubsystem::StartCloakingHandler>(ET_START_CLOAKING, "CloakingSubsystem::StartCloakingHandler"),
        On<&CloakingSubsystem::StopCloakingHandler>(ET_STOP_CLOAKING, "CloakingSubsystem::StopCloakingHandler"),
    };
}

// -- Transitions ------------------------------------------------------------------------------------------------------

void CloakingSubsystem::BeginCloaking()
{
    if (IsCloakingOrCloaked() || IsDisabled())
        return;
    LowerShields(true);
    // A ship that was still decloaking keeps its timer and fades back from where it is. The test
    // must come before the state changes.
    if (!IsDecloaking())
        cloakTimer = 0;
    state = State::CLOAKING;
    RefreshCloakEffect();
    PlaySound("Cloak");
}

void CloakingSubsystem::BeginDecloaking()
{
    if (!IsCloakingOrCloaked())
        return;
    g_kEventManager.AddEvent(NewReport(ET_DECLOAK_BEGINNING));
    // A complete cloak starts the way back from the full time. One that was still fading in turns
    // around at the time it had reached.
    if (!IsCloaking())
        cloakTimer = cloakTime;
    state = State::DECLOAKING;
    SetCloaked(false);
    PlaySound("Uncloak");
}

void CloakingSubsystem::CompleteCloak()
{
    state = State::CLOAKED;
    // Cuts off what the last step ran over, and brings the timer to its end when InstantCloak
    // skips the fade.
    cloakTimer = cloakTime;
    g_kEventManager.AddEvent(NewReport(ET_CLOAK_COMPLETED));
    // Up to this line state and cloaked disagree, a combination that Fields refuses.
    SetCloaked(true);
    RefreshCloakEffect();
}

void CloakingSubsystem::CompleteDecloak()
{
    state = State::DECLOAKED;
    g_kEventManager.AddEvent(NewReport(ET_DECLOAK_COMPLETED));
    RefreshCloakEffect();

    ShieldClass* const shields = GetParentShip() ? GetParentShip()->GetShields() : nullptr;
    if (!shields)
        return;
    // The shields come back only after shieldDelay, not together with the report above.
    g_kTimerManager.SendAt(gameClock.gameTime + shieldDelay,
                           NewEvent<RKBoolEvent>(ET_SHIELDS_SET_STATE, this, shields, true));
    // A setting of 0 would leave the raised shields without power, so it becomes full power. Any
    // setting above 0 is kept.
    if (shields->GetPowerPercentageWanted() <= 0)
        shields->SetPowerPercentageWanted(1);
}

// An empty sequence ends as soon as it plays, so each inner one only serves to post its event.
void CloakingSubsystem::LowerShields(bool announceCloak)
{
    auto* const steps = new RKSequence;
    const auto append = [steps](RKEvent* event, float delay) {
        auto* const step = new RKSequence;
        step->AddCompletedEvent(event);
        steps->AppendAction(step, delay);
    };
    ShieldClass* const shields = GetParentShip() ? GetParentShip()->GetShields() : nullptr;
    if (shields)
        append(NewEvent<RKBoolEvent>(ET_SHIELDS_SET_STATE, this, shields, false), 0);
    // With shields, the report waits until they have had shieldDelay to go down. Without a ship or
    // a generator there is nothing to wait for.
    if (announceCloak)
        append(NewReport(ET_CLOAK_BEGINNING), shields ? shieldDelay : 0);
    steps->Play();
}

RKEvent* CloakingSubsystem::NewReport(std::int32_t eventType) { return NewEvent(eventType, this, GetParentShip()); }

// -- Effect and sound -------------------------------------------------------------------------------------------------

void CloakingSubsystem::SetCloaked(bool on)
{
    // The flag is set first so that UpdateHidden already finds the new value.
    cloaked = on;
    if (ShipClass* ship = GetParentShip())
        ship->UpdateHidden();
}

void CloakingSubsystem::RefreshCloakEffect()
{
    ShipClass* const ship = GetParentShip();
    if (!ship)
        return;
    if (state == State::DECLOAKED)
        return ship->GetModelCopy().EndFade();
    // One second of a fade of four gives 0.25. A complete cloak counts as 1, and so does a
    // cloakTime of 0, which would otherwise be a divisor.
    const float amount = !cloaked && cloakTime > 0 ? std::clamp(cloakTimer / cloakTime, 0.0f, 1.0f) : 1;
    ship->GetModelCopy().SetFade({amount, IsDecloaking(), ship->IsLocalPlayerShip()});
}

void CloakingSubsystem::PlaySound(const char* name) const
{
    if (const ShipClass* ship = GetParentShip(); ship && ship->GetContainingSet())
        SetSounds::PlayAtNode(ship->GetContainingSet()->GetName(), name, ship->GetNode());
}

// -- Network state and saved games ------------------------------------------------------------------------------------

std::int32_t CloakingSubsystem::WriteNetState(RKFileStream& stream)
{
    PoweredSubsystem::WriteNetState(stream);
    // Only the wish is sent, not the state or the timer. The receiver's own Update carries out the
    // transition.
    stream.WriteBool(trying);
    return stream.GetPos();
}

std::int32_t CloakingSubsystem::ReadNetState(RKFileStream& stream)
{
    PoweredSubsystem::ReadNetState(stream);
    // A message that ends too early leaves the previous wish in place.
    if (const bool wanted = stream.ReadBool(); !stream.GetError())
        trying = wanted;
    return stream.GetPos();
}

void CloakingSubsystem::Fields(Record& record)
{
    PoweredSubsystem::Fields(record);
    bool isOutsideHandler = true; // Games are never saved inside a handler.
    // The order of these values is the layout of the record. The last one is a local that only
    // fills its place and is not kept.
    record.Values(cloaked, trying, state, cloakTimer, isOutsideHandler);
    // The range test relies on DECLOAKED being the lowest state and DECLOAKING the highest. A
    // record that says CLOAKED while its flag is false fails as well.
    if (state < State::DECLOAKED || state > State::DECLOAKING || cloaked != (state == State::CLOAKED))
        record.Fail();
}
