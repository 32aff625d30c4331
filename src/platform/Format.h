#pragma once

#include <string>

// printf into a string, with the compiler's check of the arguments. Numbers use the C locale.
[[gnu::format(printf, 1, 2)]] std::string Format(const char* format, ...);
