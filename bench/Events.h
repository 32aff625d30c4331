#pragma once

// Events, handlers and the interpreter, once for all figures that need them. `__main__.Hear` is a handler that does
// nothing.
void StartEvents();
