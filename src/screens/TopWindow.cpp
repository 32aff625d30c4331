/*
 * Owns the main windows as children and finds them by their type number, so there is no separate
 * list of views to keep in step. Initialize and Update are passed on to each main window among the
 * children. Both constructors make the new object the current one, and the rest of the game
 * reaches it through GetTopWindow.
 */
#include "screens/TopWindow.h"

#include "framework/objects/Record.h"
#include "match/lobby/MultiplayerWindow.h"
#include "screens/ConsoleWindow.h"
#include "screens/OptionTexts.h"
#include "screens/OptionsWindow.h"
#include "screens/dialogs/ModalDialogWindow.h"
#include "script/PyEmbed.h"
#include "ui/controls/RKIcon.h"
#include "ui/text/RKParagraph.h"
#include "world/sets/SetManager.h"

TopWindow::TopWindow(std::int32_t id) : RKPane(id) { current = this; }

TopWindow::TopWindow() : RKPane(1, 1)
{
    current = this;
    InsertChild(LAST, new OptionsWindow, 0.225f, 0.175f, false);
    InsertChild(LAST, new ConsoleWindow, 0, 0, false);
    InsertChild(LAST, new MultiplayerWindow, 0, 0, false);
    InsertChild(LAST, new ModalDialogWindow, 0, 0, false);
}

TopWindow::~TopWindow()
{
    // A newer top window may have taken over already, and the end of the older one must not clear
    // it.
    if (current == this)
        current = nullptr;
}

MainWindow* TopWindow::FindMainWindow(std::int32_t type) const
{
    // Children that are not main windows are passed over, and of two windows with the same type
    // the first is returned.
    for (std::int32_t i = 0; i < GetTrueNumChildren(); ++i)
        if (auto* window = Cast<MainWindow>(GetTrueNthChild(i)); window && window->GetType() == type)
            return window;
    return nullptr;
}

bool TopWindow::IsWindowVisible(std::int32_t type) const
{
    const MainWindow* window = FindMainWindow(type);
    return window && window->IsVisible();
}

bool TopWindow::IsWindowActive(std::int32_t type) const
{
    const MainWindow* window = FindMainWindow(type);
    // Active means having the focus here, so a window can be visible without being active.
    return window && GetFocus() == window;
}

void TopWindow::Initialize()
{
    PyEmbed_CallFunction("TopWindow", "Initialize", this);
    // Taken after the script has run, so that windows which the script adds are initialized too.
    const Snapshot all(*this);
    for (std::size_t i = 0; i < all.GetSize(); ++i)
        if (auto* window = Cast<MainWindow>(all[i]))
            window->Initialize();
}

void TopWindow::Update(float time)
{
    // Works on a copy of the child list, because a window may add or remove children during its
    // update.
    const Snapshot all(*this);
    for (std::size_t i = 0; i < all.GetSize(); ++i)
        if (auto* window = Cast<MainWindow>(all[i]))
            window->Update(time);
}

SetClass* TopWindow::GetLastRenderedSet() const { return Cast<SetClass>(lastRenderedSet.Get()); }
void TopWindow::SetLastRenderedSet(const SetClass* set) { lastRenderedSet = set; }

void TopWindow::ToggleWireframe()
{
    if (SetClass* set = g_kSetManager.GetRenderedSet())
        set->SetWireframe(!set->IsWireframe());
}

void TopWindow::ShowBadConnectionText(bool show)
{
    // The reference itself tells whether the text is up, so repeated calls with the same value
    // neither add a second text nor delete twice.
    if (show == static_cast<bool>(badConnectionText))
        return;
    if (!show) {
        DeleteChild(badConnectionText);
        return;
    }
    auto* text = new RKParagraph(GetOptionText("Bad Connection"));
    // Set flush with the right edge: in a pane 1 wide, a text 0.2 wide starts at 0.8.
    AddChild(text, GetWidth() - text->GetWidth(), 0);
    badConnectionText = text;
}

void TopWindow::Fields(Record& record)
{
    RKPane::Fields(record);
    // Fills two places in the record that belong to no field. They must stay, or the values after
    // them would be read from the wrong position.
    bool reserved = false;
    record.Values(editMode, reserved, mouseWasLocked, optionsMenuDisabled, keyboardAllowed, mouseAllowed);
    record.Values(cutscene, transitionTime, timeLeft, barHeight);
    record.Ref(topBar);
    record.Ref(bottomBar);
    record.Ref(fadeIcon);
    record.Values(fadeEnd, fadeTarget);
    record.Values(reserved);
    record.Ref(lastRenderedSet);
    record.Ref(badConnectionText);
}
