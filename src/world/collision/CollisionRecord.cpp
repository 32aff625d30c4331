/*
 * Collects contact points test by test: BeginTest opens a test, AddPoint fills it, and EndTest
 * keeps it only if it has points. The tests share one point array, in which each knows its first
 * index and its count, so only the last test can grow.
 */
#include "world/collision/CollisionRecord.h"

void CollisionRecord::BeginTest(Kind kind, const DamageableObject& a, const DamageableObject& b)
{
    EndTest();
    tests.push_back({kind, &a, &b, allPoints.size(), 0});
    isOpen = true;
}

void CollisionRecord::AddPoint(const NiPoint3& point)
{
    if (!isOpen)
        return;
    allPoints.push_back(point);
    ++tests.back().pointCount;
}

bool CollisionRecord::EndTest()
{
    if (!isOpen)
        return false;
    isOpen = false;
    if (tests.back().pointCount > 0)
        return true;
    tests.pop_back();
    return false;
}

void CollisionRecord::Clear()
{
    tests.clear();
    allPoints.clear();
    isOpen = false;
}

// The newest first.
bool CollisionRecord::CollectPoints(std::vector<NiPoint3>& points, Kind kind, const DamageableObject& a,
                                    const DamageableObject& b) const
{
    // The pair matches in either order. Points are appended backwards: a test with firstPoint 3
    // and pointCount 2 gives index 4, then 3.
    for (auto test = tests.rbegin(); test != tests.rend(); ++test) {
        const bool isTheirs = (test->a == &a && test->b == &b) || (test->a == &b && test->b == &a);
        if (test->kind == kind && isTheirs)
            for (std::size_t i = test->pointCount; i-- > 0;)
                points.push_back(allPoints[test->firstPoint + i]);
    }
    return !points.empty();
}
