#pragma once

#include <cstdint>

// Events, handlers and the interpreter, once for all figures that need them. `__main__.Hear` is a handler that does
// nothing.
void StartEvents();
// How often the script handler `__main__.Hear` has run since the last call.
std::int64_t TakeScriptHandlerCount();
