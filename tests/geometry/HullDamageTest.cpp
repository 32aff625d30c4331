/*
 * Blows holes into a dumbbell-shaped hull and looks at the result in two ways: by rays against the
 * visible model, and by segments against the collision model. The fixture builds the hull, its
 * voxels and the damage geometry together, and its hit routine carries a volume through to fresh
 * meshes and a list of pieces. One test leaves out the step that applies damage, and another
 * checks the marching cubes table by itself.
 */
#include "geometry/damage/HullDamageGeometry.h"
#include "geometry/damage/MarchingCubes.h"
#include "geometry/voxels/Voxelizer.h"
#include "tests/geometry/DumbbellHull.h"

#include <gtest/gtest.h>

namespace {

const MetaVolume THROUGH_THE_NECK({0, 10, 0}, 20, 50);

// The root is declared before the geometry because the geometry's initialiser already reads it;
// members are built in order of declaration, so swapping the two would hand over an empty pointer.
struct Dumbbell {
    explicit Dumbbell(float voxelSize = 5, bool hasOpenHoles = true, float subdivisionLength = 4)
        : geometry(*root, new OBBModel(root, 8), Voxelizer::Voxelize(*root, voxelSize, ""),
                   {subdivisionLength, 15, 30, new NiImage("rim.tga")})
    {
        geometry.SetSwitches({true, hasOpenHoles, true});
    }
    std::vector<DamagePiece> Hit(const MetaVolume& volume)
    {
        geometry.AddDamageVolume(volume);
        geometry.ApplyPendingDamage();
        geometry.UpdateVisibleMesh();
        return geometry.FindPieces();
    }
    bool IsPicked(const NiPoint3& start, const NiPoint3& offset)
    {
        NiPick pick;
        return geometry.GetOBBModel()->PickSegment(start, offset, pick);
    }

    const NiPointer<NiNode> root = MakeDumbbellHull();
    HullDamageGeometry geometry;
};

// How many rays toward points around the centre meet nothing opaque. Rims have gaps, so they do not count.
int CountViewsThrough(NiNode& model, const NiPoint3& center, float spread)
{
    // The rim is hidden only if it has an alpha property, and it stays hidden afterwards, so later
    // looks at the same model do not see it either.
    if (NiAVObject* const rim = model.GetObjectByName(DamageNodes::NAMES[DamageNodes::RIM]);
        rim && rim->GetProperty<NiAlphaProperty>())
        rim->SetHidden(true);
    int count = 0;
    for (int i = 0; i < 3000; ++i) {
        // Sines of the index spread the samples without a random generator, so each run tests the
        // same 3000 rays. Each component lies between -1 and 1.
        const auto wave = [i](float a, float b, float c) {
            const auto t = static_cast<float>(i);
            return NiPoint3(std::sin(a * t), std::sin(b * t + 1), std::sin(c * t + 2));
        };
        // The eye is set back 200 from the aimed point. The whole dumbbell is only 140 long, so
        // the ray starts outside and has to get through the near wall first.
        const NiPoint3 direction = wave(1.1f, 2.3f, 3.7f).Unitized();
        count += FindVisibleLayer(model, center + wave(0.7f, 1.9f, 5.3f) * spread - direction * 200, direction).empty();
    }
    return count;
}

TEST(HullDamage, MarchingCubesSeparateEachSetOfCorners)
{
    int casesBySize[5] = {};
    for (int corners = 0; corners < 256; ++corners) {
        const auto& triangles = MarchingCubes::GetTriangles(static_cast<std::uint8_t>(corners));
        // This must stop the test, since a larger size would index past the five counters below.
        ASSERT_LE(triangles.size(), 4u);
        ++casesBySize[triangles.size()];
        // Each triangle corner sits on a cube edge with one end in the set and the other outside.
        // The shift binds tighter than the mask: for corners = 1, corner 0 gives 1 and the others
        // give 0.
        for (const MarchingCubes::Triangle& triangle : triangles)
            for (const MarchingCubes::Edge& edge : triangle)
                EXPECT_NE(corners >> edge.corner & 1, corners >> edge.GetOtherCorner() & 1);
    }
    // The counts add up to 256. The two cases without triangles are the empty and the full set; a
    // single corner, or all but one, cuts three edges and needs one triangle, which makes 16.
    EXPECT_EQ(std::vector(casesBySize, casesBySize + 5), std::vector({2, 16, 62, 112, 64}));
}

TEST(HullDamage, NeitherHolesNorBrokenEndsLetOneSeeThrough)
{
    for (const auto& [voxelSize, hasOpenHoles] : {std::pair{5.0f, true}, {4.0f, true}, {5.0f, false}}) {
        SCOPED_TRACE(testing::Message() << voxelSize << ' ' << hasOpenHoles);
        Dumbbell hull(voxelSize, hasOpenHoles);
        hull.Hit({{30, -40, 0}, 14, 80});
        hull.Hit({{-30, -65, 30}, 16, 80});
        const std::vector<DamagePiece> parts = hull.Hit(THROUGH_THE_NECK);
        ASSERT_EQ(parts.size(), 2u);
        // The bow is cloned while the geometry still holds both parts, since the next call leaves
        // only the cube in it.
        const auto piece = hull.geometry.CloneForPiece(parts[1]);
        hull.geometry.RestrictToPiece(parts[0]);
        hull.geometry.UpdateVisibleMesh();

        EXPECT_EQ(CountViewsThrough(*hull.root, {0, -40, 0}, 15), 0);
        EXPECT_EQ(CountViewsThrough(piece->GetModelRoot(), {0, 50, 0}, 18), 0);
        // Each half must also be gone from the other's model: a ray straight down where the bow
        // was meets nothing in the hull, and one where the cube was meets nothing in the piece.
        EXPECT_EQ(FindVisibleLayer(*hull.root, {1, 50, 99}, {0, 0, -1}), "");
        EXPECT_EQ(FindVisibleLayer(piece->GetModelRoot(), {1, -40, 99}, {0, 0, -1}), "");
    }
}

TEST(HullDamage, ShotsPassOnlyWhereNothingIsLeft)
{
    for (const bool hasOpenHoles : {true, false}) {
        Dumbbell hull(5, hasOpenHoles);
        hull.Hit({{30, -40, 0}, 14, 80});
        NiPick pick;
        // The segment runs from x = 40 to x = 25 and so crosses the old face at 30, where the
        // blast has already been. It must still report a hit with that face's normal.
        ASSERT_TRUE(hull.geometry.GetOBBModel()->PickSegment({40, -40, 1}, {-15, 0, 0}, pick));
        EXPECT_EQ(pick.GetRecords().front().normal, NiPoint3::UNIT_X) << "it bursts where the skin was";

        hull.Hit({{0, 10, 0}, 22, 6000});
        // The segment crosses the full width at the middle of the neck, which the last hit has
        // wiped out. It gets through only when holes are open.
        EXPECT_EQ(hull.IsPicked({40, 10, 1}, {-80, 0, 0}), !hasOpenHoles);
    }
}

TEST(HullDamage, AMeshThatWouldOverflowKeepsItsLastShapes)
{
    Dumbbell hull(5, true, 0.1f);
    hull.Hit({{30, -40, 0}, 14, 80});
    const auto layerAt = [&hull](float x) { return FindVisibleLayer(*hull.root, {x, -40, 1}, {-x, 0, 0}); };
    EXPECT_EQ(layerAt(99), DamageNodes::NAMES[DamageNodes::INNER]);

    // These go in without the step that applies damage, so the mesh update meets four pending
    // volumes at once.
    for (const NiPoint3& center : {NiPoint3(-30, -40, 0), {0, -40, 30}, {0, -40, -30}, {0, -70, 0}})
        hull.geometry.AddDamageVolume({center, 14, 80});
    hull.geometry.UpdateVisibleMesh();
    EXPECT_EQ(layerAt(99), DamageNodes::NAMES[DamageNodes::INNER]);
    // The volume at x = -30 left no visible trace: this side still shows the original shape, while
    // the first hole on the other side remains.
    EXPECT_EQ(layerAt(-99), "Scene Root");
}

} // namespace
