#pragma once

#include <cstdint>
#include <string_view>

// The 32-bit hash that stands for a name in files and messages: keys of text databases, event handlers, files that
// peers compare. It is case-sensitive, and "" is 0. Names can collide ("Gov" and "Docherty" do), so tools that write
// such files check for that.
std::uint32_t StringHash32(std::string_view text);
