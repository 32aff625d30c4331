/*
 * Gives `NiTriangles` its cloning, through the macro that other classes use too.
 */
#include "engine/NiTriangles.h"

#include "engine/NiCloneMap.h"

NI_CREATE_CLONE(NiTriangles)
