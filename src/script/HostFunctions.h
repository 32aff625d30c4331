#pragma once

// Enters the script host's own script functions. Call it before the interpreter starts.
void AddHostFunctions();
