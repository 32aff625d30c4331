/*
 * Colours and shows or hides the weapon icons that a script builds, and hands the control window
 * the sets of weapons that are ready and in arc. SetShipID rebuilds the artwork, renews the
 * subscriptions and ends in Update; after that, events of the ship, its tubes and a timer lead to
 * the refresh methods. Update and HandleTargetChanged look the ship up by its ID each time and do
 * nothing once it is gone. ForEachEnergyWeapon alone pairs a weapon with its icons and its bit, so
 * charges and arcs agree on both. The speed title runs separately, through UpdateSpeed.
 */
#include "screens/tactical/WeaponsDisplay.h"

#include "framework/EventTypes.h"
#include "framework/objects/Record.h"
#include "platform/Format.h"
#include "screens/StationTexts.h"
#include "screens/tactical/TacticalControlWindow.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ships/properties/WeaponProperty.h"
#include "ships/weapons/PhaserBank.h"
#include "ships/weapons/PhaserSystem.h"
#include "ships/weapons/PulseWeapon.h"
#include "ships/weapons/PulseWeaponSystem.h"
#include "ships/weapons/TorpedoSystem.h"
#include "ships/weapons/TorpedoTube.h"
#include "ui/controls/RKIcon.h"
#include "ui/text/RKParagraph.h"
#include "world/WorldScale.h"

namespace weapons_display {

constexpr const char* SCRIPT = "Tactical.Interface.WeaponsDisplay";
constexpr NiColorA OFF_COLOR{0, 0, 0, 1}, DISABLED_COLOR{0.25f, 0.25f, 0.25f, 1};

// A phaser bank or pulse weapon with what shows it. Either icon may be missing.
struct ShownWeapon {
    EnergyWeapon& weapon;
    const WeaponSystem& system;
    RKIcon* charge;
    ObjRef<RKUIObject> arc;
    TacticalControlWindow::WeaponSet bit; // empty if the control window does not record this weapon
};

// The grey of a disabled weapon needs some charge: at a charge of 0 a disabled weapon gets the
// condition colour for 0 instead.
static const NiColorA& GetChargeColor(const EnergyWeapon& weapon)
{
    const float charge = weapon.GetChargePercentage();
    return charge > 0 && weapon.IsDisabled() ? DISABLED_COLOR : GetConditionColor(charge);
}

// The tests run from worst to mildest, so a tube with no condition left is black even if it is
// disabled too. The ready colour needs both a loaded torpedo and a system that is on: a loaded
// tube in a system that is off shows as not ready.
static const NiColorA& GetTubeColor(const TorpedoTube& tube, const TorpedoSystem& system)
{
    if (tube.GetCondition() <= 0)
        return OFF_COLOR;
    if (tube.IsDisabled())
        return DISABLED_COLOR;
    return tube.GetNumReady() && system.IsOn() ? g_kTIPhotonReadyColor : g_kTIPhotonNotReadyColor;
}

// Whether that point of the target is within the weapon's arc and its range.
static bool BearsOn(EnergyWeapon& weapon, ObjectClass& target, const NiPoint3& worldPoint)
{
    // A phaser bank judges by the point alone.
    if (const auto* bank = Cast<PhaserBank>(&weapon))
        return bank->CanHit(worldPoint);
    const auto* cannon = Cast<PulseWeapon>(&weapon);
    // A pulse weapon's test also takes the target as a physics object. A target of another class
    // is therefore never in its arc, though a phaser bank may still bear on it.
    const auto* mover = Cast<PhysicsObjectClass>(&target);
    return cannon && mover && cannon->CanHit(*mover, worldPoint);
}

} // namespace weapons_display

ClassHandlers WeaponsDisplay::Handlers()
{
    // Only the timer event is bound for the class. The other two are merely named here, and
    // AddEvents attaches them to one particular ship and its tubes.
    return {
        On<&WeaponsDisplay::PeriodicUpdate>(ET_WEAPON_DISPLAY_REFRESH_TIMER, "WeaponsDisplay::PeriodicUpdate"),
        Unbound<&WeaponsDisplay::Update>("WeaponsDisplay::Update"),
        Unbound<&WeaponsDisplay::HandleTargetChanged>("WeaponsDisplay::HandleTargetChanged"),
    };
}

WeaponsDisplay::WeaponsDisplay(float width, float height) : HXStylizedWindow("StylizedWindow", "WeaponsDisplay")
{
    SetName("Speed");
    GetSubPane()->SetNotBatchChildPolys(false); // its layers come from several textures and must keep their order
    Create(width, height);
}

void WeaponsDisplay::Create(float width, float height)
{
    // The script fills this window with children, which FindIndicator later finds by position
    // alone. Their order in the script must therefore match the Child and Layer enums.
    PyEmbed_CallFunction(weapons_display::SCRIPT, "Create", this, width, height);
}

void WeaponsDisplay::SetShipID(std::int32_t id)
{
    // Keeps the window alive while the scripts below run.
    const ObjectInUse inUse(this);
    // Set before the scripts run, so that one that asks for the ship's ID gets the new one.
    shipID = id;
    Create(GetWidth(), GetHeight());
    if (shipID)
        PyEmbed_CallFunction(weapons_display::SCRIPT, "SetShipIcon", this);
    // The listeners of the previous ship must go before new ones are added, or its events would go
    // on refreshing this display. With an ID of 0 nothing is added again.
    subscriptions.Clear();
    if (auto* ship = GetObjectByID<ShipClass>(shipID))
        AddEvents(*ship);
    if (RKUIObject* artwork = GetNthChild(DISPLAY_PANE); artwork && shipID)
        artwork->SetVisible();
    // Without an event the type counts as 0, which refreshes everything, the arcs included.
    Update(nullptr);
}

void WeaponsDisplay::AddEvents(ShipClass& ship)
{
    constexpr float arcInterval = 0.5f; // seconds
    // Reloads and shots are listened for at each tube, the events further down at the ship itself.
    if (const TorpedoSystem* torpedoes = ship.GetTorpedoSystem())
        for (const Owned<ShipSubsystem>& tube : torpedoes->GetChildSubsystems())
            for (const std::int32_t type : {ET_TORPEDO_RELOAD, ET_TORPEDO_FIRED})
                subscriptions.Listen<&WeaponsDisplay::Update>(type, tube.get());
    for (const std::int32_t type :
         {ET_ENTERED_SET, ET_OBJECT_DESTROYED, ET_WEAPON_CHARGE_UPDATED, ET_SUBSYSTEM_STATE_CHANGED,
          ET_SUBSYSTEM_DISABLED, ET_SUBSYSTEM_OPERATIONAL, ET_SUBSYSTEM_DESTROYED})
        subscriptions.Listen<&WeaponsDisplay::Update>(type, &ship);
    subscriptions.Listen<&WeaponsDisplay::HandleTargetChanged>(ET_TARGET_WAS_CHANGED, &ship);
    ForEachEnergyWeapon(ship, [this](const weapons_display::ShownWeapon& shown) {
        subscriptions.WatchCharge(shown.weapon, ET_WEAPON_CHARGE_UPDATED);
    });
    // Ships move and turn without any event that would tell of it, so the arcs are checked by
    // timer. A marker can thus lag behind the real bearing by about half a second.
    subscriptions.SendEvery(arcInterval, ET_WEAPON_DISPLAY_REFRESH_TIMER);
}

// -- Indicators -------------------------------------------------------------------------------------------------------

void WeaponsDisplay::Update(RKEvent* event)
{
    const std::int32_t type = event ? event->GetEventType() : 0;
    // SetShipID(0) drops the subscriptions, has an empty display built and calls Update once more;
    // that inner call finds no ship and stops.
    if (type == ET_OBJECT_DESTROYED)
        return SetShipID(0);
    auto* const ship = GetObjectByID<ShipClass>(shipID);
    if (!ship)
        return;
    UpdateCharges(*ship);
    UpdateTorpedoTubes(*ship);
    // The arcs cost more, and these frequent events leave them as they are.
    if (type != ET_WEAPON_CHARGE_UPDATED && type != ET_TORPEDO_RELOAD && type != ET_TORPEDO_FIRED)
        UpdateFiringArcs(*ship);
}

void WeaponsDisplay::HandleTargetChanged(RKEvent*)
{
    if (auto* ship = GetObjectByID<ShipClass>(shipID)) {
        UpdateCharges(*ship); // a weapon also becomes ready when nothing reports it: after a load or a cooldown
        UpdateFiringArcs(*ship);
    }
}

// Gives null if the display pane, the layer or the icon itself is missing. Callers must test for
// it, and a script that draws fewer icons than there are weapons just leaves the rest unshown.
RKUIObject* WeaponsDisplay::FindIndicator(Layer layer, std::int32_t position) const
{
    const auto* artwork = Cast<RKPane>(GetNthChild(DISPLAY_PANE));
    const auto* pane = artwork ? artwork->GetOwnChild<RKPane>(layer) : nullptr;
    return pane ? pane->GetTrueNthChild(position) : nullptr;
}

template <class Visit> void WeaponsDisplay::ForEachEnergyWeapon(const ShipClass& ship, Visit visit) const
{
    struct Panes {
        Layer charge, arc;
    };
    // The rows follow the order of the systems array below, phasers first and then pulse weapons.
    // The column is 1 for a weapon whose icon is above the ship, otherwise 0.
    static constexpr Panes belowAndAbove[TacticalControlWindow::WEAPON_KINDS][2] = {
        {{LOWER_PHASER_PANE, LOWER_PHASER_INDICATOR_PANE}, {UPPER_PHASER_PANE, UPPER_PHASER_INDICATOR_PANE}},
        {{LOWER_DISRUPTOR_PANE, LOWER_DISRUPTOR_INDICATOR_PANE},
         {UPPER_DISRUPTOR_PANE, UPPER_DISRUPTOR_INDICATOR_PANE}},
    };
    constexpr std::size_t recorded = TacticalControlWindow::WEAPONS_OF_A_KIND;
    const WeaponSystem* const systems[] = {ship.GetPhaserSystem(), ship.GetPulseWeaponSystem()};
    for (std::size_t kind = 0; kind < std::size(systems); ++kind) {
        // Icons are counted apart for below and above. If weapons 0, 1 and 2 of a system are
        // below, above and below, they get positions 0, 0 and 1 in their panes.
        std::int32_t used[2] = {};
        for (std::size_t i = 0; systems[kind] && i < systems[kind]->GetChildSubsystems().size(); ++i) {
            auto* const weapon = Cast<EnergyWeapon>(systems[kind]->GetChildSubsystems()[i].get());
            const WeaponProperty* const property = weapon ? weapon->Weapon::GetProperty() : nullptr;
            // A weapon without a property takes no icon position, but its index still counts, so
            // the bits of the weapons after it do not shift.
            if (!property)
                continue;
            const Panes& panes = belowAndAbove[kind][property->iconAboveShip];
            const std::int32_t position = used[property->iconAboveShip]++;
            // The bit comes from the index in the system, not from the icon position: phaser 2 has
            // bit 2, and pulse weapon 2 has bit recorded + 2. A weapon with an index of recorded
            // or higher gets an empty set: it is drawn but not reported.
            visit(weapons_display::ShownWeapon{
                *weapon, *systems[kind], Cast<RKIcon>(FindIndicator(panes.charge, position)),
                FindIndicator(panes.arc, position), i < recorded ? 1ull << (kind * recorded + i) : 0});
        }
    }
}

void WeaponsDisplay::UpdateCharges(const ShipClass& ship) const
{
    // Built from nothing on each pass, so a weapon that is no longer ready loses its bit without
    // being cleared.
    TacticalControlWindow::WeaponSet ready;
    ForEachEnergyWeapon(ship, [&ready](const weapons_display::ShownWeapon& shown) {
        if (shown.charge)
            shown.charge->SetColor(&weapons_display::GetChargeColor(shown.weapon));
        // Does not depend on the icon: a weapon that the script did not draw is still reported as
        // ready.
        if (shown.weapon.GetChargePercentage() > 0 && !shown.weapon.IsDisabled() && shown.weapon.CanFire())
            ready |= shown.bit;
    });
    if (auto* controls = TacticalControlWindow::GetTacticalControlWindow())
        controls->SetWeaponsReady(ready);
}

void WeaponsDisplay::UpdateTorpedoTubes(const ShipClass& ship) const
{
    const TorpedoSystem* const system = ship.GetTorpedoSystem();
    // The loop ends at the first index that yields no tube, and at once if the ship has no torpedo
    // system. A tube without an icon is skipped but keeps its position.
    for (std::int32_t i = 0; const auto* tube = system ? Cast<TorpedoTube>(system->GetWeapon(i)) : nullptr; ++i)
        if (auto* icon = Cast<RKIcon>(FindIndicator(TORPEDO_PANE, i)))
            icon->SetColor(&weapons_display::GetTubeColor(*tube, *system));
}

void WeaponsDisplay::UpdateFiringArcs(ShipClass& ship)
{
    // The reference holds the target while the loop below may run scripts.
    const ObjRef<ObjectClass> target = ship.GetTarget();
    const ObjectInUse inUse(this), shipInUse(&ship); // a pulse weapon asks a script how long its bolts live
    // The offset is in the target's own space, so the aim point turns and moves with the target.
    // An offset of (0, 5, 0) on an unturned, unscaled target at (100, 0, 0) gives (100, 5, 0).
    const NiPoint3 aimPoint = target ? target->GetNode()->GetWorld().Apply(ship.GetTargetOffsetRK()) : NiPoint3();
    TacticalControlWindow::WeaponSet inArc;
    ForEachEnergyWeapon(ship, [&](const weapons_display::ShownWeapon& shown) {
        // Without a target nothing bears, so every marker is hidden and an empty set is reported.
        const bool bears = target && weapons_display::BearsOn(shown.weapon, *target.Get(), aimPoint);
        if (bears)
            inArc |= shown.bit;
        // The marker asks for more than the reported set: a disabled bank that bears on the target
        // is in the set, but its marker stays dark.
        const bool isLit = bears && shown.system.IsOn() && !shown.weapon.IsDisabled();
        if (RKUIObject* marker = shown.arc)
            isLit ? marker->SetVisible() : marker->SetNotVisible();
    });
    if (auto* controls = TacticalControlWindow::GetTacticalControlWindow())
        controls->SetWeaponsInArc(inArc);
}

// -- The speed --------------------------------------------------------------------------------------------------------

RKString WeaponsDisplay::SpeedReading::ToText() const
{
    // At 900 kph and impulse 3 this gives "3 : 900 ", and in warp "9+ : 900 ". In reverse the
    // impulse is left out, and the minus appears only while the ship really moves backwards: a
    // ship just put in reverse may still drift forward.
    const std::string numbers = isWarping     ? Format("9+ : %d ", kph)
                                : isInReverse ? Format(isMovingBack ? " : -%d " : " : %d ", kph)
                                              : Format("%d : %d ", impulse, kph);
    return GetStationText("Speed") + " " + (isInReverse ? GetStationText("ReverseLetter") : RKString()) + numbers +
           " " + GetStationText("kph");
}

void WeaponsDisplay::UpdateSpeed(const ShipClass& ship)
{
    constexpr float secondsPerHour = 3600, most = 1e9f;
    const NiPoint3 velocity = ship.GetVelocity();
    // Units per second become kilometres per second and then per hour.
    const float kph = velocity.Length() * kilometersPerUnit * secondsPerHour;
    // Converting a float that does not fit an integer is undefined, so the speed is capped at 1e9,
    // which fits. The comparison is also false for NaN, which ends at the cap too. The 0.1 guards
    // the impulse against rounding: a third that comes out as 2.9999 ninths still gives 3, while
    // 0.5 gives 4.6 and so 4.
    const SpeedReading reading{
        .kph = static_cast<std::int32_t>(std::abs(kph) < most ? kph : most),
        .impulse = static_cast<std::int32_t>(9 * ship.GetImpulse() + 0.1f),
        .isWarping = ship.IsDoingInSystemWarp(),
        .isInReverse = ship.IsReverse(),
        .isMovingBack = velocity.Dot(ship.GetWorldForward()) < 0,
    };
    // Stores the new reading and compares the old one in a single step. Before the first call
    // there is no reading, which equals none, so the title is then written in any case.
    if (std::exchange(shownSpeed, reading) == reading)
        return;
    const ObjectInUse inUse(this);
    SetName(reading.ToText());
    // Looked up once and kept. From then on only its string is replaced.
    if (!title)
        title = GetNameParagraph();
    if (title)
        title->SetString(GetName());
}

// The shown speed is not recorded, so a loaded window starts without a reading and the next
// UpdateSpeed writes the title.
void WeaponsDisplay::Fields(Record& record)
{
    HXStylizedWindow::Fields(record);
    record.Values(shipID);
    subscriptions.Fields(record);
}
