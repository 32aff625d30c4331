/*
 * Turns hulls into voxels, sends some through a cache file, and asks whether points lie inside.
 * The loader has to be registered before a stream can read the voxel data back, so the fixture
 * does that first. Other tests cover double-sided sheets, grids that cannot be built, and cache
 * files with altered bytes, which must either be refused or survive normal use.
 */
#include "engine/objects/NiStream.h"
#include "geometry/damage/VoxelDamageState.h"
#include "geometry/voxels/NiBinaryVoxelExtraData.h"
#include "geometry/voxels/Voxelizer.h"
#include "platform/files/File.h"
#include "tests/geometry/DumbbellHull.h"
#include "tests/geometry/RoundHull.h"
#include "tests/platform/TestFolder.h"

#include <gtest/gtest.h>

namespace {

class Voxels : public testing::Test {
protected:
    Voxels() { NiBinaryVoxelExtraData::RegisterLoader(); }

    // The stream ends with this function; the returned pointer keeps the data alive. A file that
    // yields nothing usable gives a null pointer, which the callers test for.
    static NiPointer<NiBinaryVoxelData> Read(const char* file, float voxelSize)
    {
        NiStream stream;
        stream.Load(file);
        return NiBinaryVoxelExtraData::Find(NiDynamicCast<NiAVObject>(stream.GetObjectAt(0)), voxelSize);
    }

    const TestFolder folder;
};

// The fine hull has more tree nodes than 16 bits can number. Each hull is tested as it comes back from its cache file.
TEST_F(Voxels, KnowInsideFromOutside)
{
    constexpr float size = 0.5f;
    for (const int rows : {12, 250}) {
        NiBinaryVoxelExtraData::WriteCacheFile(*Voxelizer::Voxelize(*MakeRoundHull(rows, 120), size, ""), "a.nif");
        const NiPointer<NiBinaryVoxelData> data = Read("a.nif", size);
        ASSERT_TRUE(data);
        const VoxelDamageState hull(*data, 1);
        // The value is 1 on the ideal egg, less inside and more outside.
        const auto depth = [](const NiPoint3& p) { return p.x * p.x / 9 + p.y * p.y / 100 + p.z * p.z / 9; };
        int wrong = 0;
        const VoxelGrid samples{{41, 130, 41}, 0.17f, {-3.5f, -11, -3.5f}};
        samples.GetBox().ForEach([&](Voxel sample) {
            const NiPoint3 p = samples.GetCorner(sample);
            // Points close to the surface are skipped because the mesh has flat faces. With 12
            // rows the middle of a face dips to about 0.982, well within the margin of 0.05.
            wrong += std::abs(depth(p) - 1) > 0.05f && hull.TestPoint(p) != (depth(p) < 1);
        });
        EXPECT_EQ(wrong, 0) << rows;

        NiBinaryVoxelExtraData::WriteCacheFile(*data, "b.nif");
        // Writing what was read must give the same bytes, so nothing is lost or reordered on the
        // way.
        EXPECT_TRUE(ReadFile("a.nif") == ReadFile("b.nif"));
    }
}

TEST_F(Voxels, WallsOnVoxelBordersEncloseTheirBlock)
{
    const VoxelDamageState hull(*Voxelizer::Voxelize(*MakeDumbbellHull(), 4, ""), 1);
    // The bow block reaches 20 to each side, exactly five voxels of 4. Points 0.1 inside and 0.1
    // outside must still fall on the right sides.
    for (const float across : {-19.9f, 0.0f, 19.9f})
        EXPECT_TRUE(hull.TestPoint({across, 50, 0}) && hull.TestPoint({0, 50, across})) << across;
    for (const float across : {-20.1f, 20.1f})
        EXPECT_FALSE(hull.TestPoint({across, 50, 0}) || hull.TestPoint({0, 50, across})) << across;
}

TEST_F(Voxels, DoubleSidedSheetsAreReportedAndLeftOut)
{
    const NiPointer<NiNode> model = MakeDumbbellHull();
    // The two triangles use the same corners in opposite order, so they are one sheet seen from
    // both sides. The shift puts it at x = 24, clear of the neck.
    const NiPointer<NiTriShape> fin =
        new NiTriShape({.vertices = {{20, 0, 0}, {20, 1, 0}, {20, 0, 1}}}, {{{0, 1, 2}}, {{0, 2, 1}}});
    fin->SetTranslation({4, 6, 0});
    fin->SetName("Fin");
    model->AttachChild(fin);
    // The number fits the dumbbell alone, with its walls' voxels included: 13³ for the cube, 5 x 5
    // x 7 for the neck between the blocks, and 9³ for the bow.
    EXPECT_EQ(Voxelizer::Voxelize(*model, 5, "ship.nif")->GetVoxelCount(), 3101);
    EXPECT_EQ(ReadFile("ship_VoxelizerDebug.txt"), "1 double sided triangle(s) detected in Fin.\n");
}

TEST_F(Voxels, NoGridIsLaidOverNothingOrTooFinely)
{
    EXPECT_FALSE(Voxelizer::Voxelize(*NiPointer<NiNode>(new NiNode), 1, ""));
    // A size of 0.1 would need 600 x 1400 x 600 voxels, about 504 million. The tiny size would
    // give counts beyond any integer type.
    for (const float size : {0.1f, 1e-30f})
        EXPECT_FALSE(Voxelizer::Voxelize(*MakeDumbbellHull(), size, ""));
}

// Whatever the stream accepts must be safe to use. Small numbers also make nodes their own descendants.
TEST_F(Voxels, DamagedCachesAreRefusedOrHarmless)
{
    constexpr float size = 25;
    NiBinaryVoxelExtraData::WriteCacheFile(*Voxelizer::Voxelize(*MakeDumbbellHull(), size, ""), "good.nif");
    const std::string good = *ReadFile("good.nif");
    int refused = 0;
    for (std::size_t i = 0; i < good.size(); i += 3) {
        std::string bad = good;
        // The step of 3 is odd, so even and odd places alternate: one byte has all its bits
        // flipped, the next is raised by one. Small changes are more likely to pass the checks and
        // reach the code below.
        bad[i] = static_cast<char>(i % 2 ? bad[i] + 1 : ~bad[i]);
        ReplaceFile("bad.nif", bad);
        const NiPointer<NiBinaryVoxelData> data = Read("bad.nif", size);
        refused += !data;
        if (!data)
            continue;
        VoxelDamageState hull(*data, 1);
        hull.SetMeshEnabled(true);
        hull.SetPiecesEnabled(true);
        hull.AddDamageVolume({{0, 10, 0}, 40, 10});
        hull.ApplyPendingDamage();
        hull.FindPieces();
        data->GetGrid().GetBox().ForEach([&](Voxel voxel) { hull.TestPoint(data->GetGrid().GetCenter(voxel)); });
    }
    // About a third of the bytes are tried, so more than a sixth of the size means that over half
    // the altered files were refused.
    EXPECT_GT(refused, std::ssize(good) / 6);
}

} // namespace
