#pragma once

#include "engine/math/NiPoint3.h"

#include <cstdint>
#include <vector>

class CollisionRecord;
class DamageableObject;
class HullVolume;
class NiTriShape;
class OBBModel;

// The narrow phase of collision detection: one of the two objects, with its collision model and the precision of the
// test.
struct CollisionParticipant {
    const DamageableObject& object;
    const OBBModel& model;
    const HullVolume* hull; // null: nothing can lie inside
    std::int32_t treeDepth; // 0: its vertices probe the other hull; else its triangles, found that deep in its trees

    // Looks for points of the smaller object inside the larger one and enters them into the record. False: they don't
    // touch.
    bool TestAgainst(const CollisionParticipant& other, CollisionRecord& record) const;

    // Shows in the rendered set, until it is switched off, where the tests look.
    static void DisplayCollisionTests(bool on);

private:
    // These test points of this object against the hull of the target.
    void TestVertices(const CollisionParticipant& target, CollisionRecord& record) const;
    void TestTriangles(const CollisionParticipant& target, CollisionRecord& record) const;
    bool TestTriangle(const CollisionParticipant& target, const NiTriShape& shape, const NiPoint3& p, const NiPoint3& q,
                      const NiPoint3& r, CollisionRecord& record) const;
    bool TestContactPoint(const CollisionParticipant& target, const NiPoint3& point, CollisionRecord& record) const;
};
