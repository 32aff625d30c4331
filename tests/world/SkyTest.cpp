/*
 * Checks the grids of backdrop spheres, the texture coordinates of stars under a zooming camera,
 * and a backdrop that is added while all backdrops are being deleted. Textures are written as
 * image files first, since the spheres take them by file name, and Rebuild has to run before
 * ShapeOf can look at a shape.
 */
#include "tests/platform/TestFolder.h"
#include "tests/world/WorldProgram.h"

#include "engine/images/NiRawImageData.h"
#include "engine/meshes/NiTriShape.h"
#include "framework/EventTypes.h"
#include "models/ImageManagerClass.h"
#include "platform/Format.h"
#include "world/scenery/StarSphere.h"

namespace {

class Sky : public WorldProgram {
protected:
    // The image manager is global and would keep the images for later tests. This body runs before
    // `folder` is destroyed.
    ~Sky() override { g_kImageManager.FreeAll(); }

    static std::string MakeTexture(int width, int height)
    {
        const std::string name = Format("%dx%d.png", width, height);
        NiRawImageData(NiRawImageData::FORMAT_RGB, width, height).WritePng(name);
        return name;
    }
    static NiTriShapeData& ShapeOf(const BackdropSphere& sphere)
    {
        return *static_cast<NiTriShape*>(sphere.GetNiObject())->GetData();
    }
    static void EndGame(RKEventHandlerObject*, RKEvent*) { Backdrop::DeleteAll(); }

    TestFolder folder;
};

TEST_F(Sky, IsAsFineAsItsTexture)
{
    struct Case {
        int width, height, triangles, columns, rows;
    };
    // 12 by 12 vertices make 11 * 11 * 2 = 242 triangles, within the 256 asked for; a texture
    // twice as wide gets fewer columns and more rows. Zero and negative targets give the smallest
    // grid, 2 by 2, and a huge one stops at 181 by 181.
    const Case cases[] = {{16, 16, 256, 12, 12}, {32, 16, 256, 6, 24},   {16, 16, 0, 2, 2},
                          {16, 16, -5, 2, 2},    {512, 1, 256, 2, 6304}, {16, 16, 100000000, 181, 181}};
    for (const Case& c : cases) {
        BackdropSphere sphere;
        sphere.SetTextureFileName(MakeTexture(c.width, c.height).c_str());
        sphere.SetTargetPolyCount(c.triangles);
        EXPECT_EQ(sphere.GetGridSize().columns, c.columns) << c.width << ' ' << c.triangles;
        EXPECT_EQ(sphere.GetGridSize().rows, c.rows) << c.width << ' ' << c.triangles;
        sphere.Rebuild();
        EXPECT_EQ(ShapeOf(sphere).GetVertexCount(), c.columns * c.rows);
    }
}

TEST_F(Sky, KeepsStarsSmallWhenOneZooms)
{
    StarSphere stars;
    stars.SetTextureFileName(MakeTexture(64, 64).c_str());
    stars.Rebuild();
    NiCamera camera;
    const auto widthAt = [&](float half) {
        camera.SetFrustum({-half, half, half, -half, 1, 1000});
        stars.UpdateForCamera(camera);
        // The last vertex of the first row tells how often the texture repeats across the sphere.
        return ShapeOf(stars).GetTextures()[static_cast<std::size_t>(stars.GetGridSize().columns) - 1].x;
    };
    const float wide = widthAt(0.4f);
    // atan(0.4) is 0.0606 of a full turn, times 64 pixels is 3.88, and 384 / 3.88 gives about 99
    // repeats. Half the width, 0.2, gives about 191, a little over 1.9 times as many.
    EXPECT_NEAR(wide, 0.6f * 640 / (std::atan(0.4f) / 6.2831853f * 64), 0.1f);
    const NiRevision uploaded = ShapeOf(stars).GetRevision();
    EXPECT_EQ(widthAt(0.401f), wide); // not worth a new upload
    EXPECT_EQ(ShapeOf(stars).GetRevision(), uploaded);
    EXPECT_GT(widthAt(0.2f), wide * 1.9f);
    // Going back must bring the earlier coordinates with their old revision, or two cameras that
    // alternate would cause an upload at each change.
    EXPECT_EQ(widthAt(0.4f), wide); // two cameras take turns
    EXPECT_EQ(ShapeOf(stars).GetRevision(), uploaded);
    stars.Rebuild();
    EXPECT_GT(widthAt(0.2f), wide * 1.9f);
}

TEST_F(Sky, OutlivesAGameThatEndsWhileItIsNamed)
{
    g_kEventManager.GetHandlers().Register<&Sky::EndGame>("end game");
    // Adding the backdrop names it, and this handler then deletes all backdrops in the middle of
    // AddBackdropToSet. The new one has to survive that and still be found.
    g_kEventManager.AddBroadcastHandler(ET_NAME_CHANGE, nullptr, "end game");
    SetClass& set = AddSet("Offing");
    EXPECT_TRUE(set.AddBackdropToSet(new StarSphere, "Stars"));
    EXPECT_NE(set.GetObject("Stars"), nullptr);
    g_kEventManager.RemoveBroadcastHandler(ET_NAME_CHANGE, nullptr, "end game");
}

} // namespace
