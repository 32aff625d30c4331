/*
 * Runs the menu as a view that takes the place of all others, and carries out its requests to
 * start or quit a game. SetVisible records the visible views and the focused one before hiding
 * them, and SetNotVisible uses up that record to restore them. In both, the menu's script is
 * called before the window itself changes. A request for a new game passes through its handler
 * twice if a game is running: once to end it and once to go on.
 */
#include "screens/OptionsWindow.h"

#include "app/VeldanApp.h"
#include "app/VeldanModule.h"
#include "app/campaign/Game.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKIEvent.h"
#include "framework/objects/Record.h"
#include "framework/texts/RKConfigMapping.h"
#include "screens/TopWindow.h"
#include "screens/dialogs/ModalDialogWindow.h"
#include "script/PyEmbed.h"

#include <algorithm>

constexpr const char* MENU = "MainMenu.mainmenu";

void OptionsWindow::Initialize()
{
    const ObjectInUse inUse(this);
    // If the script fails, the menu stays hidden and the other views are left as they are.
    if (PyEmbed_CallFunction(MENU, "BuildMainMenu"))
        SetVisible();
}

void OptionsWindow::GotFocus(bool update) { PyEmbed_CallFunction(MENU, "GotFocus", this, std::int32_t{update}); }

void OptionsWindow::LostFocus(bool update) { PyEmbed_CallFunction(MENU, "LostFocus", this, std::int32_t{update}); }

// -- The views behind it ----------------------------------------------------------------------------------------------

void OptionsWindow::AddToPreviouslyVisible(RKUIObject* view)
{
    // A view is kept once, however often it asks. A null view is ignored.
    if (view && std::ranges::find(hiddenViews, ObjRef<RKUIObject>(view)) == hiddenViews.end())
        hiddenViews.emplace_back(view);
}

void OptionsWindow::RemoveAllPreviouslyVisible()
{
    hiddenViews.clear();
    focusView = nullptr;
}

void OptionsWindow::HideOthers(RKPane& top)
{
    RemoveAllPreviouslyVisible();
    // Hiding views can change the list of children, so the loop runs over a snapshot, whose
    // entries may have become null.
    const Snapshot all(top);
    for (std::size_t i = 0; i < all.GetSize(); ++i) {
        RKUIObject* view = all[i];
        if (!view || view == this || !view->IsVisible())
            continue;
        hiddenViews.emplace_back(view);
        // Asked before the view is hidden, since hiding can take the focus from it. Views that
        // were hidden already are not recorded and so stay hidden when the menu closes.
        if (view->HasFocus())
            focusView = view;
        view->SetNotVisible();
    }
}

// What was sent to the views reaches them before they are hidden.
void OptionsWindow::SetVisible(bool update)
{
    const ObjectInUse inUse(this);
    g_kEventManager.ProcessEvents();
    PyEmbed_CallFunction(MENU, "SetVisible", this, std::int32_t{update});
    TopWindow* top = TopWindow::GetTopWindow();
    if (top)
        HideOthers(*top);
    MainWindow::SetVisible(update);
    if (top)
        top->MoveToFront(this);
}

void OptionsWindow::SetNotVisible(bool update)
{
    const ObjectInUse inUse(this);
    PyEmbed_CallFunction(MENU, "SetNotVisible", this, std::int32_t{update});
    MainWindow::SetNotVisible(update);
    TopWindow* top = TopWindow::GetTopWindow();
    if (!top)
        return;
    // The list is emptied before the first view is shown, because a view that becomes visible may
    // change hiddenViews, which would upset a loop over it.
    const std::vector<ObjRef<RKUIObject>> views = std::exchange(hiddenViews, {});
    for (const ObjRef<RKUIObject>& view : views)
        if (view)
            view->SetVisible();
    // The focus comes after the views, when its target is visible again. If that view has been
    // deleted meanwhile, the focus is left alone.
    if (const ObjRef<RKUIObject> focused = std::exchange(focusView, {}); !focused.IsNone())
        top->SetFocus(focused);
    top->MoveToBack(this);
}

// A game is usually saved from the menu, and must come back with the views that the menu had hidden.
void OptionsWindow::Fields(Record& record)
{
    // The order of these fields is part of the saved game, so saving and loading have to go
    // through them alike.
    MainWindow::Fields(record);
    record.List(hiddenViews, [&record](ObjRef<RKUIObject>& view) { record.Ref(view); }, sizeof(std::int32_t));
    record.Ref(focusView);
}

// -- Event handlers ---------------------------------------------------------------------------------------------------

void OptionsWindow::KeyboardHandler(RKEvent* event)
{
    // A key that was already handled stops here, as does an event of another type.
    if (const auto* key = Cast<RKIEvent>(event); key && !key->EventHandled())
        CallNextHandler(event);
}

// Its text names the game's module. A game that runs ends first and then sends the event once more. Of several requests
// meanwhile, the last one counts.
void OptionsWindow::NewGameHandler(RKEvent* event)
{
    const auto* name = Cast<RKStringEvent>(event);
    if (!name)
        return;
    // If A is requested while a game runs, A is kept and the game is told to end. If B is
    // requested before it has ended, B's name is written into A's event. When that event returns,
    // no game is running and B starts.
    if (Game* running = Game::GetCurrentGame()) {
        if (nextGame)
            return nextGame->SetValue(name->GetValue());
        nextGame = name;
        return running->Terminate(event);
    }
    // Forgotten now, so that a request during the new game counts as a first one again.
    nextGame = nullptr;
    g_kVeldanModule.TerminateNetwork();
    PyEmbed_CallFunction("AI.Setup", "GameInit");
    Game::Create(name->GetValue().GetCString().c_str());
}

// To the lobby.
void OptionsWindow::NewMultiplayerGameHandler(RKEvent* event)
{
    // The event is handed to the ending game, as for a new game, and the lobby opens when it comes
    // back.
    if (Game* running = Game::GetCurrentGame())
        return running->Terminate(event);
    TopWindow* top = TopWindow::GetTopWindow();
    MainWindow* lobby = top ? top->FindMainWindow(MWT_MULTIPLAYER) : nullptr;
    if (!lobby)
        return;
    // Closing the menu restores the earlier views and their focus, so the lobby can be brought to
    // the front only afterwards.
    SetNotVisible();
    top->MoveToFront(lobby);
}

void OptionsWindow::AskToQuit()
{
    ModalDialogWindow* dialog = ModalDialogWindow::Find();
    // A missing setting counts as yes; only a stored 0 turns the question off. Without a dialog
    // window there is nothing to ask with, and the program quits directly.
    const bool wantsQuestion = !g_kConfigMapping.HasValue("Annoyances", "Quit Game Confirmation") ||
                               g_kConfigMapping.GetIntValue("Annoyances", "Quit Game Confirmation") != 0;
    if (wantsQuestion && dialog)
        dialog->RunQuitDialog();
    else
        VeldanApp::GetApp()->Quit(); // after this frame, so the events still queued are handled
}

// The value 0 asks first. The request counts only while the menu or a dialog is in front.
void OptionsWindow::QuitHandler(RKEvent* event)
{
    // Acting on the request may delete this window, so the reference is tested before the event is
    // passed on.
    const ObjRef<OptionsWindow> self = this;
    const auto* request = Cast<RKIntEvent>(event);
    const ModalDialogWindow* dialog = ModalDialogWindow::Find();
    // Without a dialog window the request counts whatever is in front. GraphicsMenu sends the
    // value 1 when no renderer can be made, and that quits without a question.
    if (request && ((IsWindowActive() && IsCompletelyVisible()) || !dialog || dialog->IsWindowActive())) {
        if (request->GetValue() == 0)
            AskToQuit();
        else
            VeldanApp::GetApp()->Quit();
    }
    if (self)
        CallNextHandler(event);
}

ClassHandlers OptionsWindow::Handlers()
{
    return {
        On<&OptionsWindow::KeyboardHandler>(ET_KEYBOARD, "OptionsWindow::KeyboardHandler"),
        On<&OptionsWindow::NewGameHandler>(ET_NEW_GAME, "OptionsWindow::NewGameHandler"),
        On<&OptionsWindow::NewMultiplayerGameHandler>(ET_NEW_MULTIPLAYER_GAME,
                                                      "OptionsWindow::NewMultiplayerGameHandler"),
        On<&OptionsWindow::LoadGameHandler>(ET_LOAD_GAME, "OptionsWindow::LoadGameHandler"),
        On<&OptionsWindow::SaveGameHandler>(ET_SAVE_GAME, "OptionsWindow::SaveGameHandler"),
        On<&OptionsWindow::QuitHandler>(ET_QUIT, "OptionsWindow::QuitHandler"),
    };
}
