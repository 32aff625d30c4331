/*
 * Shows a message box through SDL and returns the index of the pressed button. Without a visible
 * display, or if SDL fails, the message goes to stderr and the result is -1. Text is converted to
 * UTF-8 before SDL gets it, for the clipboard too.
 */
#include "platform/MessageBox.h"

#include "platform/Utf8.h"

#include <SDL.h>
#include <cstdio>
#include <string_view>
#include <unistd.h>

namespace message_box {

// Where nothing can be shown, SDL would look for a display of its own accord.
static bool HasDisplay()
{
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        return false;
    // The driver's name is known only while the video subsystem runs. SDL counts the starts, so
    // the matching quit leaves it on for others who use it.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    const bool isShown = driver != "offscreen" && driver != "dummy";
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return isShown;
}

} // namespace message_box

int ShowMessageBox(const std::string& title, const std::string& text, const std::vector<std::string>& buttons)
{
    // All names are stored before a row points into them, since a growing vector moves its
    // strings.
    std::vector<std::string> names;
    for (const std::string& button : buttons)
        names.push_back(ToUtf8(button));
    std::vector<SDL_MessageBoxButtonData> rows;
    for (int i = 0; i < static_cast<int>(names.size()); ++i)
        rows.push_back({0, i, names[static_cast<std::size_t>(i)].c_str()});
    // There must be at least one button. Of three, Escape presses 2 and Return presses 0; a single
    // one gets both flags.
    rows.back().flags |= SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT;
    rows.front().flags |= SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT;

    const std::string shownTitle = ToUtf8(title), shownText = ToUtf8(text);
    const SDL_MessageBoxData box{.flags = SDL_MESSAGEBOX_INFORMATION,
                                 .window = nullptr,
                                 .title = shownTitle.c_str(),
                                 .message = shownText.c_str(),
                                 .numbuttons = static_cast<int>(rows.size()),
                                 .buttons = rows.data(),
                                 .colorScheme = nullptr};
    int pressed = -1;
    if (message_box::HasDisplay() && SDL_ShowMessageBox(&box, &pressed) == 0)
        return pressed;
    std::fprintf(stderr, "%s: %s\n", shownTitle.c_str(), shownText.c_str());
    return -1;
}

// The question would go to stderr and the answer come from stdin, so both must be terminals.
bool CanAskOnConsole() { return isatty(STDIN_FILENO) && isatty(STDERR_FILENO); }

bool CopyToClipboard(const std::string& text)
{
    // SDL reaches the clipboard through its video subsystem, so without that the copy is refused.
    return SDL_WasInit(SDL_INIT_VIDEO) && SDL_SetClipboardText(ToUtf8(text).c_str()) == 0;
}
