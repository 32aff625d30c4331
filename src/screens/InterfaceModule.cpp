#include "screens/InterfaceModule.h"

#include "app/VeldanApp.h"
#include "framework/EventTypes.h"
#include "framework/actions/ActionSounds.h"
#include "framework/events/RKEventManager.h"
#include "screens/ChatObjectClass.h"
#include "screens/TopWindow.h"
#include "script/PyEmbed.h"
#include "ui/RKRootPane.h"
#include "ui/controls/RKIcon.h"
#include "ui/drawing/RKIconManager.h"
#include "ui/text/RKParagraph.h"
#include "widgets/LayoutConstant.h"

#include <algorithm>

InterfaceModule g_kInterfaceModule;

// -- A new resolution: icons first, then sizes, then places -----------------------------------------------------------

namespace interface_module {

static void SwallowEvent(RKObject*, RKEvent*) {}

// Scripts that lay out windows may delete some.
template <class Do> static void ForAll(Do action)
{
    std::vector<ObjRef<RKUIObject>> all;
    for (const RKUIObject* object : RKObject::GetAllObjects<RKUIObject>())
        all.emplace_back(object);
    for (const ObjRef<RKUIObject>& object : all)
        if (object)
            action(*object.Get());
}

static void SwitchIconGroups(RKObject*, RKEvent*)
{
    g_kIconManager.SetPixelCenterAdj(g_kIconManager.GetPixelCenterAdj());
    LayoutConstant::Refresh();
    ForAll([](RKUIObject& object) { object.IconGroupsSwitched(); });
}

static void Resize(RKObject*, RKEvent*)
{
    ForAll([](RKUIObject& object) {
        if (object.IsRoot())
            return;
        object.Move(0, 0, false);
        object.Resize(object.GetWidth(), object.GetHeight());
        object.ScreenResized();
    });
    constexpr int firstTarget = 10, firstCircle = 20; // icon numbers
    const RKIcon* cursor = g_kRootWindow.GetMouseCursor();
    const int number = cursor ? cursor->GetIconNum() : 0;
    PyEmbed_CallFunction("SystemIcons", number < firstTarget   ? "SetVantoraCursor"
                                        : number < firstCircle ? "SetTargetCursor"
                                                               : "SetCircleCursor");
}

static void Reposition(RKObject*, RKEvent*)
{
    ForAll([](RKUIObject& object) { object.LayoutChanged(); });
}

struct Broadcast {
    std::int32_t eventType;
    const char* name;
    HandlerFunction function;
};
static constexpr Broadcast broadcasts[] = {
    {ET_UI_SWITCH_ICON_GROUPS, "InterfaceModule::HandleUISwitchIconGroups", SwitchIconGroups},
    {ET_UI_RESIZE, "InterfaceModule::HandleUIResize", Resize},
    {ET_UI_REPOSITION, "InterfaceModule::HandleUIReposition", Reposition},
};

} // namespace interface_module

void InterfaceModule::Initialize()
{
    // For scripts that want nothing to happen at an event.
    g_kEventManager.GetHandlers().Register("InterfaceModule::OverrideHandler", interface_module::SwallowEvent);
    for (const auto& broadcast : interface_module::broadcasts)
        g_kEventManager.GetHandlers().Register(broadcast.name, broadcast.function);
}

void InterfaceModule::PostInitialize()
{
    isMuted = isClickPending = false;
    for (const auto& broadcast : interface_module::broadcasts)
        g_kEventManager.AddBroadcastHandler(broadcast.eventType, nullptr, broadcast.name);
}

void InterfaceModule::Purge()
{
    RKObject::DeleteAll<ChatObjectClass>();
    for (const auto& broadcast : interface_module::broadcasts)
        g_kEventManager.RemoveBroadcastHandler(broadcast.eventType, nullptr, broadcast.name);
}

void InterfaceModule::Update()
{
    if (isMuted || !isClickPending)
        return;
    isClickPending = false;
    ActionSounds::Request click;
    click.name = "UIBeep";
    click.stopOthers = true;
    ActionSounds::Get().Play(click, nullptr);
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
    if (top->IsWindowActive(MWT_CINEMATIC)) {
        const auto* pane = Cast<RKPane>(top->FindMainWindow(MWT_CINEMATIC)->GetFirstChild());
        const RKUIObject* inside = pane ? pane->GetFirstChild() : nullptr;
        return inside && inside->IsTypeOf(CT_HX_STYLIZED_WINDOW);
    }
    if (top->IsWindowVisible(MWT_MULTIPLAYER)) {
        const MainWindow* lobby = top->FindMainWindow(MWT_MULTIPLAYER);
        for (std::int32_t i = 0; i < lobby->GetTrueNumChildren(); ++i)
            if (lobby->GetTrueNthChild(i)->IsVisible())
                return true;
    }
    if (top->IsCutsceneMode() || top->IsWindowActive(MWT_BRIDGE))
        return false;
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

// -- Widgets ----------------------------------------------------------------------------------------------------------

bool InterfaceModule::IsUIElement(const RKUIObject* object, std::int32_t mask)
{
    const auto states = static_cast<std::uint32_t>(mask);
    if (!object || (object->GetFlags() & states) != states)
        return false;
    constexpr std::int32_t types[] = {CT_HX_MENU,  CT_HX_ROUNDED_BUTTON, CT_HX_BUTTON,
                                      CT_RKBUTTON, CT_HX_NUMERIC_BAR,    CT_ENG_POWER_CTRL};
    return std::ranges::any_of(types, [object](std::int32_t type) { return object->IsTypeOf(type); });
}

bool InterfaceModule::HasUIElement(const RKUIObject* object, std::int32_t mask)
{
    if (IsUIElement(object, mask))
        return true;
    const auto* pane = Cast<RKPane>(const_cast<RKUIObject*>(object));
    for (const RKUIObject* child = pane ? pane->GetFirstChild() : nullptr; child; child = pane->GetNextChild(child))
        if (HasUIElement(child, mask))
            return true;
    return false;
}

// Walks on from a child until somebody fits.
template <auto Next, auto Fits> static RKUIObject* FindWidget(const RKPane& pane, RKUIObject* child, std::int32_t mask)
{
    while (child && !Fits(child, mask))
        child = (pane.*Next)(child);
    return child;
}

RKUIObject* InterfaceModule::GetFirstUIElement(const RKPane* pane, std::int32_t mask)
{
    return pane ? FindWidget<&RKPane::GetNextChild, &IsUIElement>(*pane, pane->GetFirstChild(), mask) : nullptr;
}

RKUIObject* InterfaceModule::GetLastUIElement(const RKPane* pane, std::int32_t mask)
{
    return pane ? FindWidget<&RKPane::GetPrevChild, &IsUIElement>(*pane, pane->GetLastChild(), mask) : nullptr;
}

// Nothing follows where there is no focus.
RKUIObject* InterfaceModule::GetNextUIElement(const RKPane* pane, std::int32_t mask)
{
    return pane ? FindWidget<&RKPane::GetNextChild, &HasUIElement>(*pane, pane->GetNextChild(pane->GetFocus()), mask)
                : nullptr;
}

RKUIObject* InterfaceModule::GetPrevUIElement(const RKPane* pane, std::int32_t mask)
{
    return pane ? FindWidget<&RKPane::GetPrevChild, &HasUIElement>(*pane, pane->GetPrevChild(pane->GetFocus()), mask)
                : nullptr;
}

void InterfaceModule::ForceFocusOnObject(RKUIObject* object)
{
    for (RKPane* pane; object && (pane = object->GetParent()); object = pane)
        if (pane->GetFocus() != object)
            pane->SetFocus(object);
}

void InterfaceModule::SwitchFonts(const RKFontGroup* from, RKFontGroup* to)
{
    for (RKParagraph* text : RKObject::GetAllObjects<RKParagraph>())
        if (text->GetFontGroup() == from)
            text->SetFontGroup(to);
}
