/*
 * Each registration is made first and then noted in one of three lists, together with what is
 * needed to undo it: handlers, timers and range checks. Clear walks the lists and takes everything
 * back, and Fields records them in the same order. Watchers are not stored; they are looked up
 * again through the subsystem's reference when they are needed.
 */
#include "screens/ShipSubscriptions.h"

#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/ShieldClass.h"
#include "ships/weapons/EnergyWeapon.h"

void ShipSubscriptions::AddHandler(std::int32_t eventType, const char* name, RKEventHandlerObject* target)
{
    // Only a registration that the event manager accepted is noted, so Clear does not remove one
    // that was never made. ANY_TARGET is noted as a flag with a null reference, which keeps it
    // apart from a target that has since gone.
    if (target && g_kEventManager.AddBroadcastHandler(eventType, &panel, name, RKHandler::PROGRAM, target))
        listeners.push_back({eventType, name, target == ANY_TARGET, target == ANY_TARGET ? nullptr : target});
}

void ShipSubscriptions::SendEvery(float interval, std::int32_t eventType)
{
    constexpr float forEver = -1;
    // With an interval of 1 at game time 10, the first event comes at 11 and the next at 12. The
    // timer is noted only if the manager returned one.
    if (RKTimer* timer = g_kTimerManager.SendAt(gameClock.gameTime + interval, NewEvent(eventType, &panel, &panel))) {
        timer->SetDelay(interval);
        timer->SetDuration(forEver);
        timers.emplace_back(timer);
    }
}

// -- Range checks -----------------------------------------------------------------------------------------------------

FloatRangeWatcher* ShipSubscriptions::WatchedLevel::FindWatcher() const
{
    // The index matters for shields only, since an energy weapon has a single watcher. The result
    // is null for other kinds, and Clear skips such a level.
    if (auto* shields = Cast<ShieldClass>(subsystem.Get()))
        return shields->GetShieldWatcher(index);
    auto* weapon = Cast<EnergyWeapon>(subsystem.Get());
    return weapon ? &weapon->GetChargeWatcher() : nullptr;
}

void ShipSubscriptions::WatchLevels(ShieldClass& shields, std::int32_t eventType)
{
    // The bound is inclusive because there is one watcher more than there are facings.
    for (std::int32_t index = 0; index <= ShieldClass::NUM_SHIELDS; ++index)
        Watch(shields, index, eventType);
}

void ShipSubscriptions::WatchCharge(EnergyWeapon& weapon, std::int32_t eventType) { Watch(weapon, 0, eventType); }

void ShipSubscriptions::Watch(ShipSubsystem& subsystem, std::int32_t index, std::int32_t eventType)
{
    constexpr float almostEmpty = 0.001f, steps = THRESHOLDS - 1;
    WatchedLevel& level = levels.emplace_back(WatchedLevel{&subsystem, index});
    FloatRangeWatcher* const watcher = level.FindWatcher();
    // A watcher sends duplicates, so all its thresholds can share one event.
    auto* const event = NewEvent<RKFloatEvent>(eventType, nullptr, subsystem.GetParentShip());
    // The steps are 1/20 apart: i = 1 gives 0.05 and i = 20 gives 1. For i = 0 the check stands at
    // 0.001 instead of 0, so it is crossed just before the level is empty.
    for (std::size_t i = 0; i < THRESHOLDS; ++i)
        level.checks[i] =
            watcher->AddRangeCheck(i ? static_cast<float>(i) / steps : almostEmpty, FloatRangeWatcher::FRW_BOTH, event);
}

// -- Removing and saving ----------------------------------------------------------------------------------------------

void ShipSubscriptions::Clear()
{
    // A listener whose target has gone yields null here and is skipped; one for any target is
    // still removed.
    for (const Listener& listener : listeners)
        if (const RKEventHandlerObject* target = listener.isForAnyTarget ? ANY_TARGET : listener.target.Get())
            g_kEventManager.RemoveBroadcastHandler(listener.eventType, &panel, listener.name.c_str(), target);
    for (const ObjRef<RKTimer>& timer : timers)
        g_kTimerManager.DeleteTimer(timer.GetID());
    for (const WatchedLevel& level : levels)
        if (FloatRangeWatcher* watcher = level.FindWatcher())
            for (const FloatRangeWatcher::RangeID check : level.checks)
                watcher->RemoveRangeCheck(check);
    // With the lists empty, a further call, such as the one at destruction, finds nothing to
    // remove.
    listeners.clear();
    timers.clear();
    levels.clear();
}

void ShipSubscriptions::Fields(Record& record)
{
    // The order of the values is the format of the record, so a field that is moved or added here
    // changes what older records mean.
    record.List(listeners, [&record](Listener& listener) {
        record.Values(listener.eventType, listener.isForAnyTarget);
        record.Text(listener.name);
        record.Ref(listener.target);
    });
    record.List(timers, [&record](ObjRef<RKTimer>& timer) { record.Ref(timer); });
    record.List(levels, [&record](WatchedLevel& level) {
        record.Ref(level.subsystem);
        record.Values(level.index);
        for (FloatRangeWatcher::RangeID& check : level.checks)
            record.Values(check);
    });
}
