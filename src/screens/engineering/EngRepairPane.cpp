/*
 * Mirrors a ship's repair list as buttons in three sections: under repair, waiting and destroyed.
 * Refresh reads the list from `repairSubsystem`, has FillSection put the buttons in order,
 * TrimSection cut off what is left over and UpdateDestroyed see to the last section, and lays out
 * the pane again if something changed. `entries` links subsystems to their buttons, so that a
 * button can move between sections instead of being made anew. Show or HandleSetPlayer chooses the
 * subsystem to read, and without one Refresh does nothing.
 */
#include "screens/engineering/EngRepairPane.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "screens/StationTexts.h"
#include "screens/engineering/HXRepairButton.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/RepairSubsystem.h"
#include "ui/controls/RKIcon.h"
#include "ui/drawing/RKIconManager.h"
#include "ui/text/RKParagraph.h"
#include "widgets/FocusNavigation.h"
#include "widgets/HXMenu.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXSubPane.h"
#include "widgets/KeyboardBinding.h"

#include <algorithm>

EngRepairPane::EngRepairPane(float width, float height, std::int32_t teams)
    : RKPane(width, height), numRepairTeams(teams)
{
    RepairView::Set(this);
    // The order of the children is fixed: a label and its section three times, then the two
    // dividers. Other methods find them by their position in Child.
    for (const char* header : {"Repair team assignments:", "Damaged systems:", "Destroyed systems:"}) {
        auto* text = new RKParagraph(GetStationText(header));
        text->SetNoFocus();
        AddChild(text, 0, 0, false);
        AddChild(new HXSubPane(DEFAULT_HX_INDENT_VERT, false), 0, 0, false);
    }
    GetSection(DESTROYED_AREA)->SetNoFocus();
    for (int i = 0; i < 2; ++i)
        AddChild(WidgetIcons::Create(WidgetIcons::PLATE), 0, 0, false);
    ResizeToContents();
    g_kEventManager.AddBroadcastHandler(ET_SET_PLAYER, this, HandlerName<&EngRepairPane::HandleSetPlayer>());
}

EngRepairPane::~EngRepairPane()
{
    // Another pane may have become the view in the meantime, and that one must stay.
    if (RepairView::Get() == this)
        RepairView::Set(nullptr);
}

HXSubPane* EngRepairPane::GetSection(Child section) const { return GetOwnChild<HXSubPane>(section); }

// -- Entries ----------------------------------------------------------------------------------------------------------

HXButton* EngRepairPane::GetSubsystemButton(const ShipSubsystem* subsystem) const
{
    for (const Entry& entry : entries)
        if (subsystem && entry.subsystem.Get() == subsystem && entry.button)
            return entry.button;
    return nullptr;
}

void EngRepairPane::AddEntry(ShipSubsystem& subsystem, HXButton* button)
{
    // Entries whose button is gone are dropped here, so that the list does not keep growing as
    // subsystems break and are mended.
    std::erase_if(entries, [](const Entry& entry) { return !entry.button; });
    entries.push_back({&subsystem, button});
}

void EngRepairPane::Clear()
{
    for (const Child section : {REPAIR_AREA, WAITING_AREA, DESTROYED_AREA})
        TrimSection(section, 0);
    entries.clear();
    ResizeToContents();
}

void EngRepairPane::Show(RepairSubsystem& system)
{
    // Sets what ResizeToContents needs for the height of the teams' section. The buttons follow
    // with the next Refresh.
    repairSubsystem = &system;
    numRepairTeams = system.GetNumRepairTeams();
    ResizeToContents();
}

void EngRepairPane::HandleSetPlayer(RKEvent*)
{
    const ShipClass* player = Game::GetCurrentPlayer();
    repairSubsystem = player ? player->GetRepairSubsystem() : nullptr;
}

// Brings the buttons of these subsystems to the head of the section. Returns whether anything changed.
bool EngRepairPane::FillSection(Child position, std::span<const ObjRef<ShipSubsystem>> subsystems)
{
    bool hasChanged = false;
    for (std::size_t i = 0; i < subsystems.size(); ++i) {
        HXSubPane* section = GetSection(position);
        ShipSubsystem* subsystem = subsystems[i];
        if (!section || !subsystem)
            continue;
        HXButton* button = GetSubsystemButton(subsystem);
        // The type tells the lists apart: a plain HXButton stands for a destroyed subsystem. Once
        // that subsystem is on the repair list it needs an HXRepairButton, whose event names it to
        // the repair subsystem.
        if (!Cast<HXRepairButton>(button)) {
            if (button)
                button->RequestDestroy(); // It was listed as destroyed.
            button =
                new HXRepairButton(*subsystem, NewEvent<RKObjPtrEvent>(ET_REPAIR_INCREASE_PRIORITY, this,
                                                                       repairSubsystem, ObjRef<RKObject>(subsystem)));
            AddEntry(*subsystem, button);
        }
        // With A, B, C shown and C, A wanted, C is inserted at 0, after which A already stands at
        // 1. B is left at the tail, for the other section to take or for TrimSection to delete.
        if (const auto index = static_cast<std::int32_t>(i); section->GetNthChild(index) != button) {
            section->InsertChild(index, button, 0, 0, false);
            hasChanged = true;
        }
    }
    return hasChanged;
}

bool EngRepairPane::TrimSection(Child position, std::size_t count)
{
    HXSubPane* section = GetSection(position);
    // Relies on FillSection having put the wanted buttons first: of 5 children with a count of 3,
    // the last 2 go. A negative surplus deletes nothing.
    const std::int32_t surplus = section ? section->GetNumChildren() - static_cast<std::int32_t>(count) : 0;
    for (std::int32_t i = 0; i < surplus; ++i)
        section->DeleteChild(section->GetLastChild(), false);
    return surplus > 0;
}

static void CollectDestroyed(const ShipSubsystem::List& subsystems, std::vector<ShipSubsystem*>& found)
{
    for (const auto& subsystem : subsystems) {
        // The search goes on below a subsystem whatever its state, so a destroyed part of a
        // working one is found too. A condition of 0 without damage does not count as destroyed.
        if (subsystem->GetCondition() <= 0 && subsystem->GetDamage() > 0)
            found.push_back(subsystem.get());
        CollectDestroyed(subsystem->GetChildSubsystems(), found);
    }
}

// By their condition alone. On a client it may come later than the events about the list, and a script can mend what it
// has just destroyed. Call it last: what is still listed stays in its own section.
bool EngRepairPane::UpdateDestroyed()
{
    HXSubPane* const section = GetSection(DESTROYED_AREA);
    const ShipClass* const ship = repairSubsystem->GetParentShip();
    if (!section || !ship)
        return false;
    std::vector<ShipSubsystem*> destroyed;
    CollectDestroyed(ship->GetSubsystems(), destroyed);

    bool hasChanged = false;
    // Mended subsystems leave the section before new ones join it. Their entries stay in place
    // during the loop, since erasing would upset the iteration; AddEntry drops entries without a
    // button.
    for (const Entry& entry : entries) {
        const ObjRef<HXButton> button = entry.button;
        if (button && button->GetParent() == section && std::ranges::count(destroyed, entry.subsystem.Get()) == 0) {
            section->DeleteChild(button, false);
            hasChanged = true;
        }
    }
    for (ShipSubsystem* subsystem : destroyed) {
        if (GetSubsystemButton(subsystem))
            continue;
        auto* button = new HXButton(subsystem->GetDisplayName());
        button->SetUseUIHeight(false);
        button->SetDisabledColor(g_kHXMenu2Selected);
        button->SetDisabled(false);
        AddEntry(*subsystem, button);
        section->AddChild(button, 0, 0, false);
        hasChanged = true;
    }
    return hasChanged;
}

void EngRepairPane::Refresh()
{
    if (!repairSubsystem)
        return;
    const ObjectInUse inUse(this), systemInUse(repairSubsystem);
    const std::span<const ObjRef<ShipSubsystem>> list = repairSubsystem->GetRepairList();
    // A negative number of teams counts as none, as the cast would turn it into a huge one. With 3
    // teams and 5 subsystems listed, 3 are under repair and 2 wait; with 1 listed, it is 1 and 0.
    const std::size_t teams = static_cast<std::size_t>(std::max(repairSubsystem->GetNumRepairTeams(), 0));
    const std::size_t underRepair = std::min(teams, list.size());
    // Both sections are filled before either is trimmed. A button pushed back from repair to
    // waiting sits at the tail of the first section until the second fill takes it over, and an
    // earlier trim would delete it. `|=` runs each step even after another has reported a change,
    // which `||` would not.
    bool hasChanged = FillSection(REPAIR_AREA, list.first(underRepair));
    hasChanged |= FillSection(WAITING_AREA, list.subspan(underRepair));
    hasChanged |= TrimSection(REPAIR_AREA, underRepair);
    hasChanged |= TrimSection(WAITING_AREA, list.size() - underRepair);
    hasChanged |= UpdateDestroyed();
    if (hasChanged)
        ResizeToContents();
}

// -- Layout -----------------------------------------------------------------------------------------------------------

void EngRepairPane::Resize(float width, float height, bool update)
{
    RKPane::Resize(width, height, false);
    for (const Child position : {REPAIR_AREA, WAITING_AREA, DESTROYED_AREA, DIVIDER, DIVIDER_2})
        if (RKUIObject* child = GetTrueNthChild(position))
            child->Resize(width, child->GetHeight(), false);
    if (update)
        Layout();
}

void EngRepairPane::ResizeToContents()
{
    // The second divider is the last child that the constructor adds, so without it there is not
    // yet a full set to lay out.
    if (GetTrueNumChildren() <= DIVIDER_2)
        return;
    const float gap = 2 * DEFAULT_HX_INDENT_VERT;
    // The teams' section keeps its height, so that the waiting entries do not jump under the cursor.
    const float teamsHeight =
        (GetTrueNthChild(REPAIR_AREA_LABEL)->GetHeight() + gap) * (static_cast<float>(numRepairTeams) + 1);
    // Goes down the pane in the order seen, which is not that of the children, as the dividers
    // were added last. With a label 0.02 high, a gap of 0.01 and 3 teams, the teams' section takes
    // up at least 0.03 * 4 = 0.12.
    float top = 0;
    for (const Child position : {REPAIR_AREA_LABEL, REPAIR_AREA, DIVIDER, WAITING_AREA_LABEL, WAITING_AREA, DIVIDER_2,
                                 DESTROYED_AREA_LABEL, DESTROYED_AREA}) {
        RKUIObject* child = GetTrueNthChild(position);
        if (auto* section = Cast<HXSubPane>(child))
            section->ResizeToContents(false);
        else if (position >= DIVIDER)
            child->Resize(GetWidth(), g_kIconManager.ToScreenHeight(2), false);
        child->SetPosition(0, top, false);
        top = child->GetTop() + std::max(child->GetHeight(), position == REPAIR_AREA ? teamsHeight : 0) + gap;
    }
    const RKRect before = GetBounds();
    const HXStylizedWindow* window = HXStylizedWindow::FindAround(*this);
    // The loop leaves a gap below the last section, which is taken off again. Inside a window the
    // pane takes the full interior width and skips its own update.
    Resize(window ? window->GetMaximumInteriorWidth() : GetWidth(), top - gap, !window);
    HXSubPane::ResizeEnclosing(*this, GetBounds() != before);
}

void EngRepairPane::UpdateCompletelyVisible()
{
    RKPane::UpdateCompletelyVisible();
    ResizeToContents();
}

void EngRepairPane::Layout()
{
    // The update is off, because Resize would otherwise call Layout again.
    if (const RKPane* pane = GetParent(); pane && pane->GetWidth() != GetWidth())
        Resize(pane->GetWidth(), GetHeight(), false);
    RKPane::Layout();
}

// -- Keys -------------------------------------------------------------------------------------------------------------

void EngRepairPane::HandleKeyboard(RKEvent* event)
{
    if (!Cast<RKPane>(GetFocus()) || !g_kKeyboardBinding.HandleKey(event, this))
        CallNextHandler(event);
}

// Through the buttons of both live sections, and from either end out of the pane.
void EngRepairPane::MoveFocusBy(std::int32_t step)
{
    using Navigation = FocusNavigation;
    const auto findNeighbor = step > 0 ? &Navigation::GetNextUIElement : &Navigation::GetPrevUIElement;
    const auto findEnd = step > 0 ? &Navigation::GetFirstUIElement : &Navigation::GetLastUIElement;
    auto* section = Cast<RKPane>(GetFocus());
    if (!section)
        return;
    // From the last button under repair a step down finds no neighbour here and goes on to the
    // first waiting button; from the first waiting button a step up lands on the last one under
    // repair. A section without a focused button starts at its first, whichever way the step goes.
    if (RKUIObject* button = section->GetFocus() ? findNeighbor(section, RKUIO_ENABLED)
                                                 : Navigation::GetFirstUIElement(section, RKUIO_ENABLED))
        return section->SetFocus(button);
    if (auto* next = Cast<RKPane>(findNeighbor(this, RKUIO_ENABLED))) {
        next->SetFocus(findEnd(next, RKUIO_ENABLED));
        SetFocus(next);
    } else {
        Navigation::LeavePane(*this, step > 0, RKUIO_VISIBLE | RKUIO_ENABLED);
    }
}

void EngRepairPane::HandleSelectOption(RKEvent* event)
{
    // Handles two event types: closing is passed to the menu around the pane, and a step of 1 or
    // -1 moves the focus. Other values are ignored, and just a step that was used loses its
    // destination.
    if (event->GetEventType() == ET_INPUT_CLOSE_MENU) {
        if (auto* menu = Cast<HXMenu>(GetConceptualParent()))
            menu->Close();
    } else if (const auto* step = Cast<RKIntEvent>(event); step && (step->GetValue() == 1 || step->GetValue() == -1)) {
        MoveFocusBy(step->GetValue());
        HXStylizedWindow::RevealFocusAround(*this);
        event->SetDestination(nullptr);
    }
}

// -- Handlers and saved games -----------------------------------------------------------------------------------------

void EngRepairPane::Fields(Record& record)
{
    RKPane::Fields(record);
    record.Values(numRepairTeams);
    record.Ref(repairSubsystem);
    record.List(entries, [&record](Entry& entry) { record.Ref(entry.subsystem), record.Ref(entry.button); }, 8);
    // A loaded pane becomes the current view here, as a new one does in its constructor.
    if (record.IsLoading())
        RepairView::Set(this);
}

ClassHandlers EngRepairPane::Handlers()
{
    using Self = EngRepairPane;
    // HandleSetPlayer has no event type here, because the constructor adds it by name as a
    // broadcast handler.
    return {
        On<&Self::HandleKeyboard>(ET_KEYBOARD, "EngRepairPane::HandleKeyboard"),
        On<&Self::HandleSelectOption>(ET_INPUT_SELECT_OPTION, "EngRepairPane::HandleSelectOption"),
        On<&Self::HandleSelectOption>(ET_INPUT_CLOSE_MENU, "EngRepairPane::HandleSelectOption"),
        Unbound<&Self::HandleSetPlayer>("EngRepairPane::HandleSetPlayer"),
    };
}
