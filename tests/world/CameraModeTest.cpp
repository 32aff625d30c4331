/*
 * Runs camera modes in a real set and checks where the camera ends up and which way it faces. Push
 * creates a mode by its type name, gives it a target and a source, pushes it on the shared camera
 * and runs one frame; the tests then change attributes, run further frames and compare positions
 * and directions. The expected lags and turns rest on a frame of an eighth of a second where no
 * other length is given.
 */
#include "tests/world/WorldProgram.h"

#include "framework/EventTypes.h"
#include "tests/engine/Allocations.h"
#include "world/cameras/PlaceByDirectionMode.h"
#include "world/placements/Waypoint.h"

#include <numbers>

namespace {

constexpr float PI = std::numbers::pi_v<float>;

// An object of a given radius, which stands in for a ship with sensors and for a nebula.
class Body : public ObjectClass {
public:
    NiBound GetWorldBound() const override { return {GetWorldLocation(), radius}; }
    bool IsPlayerShip() const override { return true; }
    bool IsObjectKnown(const ObjectClass&) const override { return knowsOthers; }

    float radius = 1;
    bool knowsOthers = true;
};

class Fog : public ObjectClass {
    RK_CLASS(Fog, ObjectClass, CT_NEBULA, ClassFlags{KEPT_IN_CLASS_LISTS})
    using ObjectClass::ObjectClass;
    std::optional<NiPoint3> FindLineEntry(const NiPoint3&, const NiPoint3&) const override
    {
        return GetWorldLocation();
    }
};

class CameraModes : public WorldProgram {
protected:
    CameraModes()
    {
        set.CreateCamera(0, -50, 0, 0, 0, 0, 1, "Eye");
        camera = set.GetCamera("Eye");
    }

    Body* AddBody(const char* name, const NiPoint3& position, float radius)
    {
        auto* const body = new Body;
        body->radius = radius;
        body->SetTranslate(position);
        set.AddObjectToSet(body, name);
        return body;
    }
    CameraMode& Push(const char* type, const ObjectClass* target, const ObjectClass* source = nullptr)
    {
        // Create returns null for an unknown type name, so type must be a registered one. A sweep
        // time of 0 brings the camera to its view without a glide.
        CameraMode& mode = *CameraMode::Create(type, camera);
        mode.SetAttrFloat("SweepTime", 0);
        mode.SetAttrIDObject("Target", target);
        mode.SetAttrIDObject("Source", source);
        camera->PushCameraMode(&mode);
        RunFrame();
        return mode;
    }
    void RunFrames(int count)
    {
        while (count-- > 0)
            RunFrame();
    }
    void ExpectView(const NiPoint3& position, const NiPoint3& lookPoint) const
    {
        ExpectNear(position, camera->GetWorldLocation(), 1e-3f);
        ExpectNear((lookPoint - position).Unitized(), camera->GetWorldForward(), 1e-3f);
    }

    SetClass& set = AddSet("Harbour");
    CameraObjectClass* camera;
};

TEST_F(CameraModes, ChaseZoomsAndOrbitsWithinItsLimits)
{
    CameraMode& chase = Push("Chase", AddBody("Ship", {}, 10));
    ExpectView(NiPoint3(0, -1, 0.1f).Unitized() * 40, {0, 0, 1});

    chase.SetAttrPoint("DefaultPosition", {0, -2, 0});
    ExpectNear({0, -40, 0}, camera->GetWorldLocation()); // without a frame in between
    // Distances count in radii of the target and start at 4. The values fit a factor of 1 - amount
    // / 2, held between 2 and 40: 4 * 0.5 = 2, then 1 is raised to 2, 2 * 2 = 4, 44 is cut to 40,
    // and 40 * 0.1 = 4.
    for (const auto& [amount, distance] : {std::pair(1.0f, 2.0f), {1, 2}, {-2, 4}, {-20, 40}, {1.8f, 4}}) {
        camera->Zoom(amount);
        EXPECT_NEAR(chase.GetAttrFloat("Distance"), distance, 1e-4f);
    }

    // A turn beyond the limit is dropped whole, not cut short, so the next one starts from level:
    // 40 * sin 30 = 20 in height.
    camera->Rotate(NiMatrix3::XRotation(PI * 80 / 180)); // too steep
    camera->Rotate(NiMatrix3::XRotation(PI / 6));
    RunFrame();
    ExpectNear({0, -40 * std::cos(PI / 6), 20}, camera->GetWorldLocation(), 1e-3f);

    chase.SetAttrFloat("Distance", 0.1f); // inside the hull: the camera backs off to radius + near plane
    RunFrame();
    EXPECT_NEAR(camera->GetWorldLocation().Length(), 11, 1e-3f);
}

TEST_F(CameraModes, LagFollowsItsAttributes)
{
    Body* const ship = AddBody("Ship", {}, 0.2f);
    CameraMode& chase = Push("Chase", ship);
    // 24 frames at a steady speed turn a lag in distance into one in time: 10 / 80 of a second is
    // one frame.
    const auto fly = [&] {
        for (int i = 0; i < 24; ++i) {
            ship->SetTranslate(ship->GetTranslate() + NiPoint3(0, 10, 0)); // 80 a second
            RunFrame();
        }
    };
    const auto lag = [&] { return ship->GetWorldLocation().y - chase.GetLaggedPosition(*ship).y; };
    fly();
    EXPECT_NEAR(lag(), 10, 1e-2f);
    ship->radius = 10; // its lag is longer than the history
    EXPECT_NEAR(lag(), 80 * 2.293578f, 1e-2f);
    chase.SetAttrFloat("MaxLagDist", 2);
    EXPECT_NEAR(lag(), 1.993f, 1e-3f);
    chase.SetAttrFloat("LagPos", 0);
    EXPECT_EQ(lag(), 0);

    const Allocations allocations;
    fly();
    EXPECT_EQ(allocations.Count(), 0u);
}

TEST_F(CameraModes, TargetStepsAsideForATargetOverheadAndGlidesToANewOffset)
{
    Body *ship = AddBody("Ship", {}, 1), *raider = AddBody("Raider", {0, 100, 0}, 1);
    CameraMode& mode = Push("Target", raider, ship);
    const NiPoint3 behind = NiPoint3(0, -7.95f, 0.95f).Unitized() * 4;
    ExpectView(behind, {0, 10, 0});

    // The glide lasts a second. Halfway, 20 of the offset is left, so the aim is at 100 - 20 = 80
    // and the look point, a tenth of the way, at 8.
    mode.SetAttrPoint("BetweenPositionStart", {0, -40, 0});
    mode.SetAttrFloat("BetweenTimeStart", gameClock.gameTime);
    RunFrame(0.5f);
    ExpectView(behind, {0, 8, 0});
    RunFrame(0.5f);
    ExpectView(behind, {0, 10, 0});
    EXPECT_EQ(mode.GetAttrFloat("BetweenTimeStart"), -1);

    // Set before the target, since changing the target lays the path. Ten frames are 1.25 seconds,
    // longer than the sweep. A target straight overhead leaves no room for an upward offset, so
    // the camera shifts along x.
    mode.SetAttrFloat("SweepTime", 1);
    mode.SetAttrIDObject("Target", AddBody("Kite", {0, 0, 100}, 1));
    EXPECT_TRUE(camera->HasPath());
    RunFrames(10);
    ExpectView(NiPoint3(1, 0, -7.95f).Unitized() * 4, {0, 0, 10});
}

TEST_F(CameraModes, UpVectorTurnsNoFasterThanItsLimit)
{
    Body* const ship = AddBody("Ship", {}, 1);
    CameraMode& chase = Push("Chase", ship);
    chase.SetAttrPoint("DefaultPosition", {0, -1, 0});
    chase.SetAttrPoint("ViewTargetOffset", {});
    // 0.8 a second is 0.1 a frame: five frames make half of the 1 radian, and eleven are more than
    // enough. The ship turns about the line of sight, so the view direction stays.
    chase.SetAttrFloat("MaxUpAngleChange", 0.8f);
    RunFrames(2);
    ship->SetAngleAxisRotation(1, 0, 1, 0);
    RunFrames(5);
    EXPECT_NEAR(camera->GetWorldUp().AngleTo(NiPoint3::UNIT_Z), 0.5f, 1e-3f);
    RunFrames(6);
    ExpectNear(ship->GetWorldUp(), camera->GetWorldUp(), 1e-3f);
}

TEST_F(CameraModes, ZoomTargetShowsOnlyWhatThePlayerMaySee)
{
    Body *ship = AddBody("Ship", {}, 1), *raider = AddBody("Raider", {0, 100, 0}, 4);
    Push("ZoomTarget", raider, ship);
    ExpectView({0, 91, 0}, {0, 100, 0});
    Add<Fog>(set, "Fog")->SetTranslateXYZ(0, 60, 0);
    RunFrame();
    ExpectView({0, 60, 0}, {0, 100, 0});
    ship->knowsOthers = false;
    RunFrame();
    ExpectView({0, 1, 0}, {0, 100, 0});
}

TEST_F(CameraModes, MapOrbitsInWorldSpaceAndLockedMovesWithItsTarget)
{
    Body* const ship = AddBody("Ship", {0, -50, 0}, 1); // where the camera is
    Push("Map", ship);
    ship->AlignToVectors({1, 0, 0}, {0, 0, 1});
    RunFrame();
    ExpectView({0, -54, 0}, {0, 0, 0});
    camera->Rotate(NiMatrix3::ZRotation(PI / 2));
    RunFrame();
    ExpectView({-4, -50, 0}, {0, -50, 0});

    ship->SetScale(2);
    // Position lies in the ship's axes and grows with its scale: 3 forward and 1 up, doubled, are
    // 6 along x and 2 along z.
    Push("Locked", ship).SetAttrPoint("Position", {0, 3, 1});
    RunFrame();
    ExpectView({6, -50, 2}, {7, -50, 2});
    ExpectNear({0, 0, 1}, camera->GetWorldUp());
}

TEST_F(CameraModes, DropAndWatchDropsForAnyRangeOfAngles)
{
    CameraMode& mode = Push("DropAndWatch", AddBody("Ship", {}, 10));
    // The bounds are cosines because the angle may fall anywhere in its range. A range given
    // backwards, 60 to 20, yields 60, and 420 to 450 means 60 to 90.
    const struct {
        float from, to, leastCosine, mostCosine;
    } ranges[] = {{0, 10, 0.984f, 1}, {60, 20, 0.499f, 0.501f}, {420, 450, -0.001f, 0.501f}};
    for (const auto& range : ranges) {
        mode.SetAttrFloat("RangeAngle1", range.from);
        mode.SetAttrFloat("RangeAngle2", range.to);
        mode.SetAttrFloat("RangeAngle3", 30);
        mode.SetAttrFloat("RangeAngle4", 30);
        camera->PushCameraMode(&mode);
        RunFrame();
        const NiPoint3 position = camera->GetWorldLocation();
        EXPECT_GE(position.x / 30.75f, range.leastCosine);
        EXPECT_LE(position.x / 30.75f, range.mostCosine);
        ExpectView({position.x, 5, 30.75f / 2}, {});
    }

    const NiPoint3 dropped = camera->GetWorldLocation();
    // Ten seconds at the full 0.2 would turn 2 radians; 1.2 shows that the speed builds up.
    RunFrames(80); // the target is at rest, so the camera starts to orbit it
    EXPECT_FLOAT_EQ(mode.GetAttrFloat("RotateSpeed"), 0.2f);
    EXPECT_NEAR(camera->GetWorldLocation().AngleTo(dropped), 1.2f, 0.02f);
    EXPECT_NEAR(camera->GetWorldLocation().Length(), dropped.Length(), 1e-2f);
}

TEST_F(CameraModes, PlacementWatchSkipsAheadAndRollsBetweenWaypoints)
{
    Waypoint* path[4];
    for (int i = 0; i < 4; ++i) {
        path[i] = new Waypoint(nullptr, "Harbour", nullptr);
        path[i]->SetTranslateXYZ(0, static_cast<float>(i) * 300, 0);
        path[i]->SetAngleAxisRotation(i == 3 ? 1 : 0, 0, 1, 0);
        path[i]->Update(0);
        if (i > 0)
            path[i - 1]->InsertAfterObj(path[i]);
    }
    CameraMode& mode = Push("PlacementWatch", AddBody("Ship", {0, 2000, 0}, 1), path[0]);
    // Two legs are skipped, so Source becomes the third waypoint, and 0.3 of the next is left: 600
    // + 0.3 * 300 = 690, with 0.3 of its roll.
    mode.SetAttrFloat("TimeAlongPath", 2.3f);
    RunFrame();
    EXPECT_EQ(mode.GetAttrIDObject("Source"), path[2]);
    ExpectView({0, 690, 0}, {0, 2000, 0});
    ExpectNear(NiMatrix3::YRotation(0.3f) * NiPoint3::UNIT_Z, camera->GetWorldUp(), 1e-3f);

    path[3]->InsertAfterObj(path[0]); // on a closed path this must still return
    // Taking a leg off 1e30 leaves the same float, so a walk that subtracts leg by leg would never
    // end.
    mode.SetAttrFloat("TimeAlongPath", 1e30f);
    RunFrame();
}

TEST_F(CameraModes, PlaceByDirectionLeansOutToLookBehind)
{
    auto& mode = static_cast<PlaceByDirectionMode&>(Push("PlaceByDirection", nullptr));
    mode.SetAttrPoint("Movement", {10, 0, 0});
    const auto look = [this](const NiPoint3& forward) {
        camera->LookToward(forward, NiPoint3::UNIT_Z, 0);
        RunFrames(2);
        return camera->GetWorldLocation();
    };
    ExpectNear({}, look({0, -1, 0}));
    ExpectNear({1.539f, 0, 0}, look({1, 0, 0}), 1e-2f);
    ExpectNear({10, 0, 0}, look({0, 1, 0}));

    // Place and view direction depend on each other; looking from the computed place towards point
    // must lead back to that place.
    const NiPoint3 point{30, 10, 0}, position = mode.ComputePlacement(point);
    ExpectNear(position, look((point - position).Unitized()), 0.03f);
}

TEST_F(CameraModes, FollowTheWreckAndLoseWhatLeavesTheSet)
{
    Body *ship = AddBody("Ship", {}, 1), *wreck = AddBody("Wreck", {5, 0, 0}, 1);
    CameraMode& mode = Push("Target", ship, ship);
    // The event waits in the queue until the frame runs. The ship is both target and source here,
    // so both must change.
    g_kEventManager.AddEvent(NewEvent(ET_OBJECT_CONVERTED_TO_HULK, wreck, ship));
    RunFrame();
    EXPECT_EQ(mode.GetAttrIDObject("Target"), wreck);
    EXPECT_EQ(mode.GetAttrIDObject("Source"), wreck);

    AddSet("Lane").AddObjectToSet(wreck, "Wreck");
    EXPECT_FALSE(mode.IsValid());
    EXPECT_EQ(CameraMode::Create("Sideways", camera), nullptr);
}

} // namespace
