#pragma once

#include <optional>
#include <string>
#include <string_view>

// Values in the text of an .ini file:
//
//   [UI Preferences]
//   ;Window Width=640
//   Window Width=800
//
// Names are case-insensitive. Blanks around "=" belong to name and value, so "Window Width = 800" is another name. A
// value ends at a tab or at the end of its line, a section at the next one or at the first line that is neither a value
// nor a comment. Names are compared over the length that they have in the file: "Window" there matches every name that
// begins with it.
std::optional<std::string> GetIniValue(std::string_view text, std::string_view section, std::string_view name);

// Changes the value in the text, or adds it, and the section too; all the rest stays. False when it cannot be written
// so that it is read back: names and value have no line breaks or tabs.
bool SetIniValue(std::string& text, std::string_view section, std::string_view name, std::string_view value);
