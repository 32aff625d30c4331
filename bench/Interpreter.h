#pragma once

// The interpreter with all that scripts may call, once for all figures. `App` and `Appc` are imported in `__main__`.
void StartInterpreter();
