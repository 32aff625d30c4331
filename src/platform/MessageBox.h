#pragma once

#include <string>
#include <vector>

// Shows a text and waits for an answer: the number of the button that was pressed. -1 when the person closed it without
// one, or when it cannot be shown; the text then goes to stderr. The first button answers Enter, the last one Escape.
int ShowMessageBox(const std::string& title, const std::string& text, const std::vector<std::string>& buttons = {"OK"});

// Can a person read questions on the console and answer them there?
bool CanAskOnConsole();

// For the other programs of the desktop. False when there is none.
bool CopyToClipboard(const std::string& text);
