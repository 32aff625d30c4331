#pragma once

// What scripts may ask of the script host itself. Before the interpreter starts.
void AddHostFunctions();
