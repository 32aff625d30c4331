#pragma once

// Tells the script room what scripts may call, room by room. Once, before the interpreter starts.
void AddAllBindings();
