/*
 * Checks objects in a set: how they turn, carry lights and effects, light one another, join groups
 * by name and meet lines. The tests build a set or a lone object, change it and read the scene
 * graph or the object's world values. World values are read after a node update, and group
 * membership after the event queue has been processed, because changes travel through these two
 * steps.
 */
#include "tests/world/WorldProgram.h"

#include "engine/meshes/NiTriShape.h"
#include "framework/EventTypes.h"
#include "framework/math/RKPoint3.h"
#include "framework/math/Turn.h"
#include "platform/Random.h"
#include "world/lod/LODModelManager.h"
#include "world/objects/ObjectGroup.h"
#include "world/objects/PhysicsObjectClass.h"

namespace {

class Objects : public WorldProgram {};

TEST_F(Objects, TurnFromAnyViewToAnyOther)
{
    struct View {
        NiPoint3 forward, up;
    };
    const auto draw = [] {
        const NiPoint3 forward = RKPoint3::GetRandomUnitVector();
        // The cross product makes the up vector perpendicular to the nose, as a valid view needs.
        return View{forward, forward.Cross(RKPoint3::GetRandomUnitVector()).Unitized()};
    };
    const View ahead{{0, 1, 0}, {0, 0, 1}};
    // The fixed cases are no turn at all and half turns. There the cross product of old and new
    // direction vanishes, so the axis must be found in another way.
    std::vector<std::pair<View, View>> cases = {
        {ahead, ahead},
        {ahead, {{0, -1, 0}, {0, 0, 1}}}, // about the up vector
        {ahead, {{0, 1, 0}, {0, 0, -1}}},
        {ahead, {{0, -1, 0}, {0, 0, -1}}},
    };
    for (int i = 0; i < 200; ++i)
        cases.emplace_back(draw(), draw());

    SetClass& set = AddSet("Harbour");
    ObjectClass &quay = *Add(set, "Quay"), &boat = *Add(set, "Boat");
    // The quay is tilted about a unit axis so that the boat's local and world directions differ.
    // Otherwise a mix-up of the two would go unnoticed.
    quay.SetAngleAxisRotation(1, 0.6f, 0, 0.8f);
    quay.AttachObject(&boat);
    quay.UpdateNodeOnly();
    for (const auto& [from, to] : cases) {
        const NiMatrix3 turn = Turn::MakeRotationBetweenDirections(from.forward, from.up, to.forward, to.up).ToMatrix();
        ExpectNear(to.forward, turn * from.forward, 1e-3f);
        ExpectNear(to.up, turn * from.up, 1e-3f);

        boat.AlignToVectors(to.forward, to.up); // whatever it hangs under
        boat.UpdateNodeOnly();
        ExpectNear(to.forward, boat.GetWorldForward(), 1e-3f);
        ExpectNear(to.up, boat.GetWorldUp(), 1e-3f);
    }
}

TEST_F(Objects, LeaveNoModelBehind)
{
    SetClass& set = AddSet("Harbour");
    ObjectClass *boat = Add(set, "Boat"), *lamp = Add(set, "Lamp");
    boat->AttachObject(lamp);
    set.DeleteObjectFromSet("Lamp");
    // The events are processed before the count, so that a removal which waits in the queue is
    // done too.
    g_kEventManager.ProcessEvents();
    EXPECT_EQ(boat->GetNode()->GetChildCount(), 0);
}

TEST_F(Objects, HaveAsManyLightsAsAllowed)
{
    ObjectClass boat(0);
    std::vector<NiPointer<NiLight>> lights;
    for (int i = 0; i < 9; ++i)
        boat.AttachLight(lights.emplace_back(new NiPointLight));
    // Eight lights fit. The ninth is turned down without pushing out another, and can come in once
    // a place is free.
    EXPECT_TRUE(boat.IsLitBy(lights[7]));
    EXPECT_FALSE(boat.IsLitBy(lights[8]));
    boat.DetachLight(lights[0]);
    boat.AttachLight(lights[8]);
    EXPECT_TRUE(boat.IsLitBy(lights[8]));
}

TEST_F(Objects, ShootEffectsAlongTheirNormals)
{
    // With a single vertex the random choice has one outcome. Scaled by 2 and moved by 5 along x,
    // the point (1, 2, 3) lands at (7, 4, 6).
    ObjectClass boat(new NiTriShape({{{1, 2, 3}}, {{0, 0.6f, 0.8f}}, {}, {}}, {}));
    boat.SetTranslateXYZ(5, 0, 0);
    boat.SetScale(2);
    boat.UpdateNodeOnly();
    const NiNode* emitter = boat.GetRandomPointOnModel();
    ExpectNear({7, 4, 6}, emitter->GetWorld().translation);
    // The first column of the emitter's rotation is the normal. A determinant of 1 shows that the
    // boat's scale has not crept into it.
    ExpectNear({0, 0.6f, 0.8f}, emitter->GetWorld().rotation.GetCol(0));
    EXPECT_NEAR(emitter->GetWorld().rotation.Determinant(), 1, 1e-4f);
}

TEST_F(Objects, LightTheirSetOrOnlySome)
{
    SetClass& set = AddSet("Harbour");
    ObjectClass* boat = Add(set, "Boat");
    set.CreateDirectionalLight(1, 1, 1, 0.3f, 0, 0, -5, "Moon");
    LightObjectClass* moon = set.GetLight("Moon");
    const auto shinesOn = [moon](const NiAVObject* node) {
        const auto& nodes = moon->GetLight()->GetAffectedNodes();
        return std::find(nodes.begin(), nodes.end(), node) != nodes.end();
    };
    moon->UpdateNodeOnly();
    // The direction given had length 5 and comes back as a unit vector.
    ExpectNear({0, 0, -1}, moon->GetLight()->GetWorldDirection());
    EXPECT_TRUE(shinesOn(set.GetSceneRoot()) && shinesOn(set.GetBackdropRoot()));
    // Naming an object takes the scene root off the light's list and puts the boat's node there,
    // while the backdrop stays lit.
    moon->AddIlluminatedObject(boat);
    EXPECT_TRUE(!shinesOn(set.GetSceneRoot()) && shinesOn(set.GetBackdropRoot()) && shinesOn(boat->GetNode()));

    g_kLODModelManager.SetGlowMapsEnabled(false);
    // With glow maps off, ambient light is doubled up to a limit of 1: 0.3 becomes 0.6, and 0.8
    // stops at 1.
    EXPECT_FLOAT_EQ(LightObjectClass::MakeAmbientLight({1, 1, 1}, 0.3f, "")->GetDimmer(), 0.6f);
    EXPECT_FLOAT_EQ(LightObjectClass::MakeAmbientLight({1, 1, 1}, 0.8f, "")->GetDimmer(), 1);
    // The manager is global, so the option is put back for the tests that run later.
    g_kLODModelManager.SetGlowMapsEnabled(true);
}

TEST_F(Objects, JoinTheirGroupsWhenTheyCome)
{
    class Listener : public ObjectGroup {
    public:
        bool ProcessEvent(RKEvent* event) override
        {
            heard += event->GetEventType() == ET_OBJECT_GROUP_CHANGED ? 'c' : '?';
            // Passed on to the base class so that the group still does its own work with the
            // event.
            return ObjectGroup::ProcessEvent(event);
        }
    };
    SetClass& set = AddSet("Harbour");
    Listener group;
    group.SetEventFlag(ObjectGroup::GROUP_CHANGED);
    for (const char* name : {"Boat", "Raft", "Boat"})
        group.AddName(name);
    g_kEventManager.ProcessEvents();
    // Three calls, one of them with a name already there, yield one event. The next can come after
    // the frame number has moved on.
    EXPECT_EQ(heard, "c"); // once a frame
    ++gameClock.frame;
    group.AddName("Buoy");
    g_kEventManager.ProcessEvents();
    EXPECT_EQ(heard, "cc");
    EXPECT_EQ(group.GetNames(), (std::vector<std::string>{"Boat", "Raft", "Buoy"}));

    ObjectClass* boat = Add(set, "Boat");
    Add(set, "boat");
    g_kEventManager.ProcessEvents();
    // Names are compared with their case, so "boat" stays outside.
    EXPECT_EQ(group.GetActiveObjects(), std::vector<ObjectClass*>{boat});
    set.RemoveObjectFromSet("Boat");
    g_kEventManager.ProcessEvents();
    // Leaving the set does not end the membership, but the object no longer counts for that set.
    // Deleting it ends the membership at once.
    EXPECT_EQ(group.GetNumActiveObjects(), 1);
    EXPECT_TRUE(group.GetActiveObjectsInSet(&set).empty());
    delete boat;
    EXPECT_EQ(group.GetNumActiveObjects(), 0);

    Add(set, "Boat");
    ObjectClass *raft = Add(set, "Raft"), *buoy = Add(set, "Buoy");
    g_kEventManager.ProcessEvents();
    set.DeleteObjectFromSet("Boat");
    g_kEventManager.ProcessEvents();
    EXPECT_EQ(group.GetActiveObjects(), (std::vector{raft, buoy})) << "a deleted member leaves no gap";

    // The new boat joins at the end, giving raft, buoy, boat. Taking out the first then moves the
    // boat to its place.
    boat = Add(set, "Boat");
    g_kEventManager.ProcessEvents();
    group.RemoveName("Raft");
    EXPECT_EQ(group.GetActiveObjects(), (std::vector{boat, buoy})) << "the last member fills the gap";

    // A member that has lost its name must not upset the search for the one to remove, and stays
    // in the group.
    boat->SetName(nullptr);
    EXPECT_TRUE(group.RemoveName("Buoy"));
    EXPECT_EQ(group.GetActiveObjects(), std::vector{boat});
}

TEST_F(Objects, LinesCollideOnlyUpToTheirEndPoint)
{
    // The triangle stands at y = 5, so a line to 6 crosses it and one to 4 ends short of it,
    // although its direction would lead there.
    ObjectClass wall(
        new NiTriShape(new NiTriShapeData({.vertices = {{-1, 5, -1}, {1, 5, -1}, {0, 5, 1}}}, {{{0, 1, 2}}})));
    wall.UpdateNodeOnly();
    EXPECT_TRUE(wall.LineCollides({}, {0, 6, 0}));
    EXPECT_FALSE(wall.LineCollides({}, {0, 4, 0}));
}

TEST_F(Objects, MadeWithAnIDAreNotAnnouncedAsNew)
{
    const PhysicsObjectClass fresh, loaded(50000);
    // The call tells whether an event was waiting for the object. An ID passed in, as for the
    // second object, means that no creation is announced.
    EXPECT_TRUE(g_kEventManager.RemoveEventsForDestination(&fresh, ET_OBJECT_CREATED));
    EXPECT_FALSE(g_kEventManager.RemoveEventsForDestination(&loaded, ET_OBJECT_CREATED));
}

} // namespace
