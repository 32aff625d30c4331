/*
 * Gives NiTriangles its CreateClone, built on the default constructor and CopyMembers.
 */
#include "engine/meshes/NiTriangles.h"

#include "engine/objects/NiCloneMap.h"

NI_CREATE_CLONE(NiTriangles)
