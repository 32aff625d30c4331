#pragma once

#include "engine/math/NiPoint3.h"

class BaseObjectClass;
class SetClass;

// Whether a model of the set stands between the eye and the point. Backdrops do not count, nor does the surface on
// which the point itself lies.
bool IsLineOfSightBlocked(const SetClass& set, const NiPoint3& eye, const NiPoint3& point,
                          const BaseObjectClass* ignored = nullptr);
