/*
 * Shows a bar for each power group that the ship has, and keeps bars and subsystems in step both
 * ways. A bar sends ET_SUBSYSTEM_POWER_CHANGED to the control, and HandlePowerChange passes the
 * value on to the whole group; in the other direction a timer calls Refresh, which copies the
 * group's setting to the bar. `rows` ties a bar to the first subsystem of its group, and the other
 * members are looked up again through that one's ship. BuildBars starts afresh for a new player
 * ship and ends with Arrange, which gives the children their places.
 */
#include "screens/engineering/EngPowerCtrl.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "screens/StationTexts.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/ImpulseEngineSubsystem.h"
#include "ships/subsystems/SensorSubsystem.h"
#include "ships/subsystems/ShieldClass.h"
#include "ships/subsystems/WarpEngineSubsystem.h"
#include "ships/weapons/WeaponSystem.h"
#include "ui/controls/RKIcon.h"
#include "ui/drawing/RKIconManager.h"
#include "ui/text/RKParagraph.h"
#include "widgets/FocusNavigation.h"
#include "widgets/HXNumericBar.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXSubPane.h"
#include "widgets/KeyboardBinding.h"
#include "widgets/Palette.h"
#include "widgets/WidgetIcons.h"

#include <algorithm>

namespace {

using PowerGroup = std::array<PoweredSubsystem*, 3>; // null for members that the ship lacks

} // namespace

// Lines at 10, 20 and so on up to 120 %. The range ends at 125 %, so 12 of them fit.
constexpr std::int32_t SCALE_LINES = 12;

static PowerGroup GetWeaponsGroup(const ShipClass& ship)
{
    return {ship.GetPhaserSystem<WeaponSystem>(), ship.GetTorpedoSystem<WeaponSystem>(),
            ship.GetPulseWeaponSystem<WeaponSystem>()};
}

static PowerGroup GetEnginesGroup(const ShipClass& ship)
{
    return {ship.GetImpulseEngineSubsystem(), ship.GetWarpEngineSubsystem()};
}

// A group lists its members in a fixed order, with null for a missing one, so that
// GetBarForSubsystem can compare two arrays to tell whether two subsystems share a bar. A
// subsystem without a parent ship counts as a group of its own, as sensors and shields do.
static PowerGroup GetPowerGroupOf(PoweredSubsystem& subsystem)
{
    const ShipClass* ship = subsystem.GetParentShip();
    if (ship && Cast<WeaponSystem>(&subsystem))
        return GetWeaponsGroup(*ship);
    if (ship && (Cast<ImpulseEngineSubsystem>(&subsystem) || Cast<WarpEngineSubsystem>(&subsystem)))
        return GetEnginesGroup(*ship);
    return {&subsystem};
}

// The mean of what the members want, or 0 when all of them are off.
static float GetPowerSetting(const PowerGroup& group)
{
    float sum = 0, members = 0;
    bool isAnyOn = false;
    // A member that is off still counts in the mean. With 1.0 and 0.5 wanted and the third member
    // null, 1.5 / 2 gives 0.75, as long as one of the two is on. An empty group leaves `isAnyOn`
    // false, so 0 / 0 is never computed.
    for (const PoweredSubsystem* member : group)
        if (member) {
            sum += member->GetPowerPercentageWanted();
            members += 1;
            isAnyOn |= member->IsOn();
        }
    return isAnyOn ? sum / members : 0;
}

static void SendPowerChanged(PoweredSubsystem& subsystem)
{
    // Goes to the ship and not to the control, so Refresh does not take it for a choice of the
    // player that is still pending. The value is that of this one subsystem, not the group's mean.
    g_kEventManager.AddEvent(NewEvent<RKFloatEvent>(ET_SUBSYSTEM_POWER_CHANGED, &subsystem, subsystem.GetParentShip(),
                                                    subsystem.GetPowerPercentageWanted()));
}

ObjRef<EngPowerCtrl> EngPowerCtrl::current;

EngPowerCtrl::EngPowerCtrl(float width) : RKPane(width, 0)
{
    current = this;
    subscriptions.Listen<&EngPowerCtrl::HandleSetPlayer>(ET_SET_PLAYER, ANY_TARGET);
    subscriptions.SendEvery(1, ET_POWER_CONTROL_REFRESH_TIMER);
    // There may be a player already, whose ship needs its bars without waiting for the next
    // ET_SET_PLAYER.
    HandleSetPlayer(nullptr);
}

// -- Building ---------------------------------------------------------------------------------------------------------

void EngPowerCtrl::HandleSetPlayer(RKEvent*)
{
    if (const ShipClass* player = Game::GetCurrentPlayer())
        BuildBars(*player);
}

void EngPowerCtrl::BuildBars(const ShipClass& ship)
{
    const struct {
        PowerGroup members;
        const char* caption; // null for the subsystem's own name
        const RKColorA& color;
    } groups[] = {
        {GetWeaponsGroup(ship), "Weapons", g_kEngineeringWeaponsColor},
        {GetEnginesGroup(ship), "Engines", g_kEngineeringEnginesColor},
        {{ship.GetSensorSubsystem()}, nullptr, g_kEngineeringSensorsColor},
        {{ship.GetShields()}, nullptr, g_kEngineeringShieldsColor},
    };
    KillChildren();
    rows.clear();
    for (const auto& [members, caption, color] : groups)
        if (const auto first = std::ranges::find_if(members, std::identity()); first != members.end())
            CreateBar(**first, caption ? GetStationText(caption) : (*first)->GetDisplayName(), color);
    // The lines must be added after the rows, as PlaceScale looks for them from child index
    // `rows.size()` on. A single bar gets no scale, because it would run from the middle of that
    // bar to the same middle.
    for (std::int32_t i = 0; rows.size() > 1 && i < SCALE_LINES; ++i)
        AddChild(WidgetIcons::Create(WidgetIcons::PLATE, &g_kEngineeringCtrlBkgndLineColor), 0, 0, false);
    Arrange();
}

void EngPowerCtrl::CreateBar(PoweredSubsystem& subsystem, const RKString& caption, const NiColorA& color)
{
    auto* bar = new HXNumericBar(0, 0);
    rows.push_back({bar, &subsystem});
    bar->SetRange(0, PoweredSubsystem::MAX_PERCENTAGE);
    // The first member's value serves as a start. Refresh puts the group's setting in its place
    // where the two differ.
    bar->SetValue(subsystem.GetPowerPercentageWanted());
    bar->SetMarkerValue(1);
    bar->SetUseButtons(false);
    bar->SetNormalColor(color);
    bar->SetEmptyColor({0.4588f, 0.4588f, 0.4588f, 1});
    bar->SetUpdateEvent(EventRef(NewEvent<RKFloatEvent>(ET_SUBSYSTEM_POWER_CHANGED, nullptr, this)));
    bar->GetText()->SetString(caption, false);
    bar->GetText()->AddInstanceHandler(ET_MOUSE, "InterfaceModule::OverrideHandler");
    auto* row = new RKPane;
    row->AddChild(bar, 0, 0, false);
    AddChild(row, 0, 0, false);
}

void EngPowerCtrl::Arrange()
{
    constexpr float barHeight = 1.75f; // lines of text
    const ObjectInUse inUse(this);     // A bar calls scripts when it is resized.
    const float margin = g_kIconManager.ToScreenWidth(2);
    float top = 0;
    // `rows` is read by index on each turn, and the bar is held by an ObjRef: a script called from
    // SetBounds could lead to BuildBars, which empties `rows` and would leave an iterator
    // dangling. For the same reason the bar's parent is fetched after the resize.
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const ObjRef<HXNumericBar> bar = rows[i].bar;
        if (bar && bar->GetText())
            bar->SetBounds({margin, 0, GetWidth() - 2 * margin, barHeight * bar->GetText()->GetHeight()}, false);
        if (RKPane* row = bar ? bar->GetParent() : nullptr) {
            row->SetBounds({0, top, GetWidth(), bar->GetBottom()}, false);
            top = row->GetBottom() + DEFAULT_HX_INDENT_VERT;
        }
    }
    if (rows.size() > 1 && rows.front().bar && rows.back().bar)
        PlaceScale(*rows.front().bar, *rows.back().bar);
    // With two bars 0.05 high and an indent of 0.01, the rows start at 0 and 0.06, `top` ends at
    // 0.12 and the pane becomes 0.13 high.
    Resize(GetWidth(), rows.empty() ? 0 : top + DEFAULT_HX_INDENT_VERT);
    HXSubPane::ResizeEnclosing(*this, true);
}

// A line for every 10 %, from the middle of the first bar to that of the last. Those at 50 and 100 % are wider.
void EngPowerCtrl::PlaceScale(const HXNumericBar& first, const HXNumericBar& last)
{
    constexpr float step = 0.08f; // of a bar's range
    // The bars lie inside row panes, while the lines are children of this pane. Subtracting its
    // own screen offset turns the bars' positions into coordinates that the lines can use.
    const NiPoint2 start = first.GetScreenOffset() - GetScreenOffset(),
                   end = last.GetScreenOffset() - GetScreenOffset();
    for (std::int32_t k = 1; k <= SCALE_LINES; ++k) {
        auto* line = GetOwnChild<RKIcon>(static_cast<std::int32_t>(rows.size()) + k - 1);
        if (!line)
            continue;
        const float width = g_kIconManager.ToScreenWidth(k % 5 == 0 ? 2 : 1);
        const float x = start.x + first.GetPositionFromAbsolutePercentage(step * static_cast<float>(k));
        line->SetBounds({x - width / 2, start.y + first.GetHeight() / 2, width, end.y - start.y}, false);
    }
}

// -- Power ------------------------------------------------------------------------------------------------------------

HXNumericBar* EngPowerCtrl::GetBarForSubsystem(ShipSubsystem* subsystem) const
{
    auto* powered = Cast<PoweredSubsystem>(subsystem);
    // Whole groups are compared, so the torpedo system finds the bar whose row holds the phaser
    // system.
    for (const Row& row : rows)
        if (powered && row.subsystem && GetPowerGroupOf(*row.subsystem) == GetPowerGroupOf(*powered))
            return row.bar;
    return nullptr;
}

void EngPowerCtrl::HandlePowerChange(RKEvent* event)
{
    const auto* change = Cast<RKFloatEvent>(event);
    const auto row = std::ranges::find_if(rows, [event](const Row& r) { return r.bar.Get() == event->GetSource(); });
    if (change && row != rows.end() && row->bar && row->subsystem) {
        PoweredSubsystem& subsystem = *row->subsystem;
        const ObjectInUse inUse(subsystem.GetParentShip()); // Weapons that stop firing may run scripts.
        const float setting = change->GetValue();
        for (PoweredSubsystem* member : GetPowerGroupOf(subsystem)) {
            if (!member)
                continue;
            member->SetPowerPercentageWanted(setting);
            // A setting of 0 switches the members off, and one above 0 switches them on. Turn is
            // left out for a member that is already in the right state.
            if (member->IsOn() != (setting > 0))
                member->Turn(setting > 0);
        }
        SendPowerChanged(subsystem);
    }
    CallNextHandler(event);
}

void EngPowerCtrl::Refresh()
{
    if (g_kEventManager.HasEventForDestination(this, ET_SUBSYSTEM_POWER_CHANGED))
        return; // a bar shows what the player has just chosen, and the ship does not know it yet
    for (const auto& [bar, subsystem] : rows) {
        if (!bar || !subsystem)
            continue;
        // Catches changes that did not come from the bar. Once all members are off the setting is
        // 0, whatever percentage they still want, and the bar drops to 0.
        if (const float setting = GetPowerSetting(GetPowerGroupOf(*subsystem)); setting != bar->GetValue()) {
            SendPowerChanged(*subsystem);
            bar->SetValue(setting);
            bar->UpdateGauge(true);
        }
    }
}

// -- Keys -------------------------------------------------------------------------------------------------------------

void EngPowerCtrl::LostTrueFocusPath(bool update)
{
    // The base class is told not to update, because SetFocus passes `update` on afterwards. The
    // focus will come back to the top bar and not to the one that was left.
    RKPane::LostTrueFocusPath(false);
    SetFocus(GetFirstChild(), update);
}

void EngPowerCtrl::HandleKeyboard(RKEvent* event)
{
    if (!g_kKeyboardBinding.HandleKey(event, this))
        CallNextHandler(event);
}

// Up and down move from bar to bar, and out of the control at either end. They are consumed, or they would steer too.
void EngPowerCtrl::HandleSelectOption(RKEvent* event)
{
    const auto* choice = Cast<RKIntEvent>(event);
    // A missing value or 0 is no step, -1 goes up, and other values go down by one bar, so 3 does
    // the same as 1.
    const std::int32_t step = !choice || choice->GetValue() == 0 ? 0 : choice->GetValue() == -1 ? -1 : 1;
    if (step != 0) {
        const auto findNeighbor = step > 0 ? &FocusNavigation::GetNextUIElement : &FocusNavigation::GetPrevUIElement;
        if (RKUIObject* row = findNeighbor(this, RKUIO_VISIBLE))
            SetFocus(row);
        else
            FocusNavigation::LeavePane(*this, step > 0, RKUIO_VISIBLE | RKUIO_ENABLED);
        HXStylizedWindow::RevealFocusAround(*this);
    }
    CallNextHandler(event);
    // Comes after CallNextHandler, so that the handlers further on still get the event with its
    // destination.
    if (step != 0)
        event->SetDestination(nullptr);
}

// -- Handlers and saved games -----------------------------------------------------------------------------------------

void EngPowerCtrl::Fields(Record& record)
{
    RKPane::Fields(record);
    record.List(rows, [&record](Row& row) { record.Ref(row.bar), record.Ref(row.subsystem); }, 8);
    subscriptions.Fields(record);
    // The constructor for loads does not set `current`, so a loaded control registers itself here.
    if (record.IsLoading())
        current = this;
}

ClassHandlers EngPowerCtrl::Handlers()
{
    using Self = EngPowerCtrl;
    // HandleSetPlayer has no event type here, because the constructor subscribes it through
    // `subscriptions`.
    return {
        On<&Self::HandlePowerChange>(ET_SUBSYSTEM_POWER_CHANGED, "EngPowerCtrl::HandlePowerChange"),
        On<&Self::HandlePeriodicRefresh>(ET_POWER_CONTROL_REFRESH_TIMER, "EngPowerCtrl::HandlePeriodicRefresh"),
        On<&Self::HandleKeyboard>(ET_KEYBOARD, "EngPowerCtrl::HandleKeyboard"),
        On<&Self::HandleSelectOption>(ET_INPUT_SELECT_OPTION, "EngPowerCtrl::HandleSelectOption"),
        Unbound<&Self::HandleSetPlayer>("EngPowerCtrl::HandleSetPlayer"),
    };
}
