#pragma once

#include <cstdint>
#include <string_view>

// The number that stands for a name where files and messages have no room for it: keys of text databases, event
// handlers, files that peers compare. Upper and lower case count; "" is 0. Different names may share a number ("Gov"
// and "Docherty" do), so whoever makes such a file looks for that.
std::uint32_t StringHash32(std::string_view text);
