#include "world/sets/DepthSplit.h"

#include <gtest/gtest.h>

TEST(DepthSplit, BeginsWhereNearThingsEnd)
{
    struct Case {
        std::vector<DepthInterval> objects;
        float farthest, cut;
        bool isSplit;
    };
    const Case cases[] = {
        {{}, 0, 200, false},
        {{{10, 50}, {900, 1200}}, 1200, 50, true},
        {{{10, 150}, {160, 450}}, 450, 450, false},                         // the first gap is too near
        {{{10, 150}, {160, 350}}, 350, 200, false},                         // not deep enough for two pictures
        {{{10, 50}, {180, 300}, {290, 700}, {710, 5000}}, 5000, 700, true}, // what hangs together stays together
        {{{7000, 8000}}, 8000, 8000, false},
        {{{500, 600}, {7000, 8000}}, 8000, 600, true},
        {{{-30, 9000}, {100, 110}}, 9000, 9000, false}, // something reaches all the way
    };
    for (const Case& c : cases) {
        std::vector<DepthInterval> objects(c.objects.rbegin(), c.objects.rend()); // in any order
        const DepthSplit split = DepthSplit::Find(objects, 200);
        EXPECT_EQ(split.farthest, c.farthest);
        EXPECT_EQ(split.cut, c.cut) << c.farthest;
        EXPECT_EQ(split.isSplit, c.isSplit) << c.farthest;
    }
}
