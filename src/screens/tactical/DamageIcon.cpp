/*
 * Shows, colours and places the icon of one subsystem and makes it blink after a hit. UpdateState
 * is the centre: it compares the condition with the last one, starts or stops the blinking and
 * sets the visibility. Two timers work on it from outside: one flips isDark every second, the
 * other ends the blinking, and both handlers finish with UpdateState to apply the result.
 */
#include "screens/tactical/DamageIcon.h"

#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/events/RKTimerManager.h"
#include "framework/objects/Record.h"
#include "screens/SubsystemIcon.h"
#include "screens/tactical/Silhouette.h"
#include "ships/ShipClass.h"
#include "ships/properties/SubsystemProperty.h"
#include "ui/RKPane.h"
#include "ui/RKUIModule.h"

ClassHandlers DamageIcon::Handlers()
{
    return {
        On<&DamageIcon::HandleExpire>(ET_DAMAGE_ICON_EXPIRE, "DamageIcon::HandleExpire"),
        On<&DamageIcon::HandleBlink>(ET_DAMAGE_ICON_BLINK, "DamageIcon::HandleBlink"),
    };
}

// Starting from the present condition keeps damage that is older than the icon from counting as a
// hit.
DamageIcon::DamageIcon(const char* group, std::int32_t iconNumber, ShipSubsystem* shown, const NiColorA* iconColor)
    : RKIcon(group, iconNumber, iconColor), subsystem(shown), lastCondition(shown ? shown->GetConditionPercentage() : 1)
{}

ShipSubsystem* DamageIcon::GetSubsystem() const { return subsystem; }

void DamageIcon::UpdateState(bool conditionWasSet)
{
    const float condition = subsystem ? subsystem->GetConditionPercentage() : 1;
    // If the last condition is 0.8 and a refresh sees 0.6 before the event comes, the maximum
    // keeps 0.8, and the event still counts as a hit. If a refresh sees a repair to 0.9, that is
    // stored, so a later fall to 0.85 is noticed.
    const bool isHit = conditionWasSet && condition < lastCondition;
    // A fall counts when its event arrives. The last step of a repair sends none.
    lastCondition = conditionWasSet ? condition : std::max(lastCondition, condition);

    // Without a subsystem the condition is 1, so the pointer is not followed here or below.
    const bool isMarked = condition < 1 && subsystem->IsTargetable();
    // A destroyed subsystem stops blinking but stays marked, and is thus shown steadily.
    if (!isMarked || condition <= 0)
        StopBlinking();
    else if (isHit)
        StartBlinking();
    if (isMarked)
        SetColor(&SubsystemIcon::GetColor(*subsystem.Get()));
    isMarked && !isDark ? SetVisible() : SetNotVisible();
}

void DamageIcon::ResetPosition()
{
    constexpr float shownScale = 0.85f; // of the silhouette
    const SubsystemProperty* property = subsystem ? subsystem->GetProperty() : nullptr;
    const ShipClass* ship = subsystem ? subsystem->GetParentShip() : nullptr;
    const RKPane* pane = GetParent();
    if (!property || !ship || !pane)
        return;
    // What the scaled silhouette leaves free is halved to centre it: in a pane 0.4 wide, a
    // silhouette of 0.4 shrinks to 0.34, and 0.03 remains on each side.
    const NiPoint2 margins = NiPoint2{pane->GetWidth(), pane->GetHeight()} - Silhouette::GetSize(*ship) * shownScale;
    const NiPoint2 center = RKUIModule::PixelAlignPoint(margins * 0.5f) - pane->GetPosition() +
                            Silhouette::ToScreen(*ship, property->position2D) * shownScale;
    // The size must be set first, because the position is worked out from half the width and
    // height.
    SizeToArtwork(false);
    SetPosition(center.x - GetWidth() / 2, center.y - GetHeight() / 2);
}

// -- Blinking ---------------------------------------------------------------------------------------------------------

// A further hit keeps the rhythm and postpones the end.
void DamageIcon::StartBlinking()
{
    constexpr float interval = 1, duration = 6; // seconds
    // Hits at 10 s and 13 s end the blinking at 19 s: the timer due at 16 s is deleted, while the
    // blink timer runs on undisturbed.
    g_kTimerManager.DeleteTimer(expireTimer.GetID());
    expireTimer = g_kTimerManager.SendAt(gameClock.gameTime + duration, NewEvent(ET_DAMAGE_ICON_EXPIRE, this, this));
    if (!std::exchange(isBlinking, true))
        blinkTimer.SendEvery(interval, ET_DAMAGE_ICON_BLINK);
}

// May be called when nothing blinks, as the destructor and UpdateState do. Clearing isDark
// matters, or an icon stopped in its dark phase would stay hidden.
void DamageIcon::StopBlinking()
{
    if (expireTimer)
        g_kTimerManager.DeleteTimer(expireTimer.GetID());
    blinkTimer.Clear();
    isBlinking = isDark = false;
}

void DamageIcon::HandleBlink(RKEvent*)
{
    isDark = isBlinking && !isDark;
    UpdateState();
}

void DamageIcon::HandleExpire(RKEvent* event)
{
    // A timer that has fired is gone and its reference is null; a newer hit has set another one.
    if (!expireTimer) // otherwise a hit came while this event was in the queue
        StopBlinking();
    UpdateState();
    CallNextHandler(event);
}

void DamageIcon::Fields(Record& record)
{
    RKIcon::Fields(record);
    record.Ref(subsystem);
    blinkTimer.Fields(record);
    record.Ref(expireTimer);
    record.Values(isBlinking, isDark, lastCondition);
}
