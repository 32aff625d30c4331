/*
 * Ties the toggles of the weapons panel to the systems of the player's ship, in both directions. A
 * click sends an event to this panel, whose handler reads the toggle's new state and sets the
 * system, while the Refresh methods read the system and set the toggle. Init builds the contents
 * for the present player, fills them through the Refresh methods and then subscribes to his
 * events. Systems and toggles are looked up at each use and may be missing, so both are tested for
 * null.
 */
#include "screens/tactical/TacWeaponsCtrl.h"

#include "app/campaign/Game.h"
#include "framework/CharacterCodes.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/input/RKIEvent.h"
#include "framework/objects/Record.h"
#include "screens/StationTexts.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/CloakingSubsystem.h"
#include "ships/weapons/PhaserSystem.h"
#include "ships/weapons/TorpedoSystem.h"
#include "ships/weapons/TractorBeamSystem.h"
#include "ui/text/RKParagraph.h"
#include "widgets/FocusNavigation.h"
#include "widgets/HXToggle.h"

// One of the player's systems, as in `OfPlayer(&ShipClass::GetHull<>)`. Null without a player.
template <class System> static System* OfPlayer(System* (ShipClass::*get)() const)
{
    // Looked up at each call and not kept, so a change of ship needs no update of stored pointers.
    const ShipClass* player = Game::GetCurrentPlayer();
    return player ? (player->*get)() : nullptr;
}

ClassHandlers TacWeaponsCtrl::Handlers()
{
    using Self = TacWeaponsCtrl;
    return {
        On<&Self::PhaserSettingChange>(ET_PHASER_INTENSITY_TOGGLE_CLICKED, "TacWeaponsCtrl::PhaserSettingChange"),
        On<&Self::TorpedoTypeToggle>(ET_TORP_TYPE_TOGGLE_CLICKED, "TacWeaponsCtrl::TorpedoTypeToggle"),
        On<&Self::TorpedoSpreadToggle>(ET_TORP_SPREAD_TOGGLE_CLICKED, "TacWeaponsCtrl::TorpedoSpreadToggle"),
        On<&Self::OtherBeamToggle>(ET_OTHER_BEAM_TOGGLE_CLICKED, "TacWeaponsCtrl::OtherBeamToggle"),
        On<&Self::HandleCloakToggle>(ET_OTHER_CLOAK_TOGGLE_CLICKED, "TacWeaponsCtrl::HandleCloakToggle"),
        On<&Self::HandleCloakToggleRefresh>(ET_TIMER_CLOAK_TOGGLE_REFRESH, "TacWeaponsCtrl::HandleCloakToggleRefresh"),
        On<&Self::HandleSelectOption>(ET_INPUT_SELECT_OPTION, "TacWeaponsCtrl::HandleSelectOption"),
        Unbound<&Self::HandlePlayerChanged>("TacWeaponsCtrl::HandlePlayerChanged"),
        Unbound<&Self::HandleTargetChanged>("TacWeaponsCtrl::HandleTargetChanged"),
        Unbound<&Self::HandleTorpedoCountChanged>("TacWeaponsCtrl::HandleTorpedoCountChanged"),
        Unbound<&Self::HandleTractorBeamFiring>("TacWeaponsCtrl::HandleTractorBeamFiring"),
        Unbound<&Self::HandleSubsystemDisabled>("TacWeaponsCtrl::HandleSubsystemDisabled"),
        Unbound<&Self::HandleSubsystemOperational>("TacWeaponsCtrl::HandleSubsystemOperational"),
        Unbound<&Self::KeyboardHandler>("TacWeaponsCtrl::KeyboardHandler"),
    };
}

// The panel that was constructed or loaded last.
ObjRef<TacWeaponsCtrl> TacWeaponsCtrl::current;

TacWeaponsCtrl::TacWeaponsCtrl(float width, float height) : HXStylizedWindow("StylizedWindow", "LeftSeparator")
{
    current = this;
    Resize(width, height, false);
    Init();
    // These two handlers stay through a change of player, unlike those in `atPlayer`, which Init
    // clears and makes anew.
    g_kEventManager.AddBroadcastHandler(ET_SET_PLAYER, this, HandlerName<&TacWeaponsCtrl::HandlePlayerChanged>());
    g_kEventManager.AddBroadcastHandler(ET_PLAYER_TORPEDO_COUNT_CHANGED, this,
                                        HandlerName<&TacWeaponsCtrl::HandleTorpedoCountChanged>());
    SetUseFocusGlass(true);
}

void TacWeaponsCtrl::Init()
{
    constexpr float cloakInterval = 1; // seconds
    const ObjectInUse inUse(this);
    // The toggles must exist before the Refresh methods can fill them, and the layout follows
    // because those methods change the texts.
    BuildContents(Game::GetCurrentPlayer());
    RefreshTorpedoSettings();
    RefreshTorpedoCount();
    RefreshPhaserSettings();
    RefreshCloakToggle();
    RefreshEnabledToggles();
    RefitAndLayout();

    ShipClass* const player = Game::GetCurrentPlayer();
    // Init can run again for another ship. Without this the old one's events would still arrive,
    // and the set exits would be heard twice.
    atPlayer.Clear();
    atPlayer.Listen<&TacWeaponsCtrl::HandleTargetChanged>(ET_TARGET_WAS_CHANGED, player);
    // A target that dies or leaves is dropped without that event.
    atPlayer.Listen<&TacWeaponsCtrl::HandleTargetChanged>(ET_EXITED_SET, ANY_TARGET);
    atPlayer.Listen<&TacWeaponsCtrl::HandleTractorBeamFiring>(ET_TRACTOR_BEAM_STARTED_FIRING, player);
    atPlayer.Listen<&TacWeaponsCtrl::HandleTractorBeamFiring>(ET_TRACTOR_BEAM_STOPPED_FIRING, player);
    atPlayer.Listen<&TacWeaponsCtrl::HandleSubsystemDisabled>(ET_SUBSYSTEM_COMPLETELY_DISABLED, player);
    atPlayer.Listen<&TacWeaponsCtrl::HandleSubsystemOperational>(ET_SUBSYSTEM_PARTIALLY_OPERATIONAL, player);
    // The cloak's toggle is brought up to date once a second by a timer, which a ship without that
    // toggle does not need.
    if (GetCloakToggle())
        atPlayer.SendEvery(cloakInterval, ET_TIMER_CLOAK_TOGGLE_REFRESH);
}

HXToggle* TacWeaponsCtrl::FindToggle(Child pane, std::int32_t position) const
{
    // Null if the pane is missing or has no toggle at that position, so callers need only one test
    // for both.
    const auto* holder = Cast<RKPane>(GetNthChild(pane));
    return holder ? holder->GetOwnChild<HXToggle>(position) : nullptr;
}

void TacWeaponsCtrl::RefreshEnabledToggles()
{
    // The torpedo system governs two toggles. The tractor beam is not in the list because its
    // toggle also depends on the target.
    const std::pair<HXToggle*, const ShipSubsystem*> controlled[] = {
        {GetTorpTypeToggle(), OfPlayer(&ShipClass::GetTorpedoSystem<>)},
        {GetTorpSpreadToggle(), OfPlayer(&ShipClass::GetTorpedoSystem<>)},
        {GetPhaserIntensityToggle(), OfPlayer(&ShipClass::GetPhaserSystem<>)},
        {GetCloakToggle(), OfPlayer(&ShipClass::GetCloakingSubsystem<>)},
    };
    for (const auto& [toggle, system] : controlled)
        if (toggle && system)
            system->IsDisabled() ? toggle->SetDisabled() : toggle->SetEnabled();
    RefreshTractorToggle();
}

// -- Torpedoes --------------------------------------------------------------------------------------------------------

// The toggle has advanced already. Types that the ship has run out of are skipped.
void TacWeaponsCtrl::TorpedoTypeToggle(RKEvent* event)
{
    TorpedoSystem* const system = OfPlayer(&ShipClass::GetTorpedoSystem<>);
    HXToggle* const toggle = GetTorpTypeToggle();
    const std::int32_t types = system ? system->GetNumAmmoTypes() : 0;
    // The search begins at the toggle's state and wraps round. With three types, type 0 loaded and
    // type 1 used up, a click moves the toggle to 1, step 0 passes over it and step 1 loads type
    // 2. If type 2 is used up too, step 2 comes back to type 0 and stops without loading it again.
    for (std::int32_t step = 0; toggle && step < types; ++step) {
        const std::int32_t type = (toggle->GetState() + step) % types;
        if (type == system->GetCurrentAmmoTypeNumber())
            break;
        if (system->GetNumAvailableTorpsToType(type) > 0) {
            system->SetAmmoType(type, true);
            break;
        }
    }
    // The toggle may still stand on a type that was passed over, so it is set to the one that the
    // system really has.
    if (toggle && system)
        toggle->SetState(system->GetCurrentAmmoTypeNumber());
    CallNextHandler(event);
}

void TacWeaponsCtrl::TorpedoSpreadToggle(RKEvent* event)
{
    // The state is passed on as the mode itself, so the toggle's states have to be numbered like
    // the system's firing chain modes.
    if (TorpedoSystem* system = OfPlayer(&ShipClass::GetTorpedoSystem<>); system && GetTorpSpreadToggle())
        system->SetFiringChainMode(GetTorpSpreadToggle()->GetState());
    CallNextHandler(event);
}

void TacWeaponsCtrl::RefreshTorpedoSettings()
{
    // Held by reference because the script that names the ammo runs inside the loop. The condition
    // tests the system again for each type, and the toggle is looked up only after the script has
    // run.
    const ObjRef<TorpedoSystem> system = OfPlayer(&ShipClass::GetTorpedoSystem<>);
    for (std::int32_t type = 0; system && type < HXToggle::MAX_STATES; ++type) {
        const TorpedoAmmoType* ammo = system->GetAmmoType(type);
        const std::string ammoName = ammo ? ammo->GetAmmoName().value_or("") : ""; // runs a script
        // All the toggle's states are written, not just as many as the ship has types. Those
        // without a name get no click event, which also clears what an earlier ship left there.
        if (HXToggle* toggle = GetTorpTypeToggle())
            toggle->SetStateValue(type, LocalizeName(ammoName.c_str()),
                                  ammoName.empty() ? nullptr : NewEvent(ET_TORP_TYPE_TOGGLE_CLICKED, nullptr, this));
    }
    if (HXToggle* toggle = GetTorpTypeToggle(); toggle && system)
        toggle->SetState(system->GetCurrentAmmoTypeNumber());
    if (HXToggle* toggle = GetTorpSpreadToggle(); toggle && system)
        toggle->SetState(system->GetFiringChainMode());
}

// The number stands midway between the header and the pane's right edge.
void TacWeaponsCtrl::RefreshTorpedoCount() const
{
    const TorpedoSystem* const system = OfPlayer(&ShipClass::GetTorpedoSystem<>);
    const auto* const pane = Cast<RKPane>(GetNthChild(TORPEDO_PANE));
    auto* const count = pane ? pane->GetOwnChild<RKParagraph>(TORPEDO_COUNT) : nullptr;
    if (!system || !count)
        return;
    // The text is set first, since its width enters into the position below.
    count->SetString(std::to_string(system->GetNumAvailableTorpsToType(system->GetCurrentAmmoTypeNumber())), false);
    // If the header ends at 0.3 in a pane 1.0 wide and the number is 0.1 wide, it starts at 0.6.
    // That leaves 0.3 free on either side.
    count->SetPosition((pane->GetTrueNthChild(HEADER)->GetRight() + pane->GetWidth() - count->GetWidth()) / 2, 0,
                       false);
    count->Layout();
}

// -- Phasers, tractor beam and cloak ----------------------------------------------------------------------------------

void TacWeaponsCtrl::PhaserSettingChange(RKEvent* event)
{
    const HXToggle* toggle = GetPhaserIntensityToggle();
    // Every state but LOW means high power, just as RefreshPhaserSettings shows every level but
    // PP_LOW as FULL.
    if (PhaserSystem* system = OfPlayer(&ShipClass::GetPhaserSystem<>); system && toggle)
        system->SetPowerLevel(toggle->GetState() == LOW ? PhaserSystem::PP_LOW : PhaserSystem::PP_HIGH);
    CallNextHandler(event);
}

void TacWeaponsCtrl::RefreshPhaserSettings()
{
    HXToggle* toggle = GetPhaserIntensityToggle();
    if (const PhaserSystem* system = OfPlayer(&ShipClass::GetPhaserSystem<>); system && toggle)
        toggle->SetState(system->GetPowerLevel() == PhaserSystem::PP_LOW ? LOW : FULL);
}

void TacWeaponsCtrl::OtherBeamToggle(RKEvent* event)
{
    ShipClass* const player = Game::GetCurrentPlayer();
    TractorBeamSystem* const system = OfPlayer(&ShipClass::GetTractorBeamSystem<>);
    HXToggle* const toggle = GetBeamToggle();
    // The toggle has switched already, so its state is the player's wish. OFF stops the beam, and
    // any other state fires it at the target. Without a target or a tractor beam the toggle goes
    // back to OFF.
    if (toggle && system && toggle->GetState() == OFF) {
        system->StopFiring();
    } else if (toggle && system && player->GetTarget()) {
        // `player` is not null here, because `system` was obtained from it.
        const NiPoint3 offset = player->GetTargetOffsetRK();
        system->StartFiringAt(player->GetTarget(), &offset);
    } else if (toggle) {
        toggle->SetState(OFF);
    }
    CallNextHandler(event);
}

void TacWeaponsCtrl::RefreshTractorToggle()
{
    const TractorBeamSystem* const system = OfPlayer(&ShipClass::GetTractorBeamSystem<>);
    HXToggle* const toggle = GetBeamToggle();
    if (!system || !toggle)
        return;
    const ObjectClass* const target = Game::GetCurrentPlayer()->GetTarget();
    // A beam that is firing at something else does not count as holding the present target.
    const bool holdsTarget = system->IsFiring() && system->IsInTargetList(target);
    // The text of the ON state changes with the beam, so it is written on each refresh, together
    // with a new click event.
    toggle->SetStateValue(ON, GetStationText(holdsTarget ? "Firing" : "Out of Range"),
                          NewEvent(ET_OTHER_BEAM_TOGGLE_CLICKED, nullptr, this));
    // While a click waits, the state must stay as the player left it. Otherwise a switch to ON
    // could be set back to OFF here, and OtherBeamToggle would then stop the beam instead of
    // firing it.
    if (!g_kEventManager.HasEventForDestination(this, ET_OTHER_BEAM_TOGGLE_CLICKED)) // which reads the new state
        toggle->SetState(holdsTarget || system->IsTryingToFire() ? ON : OFF);
    // There must be something to pull, so the toggle is disabled without a target even if the
    // system works.
    target && !system->IsDisabled() ? toggle->SetEnabled() : toggle->SetDisabled();
}

void TacWeaponsCtrl::HandleCloakToggle(RKEvent* event)
{
    const HXToggle* toggle = GetCloakToggle();
    // The handler only passes the wish on. RefreshCloakToggle later sets the toggle by what the
    // cloak is trying to do.
    if (CloakingSubsystem* cloak = OfPlayer(&ShipClass::GetCloakingSubsystem<>); cloak && toggle)
        toggle->GetState() == ON ? cloak->StartCloaking() : cloak->StopCloaking();
    CallNextHandler(event);
}

void TacWeaponsCtrl::RefreshCloakToggle()
{
    HXToggle* toggle = GetCloakToggle();
    if (g_kEventManager.HasEventForDestination(this, ET_OTHER_CLOAK_TOGGLE_CLICKED))
        return; // it reads the state to which the player has just switched
    if (const CloakingSubsystem* cloak = OfPlayer(&ShipClass::GetCloakingSubsystem<>); cloak && toggle)
        toggle->SetState(cloak->IsTryingToCloak() ? ON : OFF);
}

void TacWeaponsCtrl::HandleCloakToggleRefresh(RKEvent* event)
{
    // Sent by the timer that Init starts for ships with a cloak toggle.
    RefreshCloakToggle();
    CallNextHandler(event);
}

// -- The keyboard -----------------------------------------------------------------------------------------------------

// Up and down move the focus from toggle to toggle, on into the next pane that has one.
void TacWeaponsCtrl::KeyboardHandler(RKPane* pane, RKEvent* event)
{
    constexpr std::int32_t usable = RKUIO_ENABLED | RKUIO_VISIBLE;
    auto* const key = Cast<RKKeyboardEvent>(event);
    // Anything but the release of a key gives 0, which is neither arrow. The press of an arrow key
    // therefore goes on to the pane's next handler, and one stroke moves the focus once.
    const std::int32_t released = key && key->GetKeyState() == RKKeyboardEvent::KS_KEYUP ? key->GetUnicode() : 0;
    if (!pane)
        return;
    if (released != WC_UP && released != WC_DOWN) {
        pane->CallNextHandler(event);
        return;
    }
    // An arrow was found, so `key` cannot be null from here on.
    key->SetHandled();
    const auto step = released == WC_UP ? FocusNavigation::GetPrevUIElement : FocusNavigation::GetNextUIElement;
    // Going up enters the neighbouring pane at its last element and going down at its first, so
    // the focus continues in the same direction.
    const auto enter = released == WC_UP ? FocusNavigation::GetLastUIElement : FocusNavigation::GetFirstUIElement;
    RKUIObject* next = step(pane, usable);
    if (!next)
        next = enter(Cast<RKPane>(step(pane->GetParent(), usable)), usable);
    FocusNavigation::ForceFocusOnObject(next);
    HXStylizedWindow::RevealFocusAround(*pane);
}

void TacWeaponsCtrl::Fields(Record& record)
{
    HXStylizedWindow::Fields(record);
    atPlayer.Fields(record);
    // Does for a loaded panel what the constructor does for a new one.
    if (record.IsLoading())
        current = this;
}
