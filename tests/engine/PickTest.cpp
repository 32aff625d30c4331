/*
 * Shoots lines through a small scene and compares the objects, distances and hit details that
 * NiPick reports. The fixture places named shapes along the x axis, so that each expected result
 * can be read as a list of names and distances. World positions come from Update, which has to run
 * after the scene changes and before a pick. Separate tests cover skinned shapes, the seams
 * between triangles and memory use.
 */
#include "engine/animation/NiSkinController.h"
#include "engine/meshes/NiLines.h"
#include "engine/meshes/NiParticles.h"
#include "engine/meshes/NiTriShape.h"
#include "engine/meshes/NiTriangles.h"
#include "engine/scene/NiBone.h"
#include "engine/scene/NiNode.h"
#include "engine/scene/NiPick.h"
#include "engine/scene/NiSwitchNode.h"
#include "platform/Format.h"
#include "tests/engine/Allocations.h"

#include <gtest/gtest.h>

#include <random>

namespace {

// A square of side 2 across the x axis, facing the origin; v grows downward, and the upper vertices' normals point up.
NiVertexArrays Square()
{
    // The normals differ between the lower and the upper pair, so a smoothed normal shows how high
    // the hit point lies.
    const NiPoint3 level(-1, 0, 0), up(0, 0, 1);
    return {.vertices = {{0, 1, -1}, {0, -1, -1}, {0, -1, 1}, {0, 1, 1}},
            .normals = {level, level, up, up},
            .textures = {{0, 1}, {1, 1}, {1, 0}, {0, 0}}};
}
// Both triangles share the diagonal from vertex 0 to vertex 2, where y + z = 0.
const std::vector<NiTriangle> SQUARE{{{0, 1, 2}}, {{0, 2, 3}}};

const NiPoint3 BESIDE(0, 0.5f, 0); // not on the edge between two triangles, which would both be hit

// The parent holds the object from here on; the returned plain pointer stays valid as long as it
// does.
template <class T> T* Put(NiNode& parent, T* object, const char* name, float x)
{
    object->SetName(name);
    object->SetTranslation({x, 0, 0});
    parent.AttachChild(object);
    return object;
}

class Pick : public testing::Test {
protected:
    Pick()
    {
        Put(*root, new NiTriShape(Square(), SQUARE), "far", 40);
        Put(*root, new NiTriShape(Square(), SQUARE), "near", 10);
        // Half a turn makes this square face away from the origin, which the cases with frontOnly
        // depend on.
        Put(*root, new NiTriShape(Square(), SQUARE), "turned", 20)->SetRotation(NiMatrix3::ZRotation(3.14159265f));
        const NiVertexArrays a = Square();
        NiVertexArrays loose;
        // NiTriangles takes no index list here, so the corners of both triangles are written out,
        // six in all.
        for (int i : {0, 1, 2, 0, 2, 3})
            loose.vertices.push_back(a.vertices[static_cast<std::size_t>(i)]);
        NiNode* large = Put(*root, new NiNode, "large", 30);
        // The square inside reaches from -4 to 4 instead of -1 to 1, so lines that miss the others
        // can still hit it.
        large->SetScale(4);
        Put(*large, new NiTriangles(loose), "loose", 0);
        NiNode* hidden = Put(*root, new NiNode, "hidden", 5);
        // At x = 5 this square would be the nearest hit if hidden branches were searched.
        hidden->SetHidden(true);
        Put(*hidden, new NiTriShape(Square(), SQUARE), "below hidden", 0);
        auto* const choice = Put(*root, new NiSwitchNode, "switch", 6);
        Put(*choice, new NiTriShape(Square(), SQUARE), "not selected", 0);
        Put(*choice, new NiTriShape(Square(), SQUARE), "selected", 90);
        // Selects the second child, which lies at 6 + 90 = 96. The first would be hit at 6.
        choice->SetIndex(1);
        Put(*root, new NiLines({{{0, 0, -1}, {0, 0, 1}}, {}, {}, {}}, {1, 0}), "line", 3);
        Put(*root, new NiParticles({{{0, 0, 0}}, {}, {}, {}}, 1), "particle", 4);
        root->Update(0);
    }

    // Rounds to three significant digits, so a distance of 9.443 reads 9.44.
    std::string Found(const NiPick& pick)
    {
        std::string found;
        for (const NiPickRecord& record : pick.GetRecords())
            found += Format("%s %.3g, ", record.object->GetName().c_str(), record.distance);
        return found;
    }

    NiPointer<NiNode> root = new NiNode;
};

TEST_F(Pick, FindsWhatTheLineMeets)
{
    struct Settings {
        NiPick::PickType type = NiPick::PICK_ALL;
        NiPick::SortType sort = NiPick::SORT_BY_DISTANCE;
        NiPick::Intersection intersection = NiPick::TRIANGLE_INTERSECT;
        bool frontOnly = false;
    };
    // Distances count in lengths of the direction: with a direction of length 20, the square at 10
    // is at 0.5. In "spheres" the line passes 1.3 above the centres; a square's sphere has the
    // radius sqrt(2), so the near one is met at 10 - sqrt(2 - 1.69) = 9.44. A line that starts
    // inside a sphere gets 0. Without sorting, the order is that in which the fixture attached the
    // shapes, and PICK_FIRST then yields "far".
    const struct {
        const char* what;
        NiPoint3 origin, direction;
        const char* found;
        Settings settings = {};
    } cases[] = {
        {"in lengths of the direction", BESIDE, {20, 0, 0}, "near 0.5, turned 1, loose 1.5, far 2, selected 4.8, "},
        {"from the middle", {15, 0.5f, 0}, {1, 0, 0}, "turned 5, loose 15, far 25, selected 81, "},
        {"only the scaled one is that wide", {0, 3, 2}, {1, 0, 0}, "loose 30, "},
        {"away", BESIDE, {-1, 0, 0}, ""},
        {"along a square", {10, -5, 0}, {0, 1, 0}, ""},
        {"no direction", BESIDE, {}, ""},
        {"front only", BESIDE, {1, 0, 0}, "near 10, loose 30, far 40, selected 96, ", {.frontOnly = true}},
        {"front only, from behind", {50, 0.5f, 0}, {-1, 0, 0}, "turned 30, ", {.frontOnly = true}},
        {"slot order",
         BESIDE,
         {1, 0, 0},
         "far 40, near 10, turned 20, loose 30, selected 96, ",
         {.sort = NiPick::NO_SORT}},
        {"nearest", BESIDE, {1, 0, 0}, "near 10, ", {.type = NiPick::PICK_FIRST}},
        {"any", BESIDE, {1, 0, 0}, "far 40, ", {.type = NiPick::PICK_FIRST, .sort = NiPick::NO_SORT}},
        {"spheres",
         {0, 0, 1.3f},
         {1, 0, 0},
         "near 9.44, turned 19.4, loose 24.5, far 39.4, selected 95.4, ",
         {.intersection = NiPick::BOUND_INTERSECT}},
        {"inside a sphere", {30, 0, 2}, {0, 1, 0}, "loose 0, ", {.intersection = NiPick::BOUND_INTERSECT}},
    };
    // One object serves all cases, so each pick must also clear away the records of the one
    // before.
    NiPick pick(root);
    for (const auto& c : cases) {
        pick.pickType = c.settings.type;
        pick.sortType = c.settings.sort;
        pick.intersection = c.settings.intersection;
        pick.frontOnly = c.settings.frontOnly;
        EXPECT_EQ(pick.PickObjects(c.origin, c.direction), *c.found != 0) << c.what;
        EXPECT_EQ(Found(pick), c.found) << c.what;
    }
}

TEST_F(Pick, RecordsDescribeTheHitPoint)
{
    root->SetTranslation({0, 0, 100});
    root->Update(0);
    // Starts at a single shape, yet the results must still include the root's shift by 100.
    NiPick pick(root->GetObjectByName("turned"));
    pick.returnTexture = true;
    // Picks anew on each call, so that settings changed in between take effect.
    const auto record = [&] {
        EXPECT_TRUE(pick.PickObjects({0, 0.5f, 100.25f}, {1, 0, 0}));
        return pick.GetRecords().at(0);
    };
    const auto isNear = [](const NiPoint3& a, const NiPoint3& b) { return (a - b).Length() < 1e-4f; };
    // Half a turn has the square look along +x, with its y to the right.
    EXPECT_TRUE(isNear(record().point, {20, 0.5f, 100.25f}));
    EXPECT_TRUE(isNear(record().normal, {1, 0, 0}));
    EXPECT_EQ(record().triangle, 0);
    // In the square's own axes the hit is at y = -0.5, z = 0.25. So u = (1 + 0.5) / 2 = 0.75 and v
    // = (1 - 0.25) / 2 = 0.375.
    EXPECT_NEAR(record().texture.x, 0.75f, 1e-4f);
    EXPECT_NEAR(record().texture.y, 0.375f, 1e-4f);
    pick.smoothNormal = true; // more than half the way up
    // The point lies (0.25 + 1) / 2 = 0.625 of the way up, which is the share of the upper normal;
    // the level one gets 0.375. The half turn reverses x.
    EXPECT_TRUE(isNear(record().normal, NiPoint3(0.375f, 0, 0.625f).Unitized()));
    pick.coordinates = NiPick::MODEL_COORDINATES;
    EXPECT_TRUE(isNear(record().point, {0, -0.5f, 0.25f}));
    EXPECT_TRUE(isNear(record().normal, NiPoint3(-0.375f, 0, 0.625f).Unitized()));
}

// Others add their hits and have all of them sorted together.
TEST_F(Pick, RecordsOfOthersAreSortedIn)
{
    NiPick pick(root);
    ASSERT_TRUE(pick.PickObjects(BESIDE, {1, 0, 0}));
    // Refers to a record inside the list, so it is filled in before sorting can move the records.
    NiPickRecord& own = pick.AddRecord();
    own.object = root;
    own.distance = 15;
    root->SetName("own");
    pick.SortRecords();
    EXPECT_EQ(Found(pick), "near 10, own 15, turned 20, loose 30, far 40, selected 96, ");
    // Sorting also applies the pick type: only the nearest record stays.
    pick.pickType = NiPick::PICK_FIRST;
    pick.SortRecords();
    EXPECT_EQ(Found(pick), "near 10, ");
}

// What is hit is the skin where its bones hold it, not the shape's own data.
TEST_F(Pick, SkinnedShapesAreHitWhereTheyAreDrawn)
{
    NiBone* const bone = Put(*root, new NiBone, "bone", 0);
    // Bone 0 carries all four vertices with full weight, so the square follows it completely.
    auto* const skin = new NiSkinController({{{}, {{0, 1}, {1, 1}, {2, 1}, {3, 1}}}});
    skin->SetBone(0, bone);
    auto* const shape = Put(*root, new NiTriShape(Square(), SQUARE), "skin", 0);
    skin->SetTarget(shape);
    NiPick pick(shape);
    // The line runs at y = 20.5, where the shape's own data, from -1 to 1, is out of reach. The
    // second place shows that the bounds follow the bone too.
    for (float place : {5.0f, 55.0f}) {
        bone->SetTranslation({place, 20, 0});
        root->Update(0);
        EXPECT_TRUE(pick.PickObjects({0, 20.5f, 0}, {1, 0, 0}));
        EXPECT_EQ(Found(pick), Format("skin %g, ", place));
    }
}

// A hull would leak if a line could pass between two triangles that share an edge or a corner.
TEST(PickEdges, NothingSlipsBetweenNeighbours)
{
    constexpr int SIDE = 12;
    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
    // The fixed seed repeats the same lines on every run with the same library.
    std::mt19937 random(7);
    const auto any = [&](float low, float high) { return std::uniform_real_distribution(low, high)(random); };
    for (int i = 0; i < SIDE * SIDE; ++i) {
        const auto column = static_cast<float>(i % SIDE), row = static_cast<float>(i / SIDE);
        arrays.vertices.push_back({any(-0.3f, 0.3f), column * 1.1f, row * 0.7f});
        // The last column and the last row start no cell, which leaves 11 * 11 * 2 = 242
        // triangles.
        if (i % SIDE == SIDE - 1 || i / SIDE == SIDE - 1)
            continue;
        const auto corner = [i](int step) { return static_cast<std::uint16_t>(i + step); };
        triangles.push_back({{corner(0), corner(1), corner(SIDE)}});
        triangles.push_back({{corner(1), corner(SIDE + 1), corner(SIDE)}});
    }
    // Copied before the arrays are moved into the shape, because the aiming below needs the
    // positions.
    const std::vector<NiPoint3> vertices = arrays.vertices;
    const NiPointer<NiTriShape> sheet = new NiTriShape(std::move(arrays), std::move(triangles));
    // An uneven scale and angle bring rounding into the transformed corners, where gaps would come
    // from.
    sheet->SetScale(3.7f);
    sheet->SetRotation(NiMatrix3::ZRotation(0.3f));
    sheet->Update(0);
    NiPick pick(sheet);
    pick.pickType = NiPick::PICK_FIRST;
    int missed = 0;
    for (int i = 0; i < 20000; ++i) {
        // Column and row both stay within 1 to 10, so the edge chosen next has a triangle on
        // either side. For i = 25 they are 6 and 3, which is vertex 42; i is odd, so the edge
        // leads to 43.
        const auto at = static_cast<std::size_t>((1 + i % (SIDE - 2)) + SIDE * (1 + i / SIDE % (SIDE - 2)));
        const NiPoint3 edge = vertices[at] + (vertices[at + (i & 1 ? 1 : SIDE)] - vertices[at]) * any(0, 1);
        const NiPoint3 from(any(-90, -20), any(-9, 9), any(-9, 9));
        // Aims from a random point in front exactly at the edge, so each pick has to hit.
        missed += !pick.PickObjects(from, sheet->GetWorld().Apply(edge) - from);
    }
    EXPECT_EQ(missed, 0);
}

TEST_F(Pick, AllocatesNothingOnceWarm)
{
    // Both objects are created anew in each round, so memory that is reused has to outlive them.
    const auto pickAll = [&] {
        NiPick all(root), nearest(root);
        nearest.pickType = NiPick::PICK_FIRST;
        return all.PickObjects(BESIDE, {1, 0, 0}) && nearest.PickObjects(BESIDE, {1, 0, 0});
    };
    // The first round may allocate; counting starts after it.
    EXPECT_TRUE(pickAll());
    const Allocations allocations;
    EXPECT_TRUE(pickAll());
    EXPECT_EQ(allocations.Count(), 0u);
}

} // namespace
