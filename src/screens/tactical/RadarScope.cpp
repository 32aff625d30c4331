/*
 * Turns the objects of the player's set into icons each time Update runs. A Projection maps each
 * shown object's offset to a point, blips are reused by their position in the pane, and surplus
 * ones go at the end. Hit brackets take a path of their own: a weapon hit adds or prolongs one,
 * Update places it with its attacker's blip, and the expiry event removes it. Reset starts both
 * afresh for a new ship of the player.
 */
#include "screens/tactical/RadarScope.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/objects/Record.h"
#include "screens/tactical/RadarBlip.h"
#include "screens/tactical/Silhouette.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/SensorSubsystem.h"
#include "ships/weapons/Torpedo.h"
#include "ships/weapons/WeaponHitEvent.h"
#include "ui/RKUIModule.h"
#include "widgets/Palette.h"
#include "widgets/WidgetIcons.h"
#include "world/sets/SetClass.h"

#include <algorithm>
#include <cmath>
#include <string_view>

namespace radar_scope {

// Maps an offset from the player's ship, in the ship's axes, to a point of the scope.
class Projection {
public:
    // `inner` is a little more than half the ship icon, so the nearest blips stay clear of it, and
    // `inner + span` reaches the rim. With an icon 40 wide in a scope 200 wide, `inner.x` is 23
    // and `span.x` is 77, which add up to the half width of 100.
    Projection(const RKUIObject& scope, const RKUIObject& shipIcon, float radarRange)
        : center(RKUIModule::PixelAlignPoint({scope.GetWidth() / 2, scope.GetHeight() / 2})),
          inner(NiPoint2{shipIcon.GetWidth(), shipIcon.GetHeight()} * 0.575f),
          span(NiPoint2{scope.GetWidth(), scope.GetHeight()} * 0.5f - inner), range(radarRange)
    {}

    // Three quarters of the way to the rim are to scale. All that is more distant shares the last quarter.
    NiPoint2 operator()(const NiPoint3& offset) const
    {
        constexpr float toScale = 229; // world units
        const float distance = offset.Length(), inPlane = std::sqrt(offset.x * offset.x + offset.y * offset.y);
        // An object straight above or below has no bearing, and the division further down would be
        // by zero. Written as a negation, the test also sends a NaN to the centre.
        if (!(inPlane > 1e-6f))
            return center;
        // To scale, 114.5 units give 0.375. Farther out the way approaches 1 without reaching it:
        // with a range of 170, 342 units give 1 - 0.25 * 171 / 342 = 0.875, and 684 units give
        // 0.9375.
        const float way = distance <= toScale ? 0.75f * distance / toScale : 1 - 0.25f * (range + 1) / distance;
        const NiPoint2 radius = inner + span * way;
        // Height counts in the distance but not in the bearing: an object at (30, 0, 40) is placed
        // as 50 units away, along the x axis alone.
        return {center.x + radius.x * offset.x / inPlane, center.y - radius.y * offset.y / inPlane};
    }

private:
    NiPoint2 center, inner, span;
    float range;
};

static bool IsAsteroid(const DamageableObject& object)
{
    const char* const name = object.GetModelName();
    return name && std::string_view(name).find("Asteroid") != std::string_view::npos;
}

// Nothing for an object that the radar does not show.
static std::optional<RadarBlip::Number> ChooseIcon(BaseObjectClass& object, const SensorSubsystem& sensors)
{
    // Ships are settled here, by the sensors first. One that they do not see returns at once and
    // never reaches the tests below, even if its model is an asteroid.
    if (const auto* ship = Cast<ShipClass>(&object)) {
        if (!sensors.IsObjectVisible(ship))
            return std::nullopt;
        return IsAsteroid(*ship) ? RadarBlip::ROUND : RadarBlip::SHIP;
    }
    const auto* rock = Cast<DamageableObject>(&object);
    // The planet test applies only to what is not damageable. A damageable object that is no ship
    // needs an asteroid's model name, unless it is a torpedo.
    if (object.IsTypeOf(CT_TORPEDO) || (rock ? IsAsteroid(*rock) : object.IsTypeOf(CT_PLANET)))
        return RadarBlip::ROUND;
    return std::nullopt;
}

// Blips are reused by their position in the pane. Null if a script has put something else there.
static RadarBlip* TakeBlip(RKPane& pane, std::int32_t position, RadarBlip::Number number, std::int32_t objectID)
{
    // Update counts positions up from 0, so `position` is never beyond the number of children, and
    // a new blip always goes on the end.
    if (position == pane.GetTrueNumChildren())
        pane.RKPane::InsertChild(position, new RadarBlip(WidgetIcons::GetGroupName(), number, objectID), 0, 0, false);
    auto* blip = pane.GetOwnChild<RadarBlip>(position);
    // A reused blip may have stood for another object in the last update, so its ID and icon are
    // both compared and set only where they differ.
    if (blip && blip->GetShipID() != objectID)
        blip->SetShipID(objectID);
    if (blip && blip->GetIconNum() != number)
        blip->SetIconNum(number);
    return blip;
}

static void ColorBlip(RadarBlip& blip, ObjectClass& object, const ShipClass& player, float brightness)
{
    // ChooseIcon gives torpedoes the round icon, so the cast is spared for the blips of ships.
    const auto* torpedo = blip.GetIconNum() == RadarBlip::ROUND ? Cast<Torpedo>(&object) : nullptr;
    const bool isIncoming = torpedo && torpedo->GetTargetID() == player.GetObjID();
    const NiColorA& full = isIncoming ? g_kHXRadarIncomingTorpColor : blip.GetAffiliationColor(object);
    // Alpha is scaled along with the colours, so a dimmed blip also becomes more transparent.
    const NiColorA color{full.r * brightness, full.g * brightness, full.b * brightness, full.a * brightness};
    if (color != blip.GetColor())
        blip.SetColor(&color);
}

} // namespace radar_scope

ClassHandlers RadarScope::Handlers()
{
    // The unbound handlers have no event type here. The constructor attaches those for the player
    // and group changes, and Reset attaches the two that follow the player's ship.
    return {
        On<&RadarScope::BracketExpireHandler>(ET_RADAR_DISPLAY_BRACKET_EXPIRE, "RadarScope::BracketExpireHandler"),
        Unbound<&RadarScope::SetPlayerHandler>("RadarScope::SetPlayerHandler"),
        Unbound<&RadarScope::SetObjectUpdate>("RadarScope::SetObjectUpdate"),
        Unbound<&RadarScope::GroupChangeHandler>("RadarScope::GroupChangeHandler"),
        Unbound<&RadarScope::PlayerDamagedHandler>("RadarScope::PlayerDamagedHandler"),
    };
}

RadarScope::RadarScope(float width, float height) : RKPane(width, height)
{
    g_kEventManager.AddBroadcastHandler(ET_SET_PLAYER, this, HandlerName<&RadarScope::SetPlayerHandler>());
    for (const std::int32_t type : {ET_OBJECT_GROUP_CHANGED, ET_NAME_CHANGE})
        g_kEventManager.AddBroadcastHandler(type, this, HandlerName<&RadarScope::GroupChangeHandler>());
    Reset();
}

void RadarScope::Reset()
{
    // Without this the scope would go on hearing of hits on the ship that the player has left.
    atPlayer.Clear();
    atPlayer.Listen<&RadarScope::PlayerDamagedHandler>(ET_WEAPON_HIT, Game::GetCurrentPlayer());
    atPlayer.Listen<&RadarScope::SetObjectUpdate>(ET_EXITED_SET, Game::GetCurrentPlayer());
    // Cancels the expiry timers before the icons that they belong to are killed with the other
    // children.
    ClearBrackets();
    KillChildren();
    // The script has to add the children in the order of `Child`, because the code here finds them
    // by position.
    PyEmbed_CallFunction("Tactical.Interface.RadarScope", "Create", this);
}

RKIcon* RadarScope::CreateShipIcon() const
{
    const ShipClass* player = Game::GetCurrentPlayer();
    return new RKIcon(Silhouette::GROUP, player ? Silhouette::GetNumber(*player) : SPECIES_LAMPWRIGHT);
}

void RadarScope::SetTargetBracket(RadarBlip* bracket) { targetBracket = bracket; }

// -- Blips ------------------------------------------------------------------------------------------------------------

float RadarScope::GetRadarRange(const SensorSubsystem& sensors) const
{
    constexpr float limit = 170;
    // The limit affects only the projection: a sensor range of 2000 counts as 170 there, while
    // Update dims the blips by the full 2000.
    return hasRangeLimit ? std::min(sensors.GetSensorRange(), limit) : sensors.GetSensorRange();
}

void RadarScope::Update()
{
    const ShipClass* const player = Game::GetCurrentPlayer();
    const SensorSubsystem* const sensors = player ? player->GetSensorSubsystem() : nullptr;
    const RKUIObject* const shipIcon = GetTrueNthChild(SHIP_ICON);
    auto* const blips = GetOwnChild<RKPane>(BLIP_PANE);
    // Leaves the blips and brackets as they are when there is nothing to measure from or no pane
    // to draw in.
    if (!sensors || !player->GetContainingSet() || !shipIcon || !blips)
        return;

    const radar_scope::Projection project(*this, *shipIcon, GetRadarRange(*sensors));
    const NiTransform& frame = player->GetNode()->GetWorld();
    const float sensorRange = sensors->GetSensorRange();
    const ObjectClass* const target = player->GetTarget();
    bool isTargetShown = false;
    std::int32_t used = 0;
    for (BaseObjectClass* object : player->GetContainingSet()->GetObjects()) {
        const auto number = object != player ? radar_scope::ChooseIcon(*object, *sensors) : std::nullopt;
        // Objects that are not shown take no position. `used` rises even if TakeBlip returns null,
        // so a script's own child keeps its place and the next object moves on to the one after
        // it.
        RadarBlip* blip = number ? radar_scope::TakeBlip(*blips, used++, *number, object->GetObjID()) : nullptr;
        if (!blip)
            continue;
        // A location needs the whole inverse transform. The heading is a direction, so it is only
        // rotated.
        const NiPoint3 offset = frame.ApplyInverse(object->GetWorldLocation());
        const NiPoint3 forward = frame.rotation.TransposeTimes(object->GetWorldForward());
        const NiPoint2 center = project(offset);
        // With a sensor range of 2000, an object 500 units above or below gets 0.25 and so a
        // brightness of 0.9. Brightness never falls below 0.6, and a range of 0 dims nothing.
        const float height = sensorRange > 0 ? std::min(std::abs(offset.z) / sensorRange, 1.0f) : 0;
        // The cast relies on everything that ChooseIcon accepts being an ObjectClass. A new kind
        // of object there has to meet this too.
        radar_scope::ColorBlip(*blip, *static_cast<ObjectClass*>(object), *player, 1 - 0.4f * height);
        blip->Place(center, forward);
        PlaceHitBracket(object->GetObjID(), center, forward);
        // Reached only for objects with a blip, so a target that the sensors lose also loses its
        // bracket.
        if (object == target && targetBracket) {
            targetBracket->SetShipID(object->GetObjID());
            targetBracket->Place(center, forward);
            isTargetShown = true;
        }
    }

    // Positions from `used` on were not taken by this update. If twelve were in use before and
    // nine are now, the last three go.
    while (blips->GetTrueNumChildren() > used)
        blips->RKPane::DeleteChild(blips->RKPane::GetLastChild(), false);
    if (targetBracket && !isTargetShown)
        targetBracket->SetNotVisible(false);
    // The exchange reads the mark and clears it for the next update. A bracket whose attacker was
    // not shown is only hidden, and returns if the attacker does so before the timer ends.
    for (HitBracket& bracket : brackets)
        if (!std::exchange(bracket.isPlaced, false) && bracket.icon)
            bracket.icon->SetNotVisible(false);
}

// The player's ship has left its set.
void RadarScope::SetObjectUpdate(RKEvent*)
{
    ClearBrackets();
    for (const Child child : {BLIP_PANE, BRACKET_PANE})
        if (auto* pane = GetOwnChild<RKPane>(child))
            pane->KillChildren();
}

// The next update colours the blips.
void RadarScope::GroupChangeHandler(RKEvent*)
{
    const auto* blips = GetOwnChild<RKPane>(BLIP_PANE);
    for (std::int32_t i = 0; blips && i < blips->GetTrueNumChildren(); ++i)
        if (auto* blip = blips->GetOwnChild<RadarBlip>(i))
            blip->ForgetAffiliation();
}

// -- Brackets around attackers ----------------------------------------------------------------------------------------

void RadarScope::PlayerDamagedHandler(RKEvent* event)
{
    constexpr float duration = 3; // seconds
    const auto* hit = Cast<WeaponHitEvent>(event);
    const ObjectClass* attacker = hit ? hit->GetFiringObject() : nullptr;
    auto* pane = GetOwnChild<RKPane>(BRACKET_PANE);
    if (!attacker || !pane)
        return;

    // Each attacker has one bracket, so a further hit finds it and merely renews the timer. An
    // entry whose icon is gone compares as ID 0.
    auto bracket = std::ranges::find(brackets, attacker->GetObjID(),
                                     [](const HitBracket& other) { return other.icon ? other.icon->GetShipID() : 0; });
    if (bracket == brackets.end()) {
        auto* icon = new RadarBlip(WidgetIcons::GetGroupName(), RadarBlip::HIT_BRACKET, attacker->GetObjID());
        icon->SetColor(&g_kHXRadarIncomingTorpColor);
        // It has no place yet. The next Update that shows the attacker places it and makes it
        // visible.
        icon->SetNotVisible(false);
        pane->RKPane::InsertChild(LAST, icon, 0, 0, false);
        // The insertion can move the vector's storage, so the iterator has to be taken from its
        // result.
        bracket = brackets.insert(bracket, {.icon = icon, .timer = {}});
    }
    // The old timer must go, or it would end the bracket too early: after hits at 10 and 12
    // seconds the bracket lasts until 15, not 13.
    g_kTimerManager.DeleteTimer(bracket->timer.GetID());
    RKEvent* expiry = NewEvent<RKObjPtrEvent>(ET_RADAR_DISPLAY_BRACKET_EXPIRE, this, this, ObjRef<RKObject>(attacker));
    bracket->timer = g_kTimerManager.SendAt(gameClock.gameTime + duration, expiry);
}

void RadarScope::PlaceHitBracket(std::int32_t objectID, NiPoint2 center, const NiPoint3& forward)
{
    for (HitBracket& bracket : brackets)
        if (bracket.icon && bracket.icon->GetShipID() == objectID) {
            // Place also shows the icon. The mark keeps the end of Update from hiding it again.
            bracket.icon->Place(center, forward);
            bracket.isPlaced = true;
        }
}

// The attacker may be dead by now, so the bracket is known by its timer.
void RadarScope::BracketExpireHandler(RKEvent* event)
{
    // The icons are destroyed before the entries are erased, since the entries hold the references
    // through which they are reached.
    for (const HitBracket& bracket : brackets)
        if (!bracket.timer && bracket.icon)
            bracket.icon->RequestDestroy();
    std::erase_if(brackets, [](const HitBracket& bracket) { return !bracket.timer; });
    CallNextHandler(event);
}

// Their icons stay in the pane.
void RadarScope::ClearBrackets()
{
    // The list is emptied in the same step, so a second call, as from the destructor, finds
    // nothing to cancel.
    for (const HitBracket& bracket : std::exchange(brackets, {}))
        g_kTimerManager.DeleteTimer(bracket.timer.GetID());
}

void RadarScope::Fields(Record& record)
{
    RKPane::Fields(record);
    // The order of these calls is the order of the stored fields. `isPlaced` is left out because
    // it has meaning only within one update.
    record.NeededRef(targetBracket);
    record.Values(hasRangeLimit);
    atPlayer.Fields(record);
    record.List(brackets, [&record](HitBracket& bracket) {
        record.Ref(bracket.icon);
        record.Ref(bracket.timer);
    });
}
