#pragma once

#include "engine/math/NiPoint3.h"

#include <vector>

class DamageableObject;

// The contacts of a pair and both bodies' motion at that moment. Each body responds from these values, not from what
// the other's response has changed.
class CollisionRecord {
public:
    enum Kind { COLLISION = 2 };
    struct Body {
        float mass = 1;
        NiPoint3 velocity, angularVelocity; // in the world
    };
    Body bodies[2]; // of the pair's first and second object

    void BeginTest(Kind kind, const DamageableObject& a, const DamageableObject& b); // ends an open one
    void AddPoint(const NiPoint3& point);                                            // of the world, to the open test
    bool EndTest(); // a test without points is dropped: false
    void Clear();

    // Where the two met; false when they did not.
    bool CollectPoints(std::vector<NiPoint3>& points, Kind kind, const DamageableObject& a,
                       const DamageableObject& b) const;

private:
    struct Test {
        Kind kind;
        const DamageableObject *a, *b;
        std::size_t firstPoint, pointCount;
    };
    std::vector<Test> tests;
    std::vector<NiPoint3> allPoints;
    bool isOpen = false; // the last test
};
