/*
 * Checks the model tools by the properties of what they produce, not against stored results. A
 * shape function goes through SkinOf and Simplify to a mesh, then through Atlas and PaintSkin to
 * texels, with tests at several points on that path. Saved skins and a built animation are read
 * back through the engine's NiRawImageData and NiStream, and the animation is then played tick by
 * tick.
 */
#include "engine/animation/NiKeyframeController.h"
#include "engine/images/NiRawImageData.h"
#include "engine/objects/NiStream.h"
#include "engine/scene/NiAVObject.h"
#include "platform/files/Folder.h"
#include "tools/models/AnimationBuild.h"
#include "tools/models/Painter.h"
#include "tools/models/Parallel.h"
#include "tools/models/Simplify.h"
#include "tools/models/SkinFile.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

// A sponge: finer than the grid, so that all kinds of cells come up, the ones with touching corners too.
float Sponge(const NiPoint3& p)
{
    const float holes = std::sin(p.x * 2.7f + std::sin(p.y * 1.9f) * 2) +
                        std::sin(p.y * 3.1f + std::sin(p.z * 2.3f) * 2) +
                        std::sin(p.z * 2.9f + std::sin(p.x * 2.1f) * 2);
    // Negative is inside, so the larger value keeps what lies both in the ball of radius 9 and
    // outside the holes. `holes` stays within -3 to 3, at most 0.75 after scaling; at (10, 0, 0)
    // the ball's term is 1 and decides. The surface thus keeps a distance of 1 from the bounds.
    return std::max(p.Length() - 9, holes * 0.25f);
}

const BoundingBox spongeBounds{{-10, -10, -10}, {10, 10, 10}};

HullSource PaintedSponge()
{
    // The paint depends on place, `open`, `edge` and normal, so a deviation in these can show in
    // the texels. The first colour component runs from 0.05 at x = -9 to 0.95 at x = 9.
    return {
        .bounds = spongeBounds,
        .cell = 0.5f,
        .shade = 2,
        .shape = Sponge,
        .part = nullptr,
        .paint = [](const Surface& s) { return Paint{{s.place.x * 0.05f + 0.5f, s.open, s.edge}, 0.25f, s.normal.z}; },
        .levels = {{3000, 256}}};
}

TEST(ModelMaker, SkinsStayClosedThroughAllLevels)
{
    for (const float cell : {0.3f, 0.5f, 0.8f}) {
        Mesh mesh = SkinOf(Sponge, spongeBounds, cell);
        const Topology skin(mesh);
        EXPECT_GT(skin.triangles, 5000);
        EXPECT_TRUE(skin.IsClosed()) << cell << ": " << skin.Describe();
        // Each pass works on the result of the last and asks for a quarter of its triangles: 6000
        // would become 1500, 375 and 93. Equal shells mean that the number of separate pieces has
        // not changed.
        for (const int part : {4, 4, 4}) {
            mesh = Simplify(mesh, static_cast<int>(mesh.triangles.size()) / part, 1e30f);
            const Topology level(mesh);
            EXPECT_TRUE(level.IsClosed()) << level.Describe();
            EXPECT_EQ(level.shells, skin.shells);
        }
    }
}

TEST(ModelMaker, EdgesStaySharpAndFlatSidesNeedFewTriangles)
{
    const auto box = [](const NiPoint3& p) { return shape::Box(p, {1, 2, 3}); };
    // Twelve is the least that a box can have, two triangles for each of its six sides.
    const Mesh mesh = Simplify(SkinOf(box, {{-1.3f, -2.3f, -3.3f}, {1.4f, 2.4f, 3.4f}}, 0.23f), 12, 1e30f);
    EXPECT_EQ(mesh.triangles.size(), 12u);
    // Without the signs one comparison serves all corners: (-1, 2, -3) becomes (1, 2, 3).
    for (const NiPoint3& p : mesh.points)
        EXPECT_LT((NiPoint3(std::abs(p.x), std::abs(p.y), std::abs(p.z)) - NiPoint3(1, 2, 3)).Length(), 0.02f);
}

TEST(ModelMaker, NoTrianglesOverlapInTheAtlas)
{
    const Mesh mesh = Simplify(SkinOf(Sponge, spongeBounds, 0.5f), 3000, 1e30f);
    const Atlas atlas(mesh, 512);
    int foreign = 0;
    for (std::size_t t = 0; t < mesh.triangles.size(); ++t) {
        const NiPoint2 middle = (atlas.texture[t][0] + atlas.texture[t][1] + atlas.texture[t][2]) * (1 / 3.0f);
        // Has to end the test on failure, for the middle becomes an index next: (10.5, 2.7) is
        // texel 2 * 512 + 10 = 1034.
        ASSERT_TRUE(middle.x > 0 && middle.x < 512 && middle.y > 0 && middle.y < 512);
        const std::int32_t owner =
            atlas.owner[static_cast<std::size_t>(static_cast<int>(middle.y) * 512 + static_cast<int>(middle.x))];
        if (owner < 0 || owner == static_cast<std::int32_t>(t))
            continue;
        // Next to a shared edge the texel may be the neighbour's; farther off it would show a foreign place.
        const NiPoint3 own = atlas.PlaceAt(mesh, t, middle),
                       theirs = atlas.PlaceAt(mesh, static_cast<std::size_t>(owner), middle);
        // `scale` turns the distance between the two places into texels; up to 2 are allowed.
        foreign += (own - theirs).Length() * atlas.scale > 2;
    }
    EXPECT_EQ(foreign, 0);
}

TEST(ModelMaker, TexturesAreTheSameOnAnyNumberOfThreads)
{
    const HullSource sponge = PaintedSponge();
    std::vector<std::vector<Canvas::Texel>> pictures;
    // The mesh and atlas are rebuilt for each count, so a difference that arises before the
    // painting can show up too.
    for (const int threads : {1, 4}) {
        SetParallelThreads(threads);
        const Mesh mesh = Simplify(SkinOf(sponge.shape, sponge.bounds, sponge.cell), 3000, 1e30f);
        pictures.push_back(PaintSkin(mesh, Atlas(mesh, 256), sponge).texels);
    }
    SetParallelThreads(1);
    EXPECT_TRUE(pictures[0] == pictures[1]);
}

TEST(ModelMaker, SkinFilesReadBackInThreeSizes)
{
    const std::string folder = std::filesystem::temp_directory_path() / "model-maker-test/";
    Canvas canvas(256);
    // Row 7 changes its first value at each pixel, row 1 at every second one. Row 13 has runs of
    // 7, and as 256 = 36 * 7 + 4, the last one is cut short.
    for (int y = 0; y < 256; ++y)
        for (int x = 0; x < 256; ++x) // runs longer than a packet, single pixels, and rows that end inside a run
            canvas.At(x, y) = y % 3 == 0 ? Canvas::Texel{10, 20, 30, 40, 50}
                                         : Canvas::Texel{static_cast<std::uint8_t>(x / (y % 7 + 1)), 7, 9,
                                                         static_cast<std::uint8_t>(y), 3};
    ASSERT_TRUE(SaveSkin(canvas, Channels::COLOR_AND_GLOW, folder + "skin.tga") &&
                SaveSkin(canvas, Channels::GLOSS, folder + "gloss.tga"));
    // SaveSkin got plain names, but the files are found in a subfolder for each size. Low has a
    // quarter of the width, 256 / 4 = 64.
    const NiPointer<NiRawImageData> skin = NiRawImageData::Read(folder + "High/skin.tga"),
                                    gloss = NiRawImageData::Read(folder + "High/gloss.tga");
    const NiPointer<NiRawImageData> low = NiRawImageData::Read(folder + "Low/skin.tga");
    ASSERT_TRUE(skin && gloss && low);
    EXPECT_EQ(low->GetWidth(), 64);
    for (int y = 0; y < 256; ++y)
        for (int x = 0; x < 256; ++x) {
            const Canvas::Texel& t = canvas.At(x, y);
            const std::uint8_t* const pixel = skin->GetRow(y) + x * 4;
            ASSERT_TRUE(pixel[0] == t.r && pixel[1] == t.g && pixel[2] == t.b && pixel[3] == t.glow) << x << ", " << y;
            ASSERT_EQ(gloss->GetRow(y)[x * 4], t.gloss);
        }
    DeleteFolderTree(folder);
}

// The figure goes 60 forward; a foot that carries it stays where it is, and nothing jumps.
TEST(ModelMaker, WalkingFeetStandStill)
{
    const std::string file = std::filesystem::temp_directory_path() / "_model-maker-walk.NIF";
    ASSERT_TRUE(BuildAnimation(GAME_FOLDER "source/animations/_Enter.txt", file));
    NiStream stream;
    ASSERT_TRUE(stream.Load(file)) << stream.GetError();
    auto* const figure = NiDynamicCast<NiAVObject>(stream.GetObjectAt(0));
    // The lambda is handed to itself as `self` so that it can descend. A bone without keyframes is
    // left as it is, but its children are still visited.
    const auto start = [](const auto& self, NiAVObject& bone) -> void {
        if (auto* const keys = bone.FindController<NiKeyframeController>()) {
            // Clamped keys hold their last pose instead of beginning again, so the checks after
            // the loop see the end of the walk even if it is over before tick 180.
            keys->SetFlags(NiTimeController::CYCLE_CLAMP);
            keys->Start();
        }
        for (const NiPointer<NiAVObject>& child : bone.GetChildren())
            self(self, *child);
    };
    start(start, *figure);

    NiPoint3 before[2];
    for (int tick = 1; tick <= 180; ++tick) {
        // Steps of 1/32 second, 5.625 seconds in all. The world positions read below are brought
        // up to date here.
        figure->Update(static_cast<float>(tick) / 32);
        bool stands = false;
        for (const int foot : {0, 1}) {
            const NiPoint3 place =
                figure->GetObjectByName(foot ? "Bip01 R Foot" : "Bip01 L Foot")->GetWorld().translation;
            // The first tick has no earlier place to compare with; `before` is not filled until
            // its end.
            if (tick > 1) {
                EXPECT_LT((place - before[foot]).Length(), 6);
                // One foot that moves less than 0.6 along y is enough; the other may swing, but by
                // less than 6 in a tick.
                stands |= std::abs(place.y - before[foot].y) < 0.6f;
            }
            EXPECT_GT(place.z, 3);
            before[foot] = place;
        }
        EXPECT_TRUE(stands || tick == 1) << "both feet slide at " << tick;
    }
    EXPECT_NEAR(figure->GetWorld().translation.y, 180, 0.01f);
    EXPECT_NEAR(before[0].x, before[1].x, 2); // side by side, for he has turned
    std::filesystem::remove(file);
}

} // namespace
