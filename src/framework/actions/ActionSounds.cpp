/*
 * Starts with the silent instance, so Get has an object to return before Set is called.
 */
#include "framework/actions/ActionSounds.h"

ActionSounds ActionSounds::silence;
ActionSounds* ActionSounds::current = &silence;
