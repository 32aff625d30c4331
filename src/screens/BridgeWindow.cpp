/*
 * Puts the bridge view on the screen when it gets the focus and hides it when it loses it, telling
 * the `BridgeHandlers` script each time. The set to render is the one the top window remembers, or
 * "bridge" if there is none.
 */
#include "screens/BridgeWindow.h"

#include "framework/EventTypes.h"
#include "screens/SubtitleWindow.h"
#include "screens/TopWindow.h"
#include "script/PyEmbed.h"
#include "world/sets/SetManager.h"

void BridgeWindow::Initialize()
{
    const ObjectInUse inUse(this);
    // The second script is started only if the first call succeeds.
    if (PyEmbed_CallFunction("Bridge.BridgeMenus", "Initialize", this))
        PyEmbed_CallFunction("BridgeHandlers", "Initialize", this);
}

void BridgeWindow::GotFocus(bool update)
{
    const ObjectInUse inUse(this);
    TopWindow* top = TopWindow::GetTopWindow();
    const SetClass* set = top ? top->GetLastRenderedSet() : nullptr;
    g_kSetManager.MakeRenderedSet(set ? set->GetName() : "bridge");
    if (!top)
        return;
    // The remembered set serves for one change of focus; unless another is stored, the next one
    // falls back to "bridge".
    top->SetLastRenderedSet(nullptr);
    // If the subtitles cannot be placed, the window is not shown and the script hears nothing of
    // the focus.
    if (!SubtitleWindow::Place(SubtitleWindow::SM_BRIDGE))
        return;
    SetVisible(update);
    PyEmbed_CallFunction("BridgeHandlers", "GotFocus", this, std::int32_t{update});
}

void BridgeWindow::LostFocus(bool update)
{
    SetNotVisible(false);
    PyEmbed_CallFunction("BridgeHandlers", "LostFocus", this, std::int32_t{update});
}

ClassHandlers BridgeWindow::Handlers()
{
    return {
        OnScript(ET_MOUSE, "BridgeHandlers.HandleMouse"),
        OnScript(ET_KEYBOARD, "BridgeHandlers.HandleKeyboard"),
    };
}
