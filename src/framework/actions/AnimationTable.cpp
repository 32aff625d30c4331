/*
 * Starts with the empty table, so lookups work before Set is called.
 */
#include "framework/actions/AnimationTable.h"

const AnimationTable AnimationTable::empty{};
const AnimationTable* AnimationTable::current = &empty;
