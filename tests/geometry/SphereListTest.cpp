/*
 * Places four spheres along the x axis and checks the length a segment spends inside them, the
 * point where it enters, and the gap to another sphere.
 */
#include "geometry/SphereListShape.h"

#include <gtest/gtest.h>

namespace {

// Along the x axis they cover 20 to 40, and -10 to 15 with one sphere inside the two others.
SphereListShape MakeSpheres()
{
    SphereListShape spheres(4);
    for (const NiBound sphere : {NiBound{{30, 0, 0}, 10}, {{0, 0, 0}, 10}, {{10, 0, 0}, 5}, {{2, 0, 0}, 1}})
        spheres.AddSphere(sphere);
    return spheres;
}

TEST(SphereList, CountsEachPartOfASegmentOnceAndFindsWhereItEnters)
{
    constexpr float none = 999;
    constexpr struct {
        // The expected values follow from the covered stretches: -50 to 50 has 25 + 20 = 45
        // inside, with the overlap from 5 to 10 counted once. A segment that starts inside enters
        // at its start, even if it has no length.
        float from, to, inside, entry;
    } cases[] = {
        {-50, 50, 45, -10}, {50, -50, 45, 40},   {-5, 5, 10, -5},   {0, 18, 15, 0}, {18, 0, 15, 15},
        {16, 19, 0, none},  {-50, -20, 0, none}, {60, 45, 0, none}, {3, 3, 0, 3},   {17, 17, 0, none},
    };
    const SphereListShape spheres = MakeSpheres();
    for (const auto& [from, to, inside, entry] : cases) {
        SCOPED_TRACE(testing::Message() << from << " to " << to);
        const NiPoint3 start{from, 0, 0}, end{to, 0, 0};
        // Each unit inside adds 3 to the distance passed in, so the first case gives 100 + 135 =
        // 235. The 100 is fixed and need not match the segment's real length.
        EXPECT_NEAR(spheres.GetModifiedDistance(100, start, end), 100 + 3 * inside, 1e-3);
        EXPECT_NEAR(spheres.FindEntry(start, end).value_or(NiPoint3(none, 0, 0)).x, entry, 1e-3);
    }
}

TEST(SphereList, MeasuresTheGapToTheNearestSphere)
{
    const SphereListShape spheres = MakeSpheres();
    // The centres are 25 apart, which leaves 25 - 10 - 5 = 10. With a radius of 16 the result
    // would be -1, but an overlap reports 0.
    EXPECT_FLOAT_EQ(spheres.GetGap({{30, 25, 0}, 5}), 10);
    EXPECT_FALSE(spheres.Touches({{30, 25, 0}, 5}));
    EXPECT_EQ(spheres.GetGap({{30, 25, 0}, 16}), 0);
    EXPECT_TRUE(spheres.Touches({{30, 25, 0}, 16}));
}

} // namespace
