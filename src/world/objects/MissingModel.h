#pragma once

#include "world/objects/ObjectClass.h"

#include <cstdio>

// For the records of objects that rebuild their models. A saved game whose model files have gone loads all the same,
// and says what is missing.
inline void ReportMissingModel(const ObjectClass& object, const char* file)
{
    const char* const name = object.GetName();
    std::fprintf(stderr, "%s is loaded without its model: %s cannot be read.\n", name ? name : object.GetClassName(),
                 file);
}
