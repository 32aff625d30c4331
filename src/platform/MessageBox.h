#pragma once

#include <string>
#include <vector>

// Shows a message box and returns the index of the pressed button. Returns -1 if the user closed it, or if it cannot be
// shown; the text then goes to stderr. Enter presses the first button, Escape the last.
int ShowMessageBox(const std::string& title, const std::string& text, const std::vector<std::string>& buttons = {"OK"});

// Whether a user can read questions on the terminal and answer them there.
bool CanAskOnConsole();

// False if there is no clipboard.
bool CopyToClipboard(const std::string& text);
