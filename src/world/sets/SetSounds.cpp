#include "world/sets/SetSounds.h"

SetSounds SetSounds::silence;
SetSounds* SetSounds::current = &silence;
