/*
 * Passes a failed assertion to a replaceable handler and returns its verdict. The default handler
 * logs the failure, copies a report to the clipboard and asks in a message box, minimising the
 * window meanwhile if that is switched on. The handler and the switch are shared by the whole
 * process.
 */
#include "framework/Assertion.h"

#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/MessageBox.h"
#include "platform/Window.h"
#include "platform/debug/DebugOutput.h"
#include "platform/files/Path.h"

#include <cstdlib>

namespace assertion {

static bool minimizes = false;

static int Ask(const std::string& module, const std::string& report)
{
    Window* window = minimizes ? Window::Current() : nullptr;
    if (window)
        window->Minimize();
    std::string text = "In Module \"" + module + "\"\n\n" + report +
                       "\nNote: All information about this assert is copied into the clipboard as well as into the "
                       "debuggers's log window if a debugger is present.";
    // The report has CR LF line ends for the clipboard; the box gets plain LF.
    std::erase(text, '\r');
    const int answer = ShowMessageBox("Assert failed!", text, {"Debug", "Ignore", "Ignore always", "Exit"});
    if (window)
        window->Restore();
    return answer;
}

static bool AskDeveloper(const char* expression, const char* message, const char* file, int line, bool& ignoreAlways)
{
    // In the order of the buttons in Ask, whose answer is the button's index: 2 is "Ignore
    // always".
    enum Answer { DEBUG, IGNORE, IGNORE_ALWAYS, EXIT };
    const char* said = message ? message : "";
    DebugOutput(Format("%s(%i) : Assertion ( %s ) failed...  %s\n", file, line, expression, said));
    // With a stepped clock the failure is only logged: no box may hold up the run.
    if (Clock::IsStepped())
        return true;
    const std::string module(FileNameOf(ExecutablePath()));
    const std::string report = Format("Application: %s\r\nFilename: %s (%d)\r\nExpression: %s\r\nMessage: %s\r\n",
                                      module.c_str(), file, line, expression, said);
    CopyToClipboard(report);
    const int answer = Ask(module, report);
    // Ends at once, without running static destructors or exit handlers.
    if (answer == EXIT)
        std::_Exit(0);
    ignoreAlways = ignoreAlways || answer == IGNORE_ALWAYS;
    // An answer outside the four, such as -1, would count as "Debug".
    return answer != IGNORE && answer != IGNORE_ALWAYS;
}

static AssertHandler handler = AskDeveloper;

} // namespace assertion

bool AssertFailed(const char* expression, const char* message, const char* file, int line, bool& ignoreAlways)
{
    return assertion::handler(expression, message, file, line, ignoreAlways);
}

void SetAssertHandler(AssertHandler handler) { assertion::handler = handler ? handler : assertion::AskDeveloper; }
void SetAssertMinimize(bool on) { assertion::minimizes = on; }
