#pragma once

#include <sys/prctl.h>

// Huge pages halve the time of loading. But where memory is fragmented, the system needs up to a tenth of a second to
// make one, which a player would see. So they are on while a mission loads and off while it is played.
//
// The C library asks for them only if told to, as `tune_memory` in tools/setup/build.sh does.
inline void SetHugePagesEnabled(bool on) { prctl(PR_SET_THP_DISABLE, !on, 0, 0, 0); }
