#pragma once

#include "engine/math/NiPoint3.h"
#include "framework/objects/ObjRef.h"

class ObjectClass;
class Record;

// An object to fire at, and the point on it to aim for.
struct TargetEntry {
    ObjRef<ObjectClass> object;
    NiPoint3 offset; // In the object's model space.

    // A null offset stands for the hull's damage point if the object is a ship, and otherwise for its origin. So does
    // one that is not finite.
    static TargetEntry Of(ObjectClass* object, const NiPoint3* offset);

    void Fields(Record& record);
};
