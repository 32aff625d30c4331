#pragma once

// Enters everything that scripts may call. Call it once, before the interpreter starts. The build generates its
// definition from the names of the *Bindings.cpp files; see src/CMakeLists.txt.
void AddAllBindings();
