/*
 * Checks the bridge as the player sees it: alert lighting, flickering displays, the zooming and
 * shaking camera, and the static on the view screen. The fixture registers a bridge set, and
 * AddRoom builds a tiny model in memory and makes a room from it. Tests then call the room or
 * camera, advance the world with RunFrame and read the scene's own images, lights, materials and
 * frustum. The view screen test needs no set and updates its node directly.
 */
#include "tests/world/WorldProgram.h"

#include "bridge/BridgeObjectClass.h"
#include "bridge/BridgeSet.h"
#include "bridge/ViewScreenDisplayNode.h"
#include "bridge/ZoomCameraObjectClass.h"
#include "engine/images/NiRawImageData.h"
#include "engine/scene/NiLight.h"
#include "models/RKModelManager.h"

#include <algorithm>

namespace {

class BridgeRoom : public WorldProgram {
protected:
    BridgeRoom() { g_kSetManager.AddSet(&set, "bridge"); }
    ~BridgeRoom() override
    {
        // The objects in the set go before the models they were made from.
        set.DeleteMembersAtOnce();
        g_kModelManager.FreeAllModels();
    }

    // A model of one grey light map, and displays.
    BridgeObjectClass& AddRoom()
    {
        NiRawImageData pixels(NiRawImageData::FORMAT_RGB, 1, 1);
        std::fill_n(pixels.GetRow(0), 4, std::uint8_t{128});
        // Kept by the test as well, so that it can later be compared with the image the room
        // really uses.
        sharedImage = NiImage::Create(std::move(pixels));
        auto *walls = new NiNode, *displays = new NiNode;
        auto* maps = new NiMultiTextureProperty;
        maps->maps[NiMultiTextureProperty::DARK].image = sharedImage;
        // Find looks nodes up by these names, and the room's alerts and displays act on them.
        walls->SetName("Normal");
        walls->AttachProperty(maps);
        displays->SetName("VEXILs");
        displays->AttachProperty(new NiMaterialProperty);
        auto* model = new RKAnimNode;
        model->AttachChild(walls);
        model->AttachChild(displays);
        // The model must be registered under this name before a room can be created from it.
        g_kModelManager.AddModel(model, "Room");

        BridgeObjectClass* room = BridgeObjectClass::Create("Room");
        set.AddObjectToSet(room, "bridge");
        RunFrame();
        return *room;
    }
    template <class Property> static Property& Find(const BridgeObjectClass& room, const char* node)
    {
        // Nothing is checked on the way: the node must exist in the room's model and carry a
        // property of this type.
        return *room.GetNiObject()->GetObjectByName(node)->GetProperty<Property>();
    }

    ZoomCameraObjectClass& AddCamera()
    {
        ZoomCameraObjectClass* camera = ZoomCameraObjectClass::Create(1, 2, 3, 0, 0, -1, 0, "maincamera");
        set.AddCameraToSet(camera, "maincamera");
        RunFrame();
        return *camera;
    }
    // Doubles the right edge, which takes the frustum to be symmetric.
    static float GetWidth(const CameraObjectClass& camera) { return 2 * camera.GetNiFrustum().m_fRight; }

    BridgeSet& set = *new BridgeSet;
    NiPointer<NiImage> sharedImage;
};

TEST_F(BridgeRoom, AlertsRewriteOnlyTheRoomsOwnImages)
{
    BridgeObjectClass& room = AddRoom();
    // The reference is held across frames, so the alert has to show in the pixels of this same
    // image.
    const NiImage& own = *Find<NiMultiTextureProperty>(room, "Normal").maps[NiMultiTextureProperty::DARK].image;
    room.GoToYellowAllert();
    RunFrame(0.5f);
    EXPECT_EQ(own.GetPixels()[0], 128);
    room.GoToRedAllert();
    RunFrame(0.25f);
    EXPECT_EQ(own.GetPixels()[0], 95); // 255 * (128 / 255) ^ (1 / 0.7)
    RunFrame(0.25f);
    // The same formula with 0.4 in place of 0.7: 255 * (128 / 255) ^ 2.5 is 45.5, cut to 45. The
    // exponent's divisor thus falls by 0.3 in each quarter of a second.
    EXPECT_EQ(own.GetPixels()[0], 45);
    // Other users of the model's image must not see this room's alert.
    EXPECT_EQ(sharedImage->GetPixels()[0], 128);
}

TEST_F(BridgeRoom, TheAlertLightPulsesOnEverythingInTheSet)
{
    BridgeObjectClass& room = AddRoom();
    ASSERT_EQ(set.GetSceneRoot()->GetLights().size(), 1u);
    const NiLight& light = *set.GetSceneRoot()->GetLights().front();
    room.GoToYellowAllert();
    // This frame starts the pulse at its dark end. From there it peaks after 1.4 s and is dark
    // again after 2.8 s, so steps of 0.7 s meet it at 0.5, 1, 0.5 and 0.
    RunFrame();
    for (const float expected : {0.5f, 1.0f, 0.5f, 0.0f, 0.5f}) {
        RunFrame(0.7f);
        EXPECT_NEAR(light.GetDimmer(), expected, 1e-3f);
    }
    room.GoToGreenAllert();
    // Green switches the light off at once, without waiting for a frame.
    EXPECT_FALSE(light.IsOn());

    // Once out of the set, the room belongs to the caller. Its light must leave the scene with it.
    const std::unique_ptr<BaseObjectClass> removed(set.RemoveObjectFromSet("bridge"));
    EXPECT_TRUE(set.GetSceneRoot()->GetLights().empty());
}

TEST_F(BridgeRoom, DisplaysReturnFromAFlickerToWhatTheyWere)
{
    BridgeObjectClass& room = AddRoom();
    const NiColor& emissive = Find<NiMaterialProperty>(room, "VEXILs").emissive;
    room.TurnVEXILsOff();
    room.FlickerVEXILs(0.2f);
    RunFrame();
    // Had this call taken the flickering colour as the one to return to, the displays would not
    // end up black.
    room.FlickerVEXILs(0.2f); // only restarts the time
    RunFrame();
    EXPECT_GT(emissive.r, 0);
    RunFrame();
    EXPECT_EQ(emissive, NiColor::BLACK);

    room.FlickerVEXILs(2);
    // Switching the displays on ends the flicker early, though most of its 2 s are still left.
    room.TurnVEXILsOn();
    RunFrame();
    EXPECT_EQ(emissive, NiColor::WHITE);
}

TEST_F(BridgeRoom, AZoomReversesFromWhereItIs)
{
    ZoomCameraObjectClass& camera = AddCamera();
    camera.ToggleZoom(gameClock.gameTime);
    RunFrame(0.25f);
    // The width goes from 1 to 0.7 in one second, so a quarter of it takes off 0.075.
    EXPECT_FLOAT_EQ(GetWidth(camera), 0.925f);
    camera.ToggleZoom(gameClock.gameTime);
    RunFrame(0.125f);
    // Going back starts at 0.925 and not at the narrow end: an eighth of a second adds 0.0375.
    EXPECT_FLOAT_EQ(GetWidth(camera), 0.9625f);
    RunFrame(0.25f);
    // Another 0.075 would overshoot to 1.0375, so the width stops at 1.
    EXPECT_FLOAT_EQ(GetWidth(camera), 1);

    // With no zoom time the camera is at its goal in the same instant, and nothing may be divided
    // by that zero.
    camera.SetZoomTime(0);
    camera.ToggleZoom(gameClock.gameTime);
    camera.Update(gameClock.gameTime);
    EXPECT_FLOAT_EQ(GetWidth(camera), 0.7f);
}

TEST_F(BridgeRoom, AShakeJoltsTheCameraAndPutsItBack)
{
    ZoomCameraObjectClass& camera = AddCamera();
    const NiPoint3 home = camera.GetWorldLocation();
    camera.SetShake(4, 2);
    for (int frame = 0; frame < 14; ++frame) {
        const NiPoint3 before = camera.GetWorldLocation();
        RunFrame();
        // Measured from the resting place: jolts that started from the last shaken position would
        // wander away from it.
        EXPECT_NEAR((camera.GetWorldLocation() - home).Length(), 4, 1e-3f);
        EXPECT_NE(camera.GetWorldLocation(), before);
    }
    for (int frame = 0; frame < 3; ++frame)
        RunFrame();
    ExpectNear(home, camera.GetWorldLocation());
}

TEST(ViewScreenStatic, FlickersWithinItsRangeOverThePicture)
{
    const struct {
        // A highest value below the lowest is raised to it, so 0.8 and 0.5 give a steady 0.8.
        // Values outside 0 to 1 are cut to that range.
        float lowest, highest, expectedLowest, expectedHighest;
    } cases[] = {{0.2f, 0.9f, 0.2f, 0.9f}, {0.8f, 0.5f, 0.8f, 0.8f}, {-1, 7, 0, 1}};
    for (const auto& range : cases) {
        const NiPointer<ViewScreenDisplayNode> node = new ViewScreenDisplayNode;
        node->SetIsOn(true);
        node->SetStaticVariation(range.lowest, range.highest);
        node->SetStaticIsOn(true);
        EXPECT_FALSE(node->IsHidden());
        std::vector<float> alphas;
        // Enough frames for the extremes seen to come within 0.02 of the limits.
        for (int frame = 1; frame <= 500; ++frame) {
            node->Update(static_cast<float>(frame));
            alphas.push_back(node->GetProperty<NiMaterialProperty>()->alpha);
        }
        EXPECT_NEAR(std::ranges::min(alphas), range.expectedLowest, 0.02f);
        EXPECT_NEAR(std::ranges::max(alphas), range.expectedHighest, 0.02f);
        node->SetStaticIsOn(false);
        // The node is still switched on, but with the static gone it has nothing to show.
        EXPECT_TRUE(node->IsHidden());
    }
}

} // namespace
