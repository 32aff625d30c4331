#pragma once

#include <optional>
#include <string>
#include <string_view>

// Narrow texts are Latin-1 in the program, one byte a character; names on disk and sources of content are UTF-8.
std::string ToUtf8(std::string_view latin1);
// Nothing when the text holds characters beyond Latin-1, or is no UTF-8.
std::optional<std::string> FromUtf8(std::string_view utf8);
