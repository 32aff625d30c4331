/*
 * Shows the script console over a backdrop and ties the pause of the game to its visibility: each
 * change from hidden to shown pauses, each change back resumes. Losing the focus hides the window,
 * so the game also goes on when another view takes over.
 */
#include "screens/ConsoleWindow.h"

#include "app/VeldanModule.h"
#include "ui/controls/RKIcon.h"
#include "ui/text/RKConsole.h"

ConsoleWindow::ConsoleWindow() : MainWindow(MWT_CONSOLE, 1, 0.5f)
{
    // The base version is named because nothing has been paused yet that the override could
    // resume.
    MainWindow::SetNotVisible();
    auto* console = new RKConsole;
    console->SetConsoleFont("Tahoma", 14);
    AddChild(console);
    auto* backdrop = new RKIcon("Console", 0);
    backdrop->Resize(GetWidth(), GetHeight());
    AddChild(backdrop);
}

RKConsole* ConsoleWindow::GetConsole() const
{
    for (std::int32_t i = 0; i < GetTrueNumChildren(); ++i)
        if (auto* console = Cast<RKConsole>(GetTrueNthChild(i)))
            return console;
    return nullptr;
}

// Whatever child is asked for, the focus goes to the first one, so the console has to stay in
// front of the backdrop in the order of children.
void ConsoleWindow::SetFocus(RKUIObject*, bool update) { MainWindow::SetFocus(GetFirstChild(), update); }

void ConsoleWindow::LostFocus(bool update)
{
    MainWindow::LostFocus(update);
    SetNotVisible(update);
    if (RKPane* top = GetParent())
        top->MoveToBack(this); // or it would be the next view when another one closes
}

void ConsoleWindow::Update(float)
{
    if (RKConsole* console = GetConsole())
        console->ShowOutput();
}

void ConsoleWindow::SetVisible(bool update)
{
    if (!IsVisible())
        g_kVeldanModule.Pause(true);
    MainWindow::SetVisible(update);
}

// Hiding it takes the focus away too, so this may run twice.
void ConsoleWindow::SetNotVisible(bool update)
{
    // This must be read before the base call hides the window; afterwards the game would stay
    // paused.
    const bool wasShown = IsVisible();
    MainWindow::SetNotVisible(update);
    if (wasShown)
        g_kVeldanModule.Pause(false);
}
