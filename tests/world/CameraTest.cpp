/*
 * Checks the camera itself apart from any particular view: the limits of its frustum, timed turns
 * and moves, and how it picks a mode. LookToward and MoveTo start a motion that later frames carry
 * out, or finish at once when given no time. The last test fills the camera's mode stack and its
 * table of replacements with modes that refuse to be used.
 */
#include "tests/world/WorldProgram.h"

#include <numbers>

namespace {

class Cameras : public WorldProgram {
protected:
    class Mode : public CameraMode {
        RK_CLASS(Mode, CameraMode, TYPE_OF_BASE)
        explicit Mode(const char* name) : CameraMode(0) { SetName(name); }
        // Never valid, so the camera has to look for a replacement when such a mode is on top.
        bool IsValid() const override { return false; }
    };

    static CameraObjectClass& MakeCamera(SetClass& set)
    {
        set.CreateCamera(0, 0, 0, 0, 0, 0, 1, "Eye");
        return *set.GetCamera("Eye");
    }
};

TEST_F(Cameras, KeepTheirNearPlaneOffTheEye)
{
    CameraObjectClass& camera = MakeCamera(AddSet("Harbour"));
    camera.SetFrustum(-1, 1, 1, -1, 0.01f, 2000);
    EXPECT_FLOAT_EQ(camera.GetNiFrustum().m_fNear, 0.2f);
    camera.SetNearAndFarDistance(0.01f, 500);
    EXPECT_FLOAT_EQ(camera.GetNiFrustum().m_fNear, 0.1f);
    // The top follows from the shape of the screen: 0.5 * 480 / 640 = 0.375.
    camera.SetFrustumValues(0.5f, 1, 2000); // on a screen of 640 x 480
    EXPECT_FLOAT_EQ(camera.GetNiFrustum().m_fTop, 0.375f);
}

TEST_F(Cameras, TurnTowardAViewAndArrive)
{
    constexpr float pi = std::numbers::pi_v<float>;
    SetClass& set = AddSet("Harbour");
    CameraObjectClass& camera = MakeCamera(set);
    ObjectClass* ship = Add(set, "Ship");
    RunFrame();
    for (const float shipTurn : {0.0f, 1.2f}) { // also one that hangs on a turned ship
        ship->SetAngleAxisRotation(shipTurn, 0, 0.6f, 0.8f);
        ship->AttachObject(&camera);
        ship->UpdateNodeOnly();
        // The third view is the exact opposite of the second, a half turn for which the two
        // directions alone give no axis.
        for (const NiPoint3& forward :
             {NiPoint3(0, 1, 0), NiPoint3(0, 0.6f, -0.8f), NiPoint3(0, -0.6f, 0.8f), NiPoint3(-1, 0, 0)}) {
            const NiPoint3 up = forward.Cross({0.8f, 0, 0.6f}).Unitized();
            camera.LookToward(forward, up, 1);
            RunFrame(0.5f);
            EXPECT_GT(camera.GetWorldForward().AngleTo(forward), 0.01f);
            RunFrame(0.6f);
            ExpectNear(forward, camera.GetWorldForward(), 1e-3f);
            ExpectNear(up, camera.GetWorldUp(), 1e-3f);
        }
    }
    camera.LookToward({0, 1, 0}, {0, 0, 1}, 0); // at once
    camera.LookToward({0, 1, 0}, {0, 1, 0}, 0); // no view at all: nothing happens
    RunFrame();
    ExpectNear({0, 1, 0}, camera.GetWorldForward());
    EXPECT_NEAR(camera.GetRotation().Determinant(), 1, 1e-4f);
    EXPECT_LT(camera.GetWorldUp().AngleTo({0, 0, 1}), pi / 1000);
}

TEST_F(Cameras, FollowAPathToItsEnd)
{
    CameraObjectClass& camera = MakeCamera(AddSet("Harbour"));
    RunFrame();
    camera.MoveTo({8, 0, 0}, 2);
    RunFrame(1);
    ExpectNear({4, 0, 0}, camera.GetTranslate());
    RunFrame(1.5f);
    ExpectNear({8, 0, 0}, camera.GetTranslate());
    EXPECT_FALSE(camera.HasPath());
    camera.MoveTo({1, 2, 3}, 0); // at once
    ExpectNear({1, 2, 3}, camera.GetTranslate());

    const NiPoint3 way[] = {{}, {10, 0, 0}};
    camera.StartPath(way, 2, true, nullptr);
    // The path takes 2 seconds and then starts over, so 0.5 of a second is left: 10 * 0.5 / 2 =
    // 2.5.
    RunFrame(2.5f);
    ExpectNear({2.5f, 0, 0}, camera.GetTranslate()); // goes round
}

TEST_F(Cameras, TakeAnotherModeForOneThatIsNotValid)
{
    CameraObjectClass& camera = MakeCamera(AddSet("Harbour"));
    CameraMode* const plain = camera.GetCurrentCameraMode();
    EXPECT_TRUE(plain && plain->IsActive());

    auto *lost = new Mode("Lost"), *gone = new Mode("Gone");
    camera.AddNamedCameraMode("Lost", lost);
    camera.AddNamedCameraMode("Gone", gone);
    auto* const steady = new CameraMode;
    camera.AddNamedCameraMode("Steady", steady);
    camera.AddModeHierarchy("Lost", "Gone");
    camera.AddModeHierarchy("Gone", "Steady");
    camera.PushCameraMode(lost);
    // With false the pushed mode comes back unchecked; without it the camera goes from Lost over
    // Gone to Steady.
    EXPECT_EQ(camera.GetCurrentCameraMode(false), lost);
    EXPECT_EQ(camera.GetCurrentCameraMode(), steady);
    EXPECT_TRUE(steady->IsActive() && !lost->IsActive());
    // Replaces the step from Gone to Steady, so the search comes back to where it began and has to
    // stop there.
    camera.AddModeHierarchy("Gone", "Lost"); // a circle of modes that are not valid
    EXPECT_EQ(camera.GetCurrentCameraMode(), lost);

    camera.PopCameraMode("Lost");
    EXPECT_EQ(camera.GetCurrentCameraMode(), plain);
    camera.PopCameraMode();
    EXPECT_EQ(camera.GetCurrentCameraMode(), nullptr);
    // A camera without a mode must still get through a frame.
    RunFrame();
}

} // namespace
