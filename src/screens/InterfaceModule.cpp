/*
 * Keeps the interface in step with the screen and with what is shown on it. Initialize gives the
 * handlers names, and PostInitialize attaches them by these names, so it has to run second. After
 * a change of mode AnnounceNewScreen sends three events, whose handlers here switch icons, then
 * set sizes, then positions, each pass relying on the one before. Update does the work of each
 * frame, and DoTheRightThing shows or hides the cursor by the rules in IsCursorWanted.
 */
#include "screens/InterfaceModule.h"

#include "app/VeldanApp.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKHandlerTable.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKInputManager.h"
#include "framework/objects/Record.h"
#include "screens/ChatObjectClass.h"
#include "screens/TopWindow.h"
#include "screens/dialogs/HXMissionLog.h"
#include "screens/helm/SortedRegionMenu.h"
#include "screens/tactical/TacticalControlWindow.h"
#include "script/PyEmbed.h"
#include "ui/RKRootPane.h"
#include "ui/controls/RKFrame.h"
#include "ui/controls/RKIcon.h"
#include "ui/controls/RKTextButton.h"
#include "ui/drawing/RKIconManager.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXFillGauge.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXSubPane.h"
#include "widgets/HXTopLevelMenu.h"
#include "widgets/LayoutConstant.h"
#include "widgets/WidgetIcons.h"

InterfaceModule g_kInterfaceModule;

// -- A new resolution: icons first, then sizes, then positions --------------------------------------------------------

namespace interface_module {

static void SwallowEvent(RKObject*, RKEvent*) {}

// Scripts that lay out windows may delete some.
template <class Class = RKUIObject, class Do> static void ForAll(Do action)
{
    // The references are collected before the first action runs, so actions may delete or make
    // objects without disturbing the loop. A deleted object reads as null and is skipped; one made
    // meanwhile is not visited.
    std::vector<ObjRef<Class>> all;
    for (const Class* object : RKObject::GetAllObjects<Class>())
        all.emplace_back(object);
    for (const ObjRef<Class>& object : all)
        if (object)
            action(*object.Get());
}

template <class Class> static void UseCurrentWidgetIcons(Class& object)
{
    // Icons with a group of their own keep it. Only those in one of the widget groups move to the
    // group for the current mode.
    if (WidgetIcons::IsGroupName(object.GetIconGroupName()))
        object.SetIconGroupName(WidgetIcons::GetGroupName(), false);
}

static void SwitchIconGroups(RKObject*, RKEvent*)
{
    g_kIconManager.SetPixelCenterAdj(g_kIconManager.GetPixelCenterAdj());
    LayoutConstant::Refresh();
    ForAll<RKIcon>(UseCurrentWidgetIcons<RKIcon>);
    ForAll<RKFrame>(UseCurrentWidgetIcons<RKFrame>);
    // Comes last, so that an object that reacts finds its icons and frames already in their new
    // groups.
    ForAll([](RKUIObject& object) { object.IconGroupsSwitched(); });
}

static void Resize(RKObject*, RKEvent*)
{
    LayoutConstant::Refresh();
    ForAll([](RKUIObject& object) {
        if (object.IsRoot())
            return;
        // Everything goes to the origin here; the places are set later, by Reposition, when all
        // sizes are known.
        object.Move(0, 0, false);
        object.Resize(object.GetWidth(), object.GetHeight());
        object.ScreenResized();
    });
    // A list takes its size from its contents, so it has to wait until all of them have been
    // resized.
    ForAll<HXSubPane>([](HXSubPane& list) { list.ResizeToContents(); });

    constexpr int firstTarget = 10, firstCircle = 20; // icon numbers
    const RKIcon* cursor = g_kRootWindow.GetMouseCursor();
    // The script is called again for the kind of cursor that is already in use. Number 14 lies
    // between 10 and 20 and gives the target cursor; without a cursor the number counts as 0 and
    // gives the first kind.
    const int number = cursor ? cursor->GetIconNum() : 0;
    PyEmbed_CallFunction("SystemIcons", number < firstTarget   ? "SetVantoraCursor"
                                        : number < firstCircle ? "SetTargetCursor"
                                                               : "SetCircleCursor");
}

static void Reposition(RKObject*, RKEvent*)
{
    // Windows last, since they fit themselves around their contents.
    ForAll([](RKUIObject& object) {
        if (!Cast<HXStylizedWindow>(&object))
            object.LayoutChanged();
    });
    ForAll<HXStylizedWindow>([](HXStylizedWindow& window) { window.LayoutChanged(); });
}

// -- Sounds that the game adds to the toolkit and the widgets ---------------------------------------------------------

static void PlayTypingSound(RKObject*, RKEvent*) { InterfaceSounds::PlayUnlessPlaying("UITextEntryClick"); }

static void PlayMinimizeSound(RKObject* receiver, RKEvent* event)
{
    auto* window = Cast<HXStylizedWindow>(receiver);
    if (!window)
        return;
    // Has to be decided before the event is passed on, while the window is still in its old state.
    // A request to minimize a window that is already minimized makes no sound.
    if (const auto* request = Cast<RKBoolEvent>(event); request && request->GetValue() != window->IsMinimized())
        InterfaceSounds::PlayUnlessPlaying(request->GetValue() ? "UIMinimize" : "UIUnminimize");
    window->CallNextHandler(event);
}

// Initialize registers these names and PostInitialize looks the handlers up by them, so both must
// use the same constant.
constexpr const char* TYPING_HANDLER = "InterfaceModule::RKParagraphSoundHandler";
constexpr const char* MINIMIZE_HANDLER = "InterfaceModule::HXStylizedWindowMinimizeHandler";

// One row serves registration, attachment and removal, so a new row needs no change in those three
// methods. AnnounceNewScreen, however, has its own list of the events to send.
struct Broadcast {
    std::int32_t eventType;
    const char* name;
    HandlerFunction function;
};
constexpr Broadcast broadcasts[] = {
    {ET_UI_SWITCH_ICON_GROUPS, "InterfaceModule::HandleUISwitchIconGroups", SwitchIconGroups},
    {ET_UI_RESIZE, "InterfaceModule::HandleUIResize", Resize},
    {ET_UI_REPOSITION, "InterfaceModule::HandleUIReposition", Reposition},
};

} // namespace interface_module

void InterfaceModule::Initialize()
{
    // For scripts that want nothing to happen at an event.
    g_kEventManager.GetHandlers().Register("InterfaceModule::OverrideHandler", interface_module::SwallowEvent);
    // This only ties a name to a function. No event arrives until the name is attached to a class
    // or a broadcast.
    g_kEventManager.GetHandlers().Register(interface_module::TYPING_HANDLER, interface_module::PlayTypingSound);
    g_kEventManager.GetHandlers().Register(interface_module::MINIMIZE_HANDLER, interface_module::PlayMinimizeSound);
    for (const auto& broadcast : interface_module::broadcasts)
        g_kEventManager.GetHandlers().Register(broadcast.name, broadcast.function);
}

void InterfaceModule::PostInitialize()
{
    InterfaceSounds::Reset();
    RKHandlerTable::Of<RKParagraph>().AddHandler(RKParagraph::ET_KEY_TYPED, interface_module::TYPING_HANDLER);
    RKHandlerTable::Of<HXStylizedWindow>().AddHandler(ET_HX_MINIMIZE, interface_module::MINIMIZE_HANDLER);
    for (const auto& broadcast : interface_module::broadcasts)
        g_kEventManager.AddBroadcastHandler(broadcast.eventType, nullptr, broadcast.name);
}

void InterfaceModule::Purge()
{
    RKObject::DeleteAll<ChatObjectClass>();
    // Takes back the broadcasts that PostInitialize added. The names stay registered.
    for (const auto& broadcast : interface_module::broadcasts)
        g_kEventManager.RemoveBroadcastHandler(broadcast.eventType, nullptr, broadcast.name);
}

void InterfaceModule::Update()
{
    HXFillGauge::UpdateAll();
    if (TopWindow* top = TopWindow::GetTopWindow()) {
        top->ReleaseLostKeys();
        // The user shall reach the title bar and what is beside the window.
        const bool showsMenu = top->IsWindowVisible(MWT_OPTIONS) || top->IsWindowActive(MWT_MULTIPLAYER);
        // In full screen this passes false even while the menu is up. The options window only has
        // to be visible, but the multiplayer window has to be active.
        g_kInputManager.FreePointer(showsMenu && !VeldanApp::GetApp()->IsFullscreen());
    }
    if (auto* controls = TacticalControlWindow::GetTacticalControlWindow(); controls && controls->IsVisible())
        controls->Update();
    InterfaceSounds::Update();
}

void InterfaceModule::StaticFields(Record& record)
{
    // The menus' colour schemes have fixed keys.
    for (std::int32_t level = 0; level < HX_MAX_LEVEL_COLORS; ++level) {
        // The key is a local copy, so a value that is read back is dropped. The entries still have
        // to be there, in this number, because the fields after them are found by their order.
        std::int32_t key = level + 1;
        record.Values(key);
    }
    SortedRegionMenu::StaticFields(record);
    HXTopLevelMenu::OpenMenuFields(record);
}

bool InterfaceModule::FixupStatics()
{
    // Uses the same list of fields as the other tasks, so that a field added to StaticFields is
    // fixed up too.
    Record record(Record::Task::FIX_UP);
    StaticFields(record);
    return record.IsOk();
}

void InterfaceModule::AnnounceNewScreen(std::int32_t oldResolutionIndex)
{
    // The events are dispatched here and not queued, so one pass is complete before the next
    // begins. They carry the index of the old resolution, which the handlers in this module do not
    // read.
    for (const std::int32_t type : {ET_UI_SWITCH_ICON_GROUPS, ET_UI_RESIZE, ET_UI_REPOSITION})
        g_kEventManager.DispatchEvent(
            EventRef(NewEvent<RKIntEvent>(type, nullptr, &g_kRootWindow, oldResolutionIndex)));
    // Batches are drawn in the order in which they were made. In the old ones, plates for this screen would come last
    // and cover icons that serve all screens.
    interface_module::ForAll([](RKUIObject& object) { object.ForgetBatches(); });
    // The final layout needs the new sizes and positions, and comes after the old batches are
    // forgotten.
    g_kRootWindow.Layout();
}

// -- The pointer ------------------------------------------------------------------------------------------------------

// The first rule that applies decides.
static bool IsCursorWanted()
{
    const TopWindow* top = TopWindow::GetTopWindow();
    if (!top || !top->IsVisible())
        return false;
    if (top->IsWindowVisible(MWT_OPTIONS) || top->IsWindowActive(MWT_MODAL_DIALOG) || top->IsWindowActive(MWT_EDITOR))
        return true;
    if (const auto* controls = TacticalControlWindow::GetTacticalControlWindow();
        controls && controls->IsCompletelyVisible())
        return true;
    if (const HXMissionLog* log = HXMissionLog::GetMissionLog(); log && log->IsCompletelyVisible())
        return true;
    // A cinematic decides either way and the rules below are not reached. The cursor is shown only
    // if the first child is a pane whose own first child is a stylized window.
    if (top->IsWindowActive(MWT_CINEMATIC)) {
        const auto* pane = Cast<RKPane>(top->FindMainWindow(MWT_CINEMATIC)->GetFirstChild());
        const RKUIObject* inside = pane ? pane->GetFirstChild() : nullptr;
        return inside && inside->IsTypeOf(CT_HX_STYLIZED_WINDOW);
    }
    // A lobby without a visible child decides nothing, and the next rules apply.
    if (top->IsWindowVisible(MWT_MULTIPLAYER)) {
        const MainWindow* lobby = top->FindMainWindow(MWT_MULTIPLAYER);
        for (std::int32_t i = 0; i < lobby->GetTrueNumChildren(); ++i)
            if (lobby->GetTrueNthChild(i)->IsVisible())
                return true;
    }
    if (top->IsCutsceneMode() || top->IsWindowActive(MWT_BRIDGE))
        return false;
    // While paused, the cursor is there for a control or dialog that has the focus. No focus at
    // all, or focus on one of the main views, hides it.
    if (VeldanApp::GetApp()->IsPaused())
        return top->GetFocus() && !Cast<MainWindow>(top->GetFocus());
    return !top->IsWindowActive(MWT_TACTICAL_MAP);
}

void InterfaceModule::DoTheRightThing()
{
    RKIcon* cursor = g_kRootWindow.GetMouseCursor();
    if (!cursor)
        return;
    if (IsCursorWanted())
        cursor->SetVisible();
    else
        cursor->SetNotVisible();
}

void InterfaceModule::SwitchFonts(const RKFontGroup* from, RKFontGroup* to)
{
    for (RKParagraph* text : RKObject::GetAllObjects<RKParagraph>()) {
        // Groups are compared by address, so only texts that use exactly this group object change.
        if (text->GetFontGroup() != from)
            continue;
        text->SetFontGroup(to);
        if (auto* button = Cast<RKTextButton>(text->GetParent()))
            button->ScreenResized(); // it may be sized to its text
    }
}
