/*
 * Checks placements, the named positions of a set: lookup, membership, deletion with the set,
 * waypoint paths, lights and the grid. Placements are kept in a global registry under the name of
 * their set, which need not exist yet when they are made. They enter the set itself only as nav
 * points or while shown. Several effects come with the next frame, so the tests run one before
 * they look.
 */
#include "tests/world/WorldProgram.h"

#include "engine/meshes/NiLines.h"
#include "framework/EventTypes.h"
#include "world/placements/GridClass.h"
#include "world/placements/LightPlacement.h"
#include "world/placements/PlacementRegistry.h"
#include "world/placements/Waypoint.h"

namespace {

class Placements : public WorldProgram {
protected:
    template <class T = PlacementObject> static T* Make(const char* name, const NiPoint3& position = {})
    {
        // The caller gets a bare pointer. Some tests delete the placement themselves, others let
        // it go with its set.
        auto* const placement = new T(name, "Harbour", nullptr);
        placement->SetTranslate(position);
        placement->Update(0);
        return placement;
    }
    static std::size_t CountRegistered() { return g_kPlacementRegistry.GetPlacements("Harbour").size(); }

    // The names along a path, at most six.
    static std::string Follow(const Waypoint* waypoint, Waypoint* (Waypoint::*step)() const = &Waypoint::GetNext)
    {
        std::string names;
        // The limit ends the walk on a closed path, which has no last waypoint. Names here are
        // single letters, so the length of the string counts the steps.
        for (; waypoint && names.size() < 6; waypoint = (waypoint->*step)())
            names += waypoint->GetName();
        return names;
    }
};

TEST_F(Placements, AreFoundByNameWithoutBeingSetMembers)
{
    PlacementObject* const early = Make("Start", {1, 2, 3});
    // The set is looked up by name when asked for, so the same placement finds it as soon as it
    // exists.
    EXPECT_EQ(early->FindContainingSet(), nullptr);
    SetClass& set = AddSet("Harbour");
    EXPECT_EQ(early->FindContainingSet(), &set);
    EXPECT_EQ(set.GetObjects().GetCount(), 0);

    PlacementObject* const later = Make("Start", {4, 5, 6});
    later->AlignToVectors({1, 0, 0}, {0, 0, 1});
    later->Update(0);
    // Of two placements with one name, the later is found. The earlier can still be reached by its
    // ID, and a null set means a search without regard to the set.
    EXPECT_EQ(PlacementObject::GetObject(nullptr, "Start"), later);
    EXPECT_EQ(PlacementObject::GetObject(&AddSet("Lane"), "Start"), nullptr);
    EXPECT_EQ(PlacementObject::GetPlacementByID(&set, early->GetObjID()), early);

    ObjectClass* const ship = Add(set, "Ship");
    ship->PlaceObjectByName("Start");
    ship->UpdateNodeOnly();
    ExpectNear({4, 5, 6}, ship->GetWorldLocation());
    ExpectNear({1, 0, 0}, ship->GetWorldForward());
}

TEST_F(Placements, JoinTheirSetAsNavPointsOrWhileShown)
{
    SetClass& set = AddSet("Harbour");
    PlacementObject* const light = Make("Light");
    Waypoint *from = Make<Waypoint>("From"), *to = Make<Waypoint>("To", {0, 500, 0});
    from->InsertAfterObj(to);
    light->SetNavPoint(true);
    // A nav point is a member of the set even while it stays hidden.
    EXPECT_TRUE(set.GetObject("Light") && light->IsHidden());

    const auto countLines = [&set] {
        return std::ranges::count_if(set.GetSceneRoot()->GetChildren(),
                                     [](NiAVObject* child) { return NiDynamicCast<NiLines>(child); });
    };
    g_kPlacementRegistry.TogglePlacements();
    // The line between the two waypoints is in the scene after a frame has run.
    RunFrame();
    EXPECT_TRUE(set.GetObject("From") && !light->IsHidden());
    EXPECT_EQ(countLines(), 1);
    g_kPlacementRegistry.TogglePlacements();
    // Switching off takes out the waypoint but leaves the nav point, which has its own reason to
    // be a member. The lines go at once.
    EXPECT_TRUE(!set.GetObject("From") && set.GetObject("Light") && light->IsHidden());
    EXPECT_EQ(countLines(), 0);

    g_kPlacementRegistry.ClearRegistry();
    // Clearing the registry spares the nav point.
    EXPECT_EQ(CountRegistered(), 1u);
    light->SetNavPoint(false);
    EXPECT_EQ(set.GetObject("Light"), nullptr);
}

TEST_F(Placements, GoWithTheirSetHoweverItIsDeleted)
{
    // The last way adds a set under the same name, which replaces the old one. In the third,
    // RemoveSet hands the set over and the caller deletes it.
    void (*const ways[])() = {
        [] { g_kSetManager.DeleteSet("Harbour"); },
        [] { g_kSetManager.DeleteAllSets(); },
        [] { delete g_kSetManager.RemoveSet("Harbour"); },
        [] { AddSet("Harbour"); },
    };
    for (const auto deleteSet : ways) {
        AddSet("Harbour");
        // These references turn false when their objects are gone. One placement is a member of
        // the set and the other is not, and both have to go.
        const ObjRef<PlacementObject> plain = Make("Start"), navPoint = Make("Light");
        navPoint->SetNavPoint(true);
        Make<LightPlacement>("Sky")->ConfigAmbientLight(1, 1, 1, 1);
        deleteSet();
        EXPECT_EQ(CountRegistered(), 0u);
        RunFrame();
        EXPECT_FALSE(plain || navPoint);
    }
}

TEST_F(Placements, WaypointsKeepTheirPathWhole)
{
    AddSet("Harbour");
    Waypoint *a = Make<Waypoint>("A"), *b = Make<Waypoint>("B", {100, 0, 0});
    Waypoint *c = Make<Waypoint>("C"), *d = Make<Waypoint>("D");
    a->InsertAfterObj(c);
    a->InsertAfterObj(b);
    // Inserting a waypoint after itself, one that already follows, or none must leave the path as
    // it is.
    for (Waypoint* pointless : {a, b, static_cast<Waypoint*>(nullptr)})
        a->InsertAfterObj(pointless);
    c->InsertBeforeByName("Harbour", "D");
    EXPECT_EQ(Follow(a), "ABDC");
    EXPECT_EQ(Follow(c, &Waypoint::GetPrev), "CDBA");
    // This is a cubic Bezier curve at a quarter of its length in t, with inner points (0, 100, 0)
    // and (100, -100, 0). Along x it gives (0.140625 + 0.015625) * 100, along y (0.421875 -
    // 0.140625) * 100.
    ExpectNear({15.625f, 28.125f, 0}, a->GetPathPoint(0.25f));

    delete d;
    EXPECT_EQ(Follow(a), "ABC");
    // Joins the end to the start. When the other two are deleted, A must be left without a link to
    // itself, or the walk would repeat it.
    c->InsertAfterObj(a);
    EXPECT_EQ(Follow(a), "ABCABC");
    delete b;
    delete c;
    EXPECT_EQ(Follow(a), "A");

    // A waypoint that moves to another path leaves a link to itself behind, which must not dangle.
    Waypoint* const moved = Make<Waypoint>("M");
    a->InsertAfterObj(moved);
    Make<Waypoint>("E")->InsertAfterObj(moved);
    delete moved;
    EXPECT_EQ(Follow(a), "A");

    g_kEventManager.AddEvent(NewEvent<RKFloatEvent>(ET_SET_WAYPOINT_SPEED, nullptr, a, -3.0f));
    RunFrame();
    // A negative speed sent by event ends up as zero.
    EXPECT_EQ(a->GetSpeed(), 0);
}

TEST_F(Placements, LightPlacementOwnsOneLight)
{
    auto* const placement = Make<LightPlacement>("Key");
    placement->ConfigAmbientLight(1, 1, 1, 1); // there is no set yet
    EXPECT_EQ(placement->GetLightType(), LightPlacement::NO_LIGHT);

    SetClass& set = AddSet("Harbour");
    placement->ConfigAmbientLight(1, 1, 1, 1);
    // The light takes the placement's name with "Light" added. The reference shows below that a
    // second call of the same kind changes this light and makes no new one.
    const ObjRef<LightObjectClass> ambient = set.GetLight("KeyLight");
    placement->ConfigAmbientLight(0.5f, 0, 0, 1);
    EXPECT_EQ(ambient->GetLight()->GetAmbient().r, 0.5f);

    placement->ConfigDirectionalLight(1, 1, 1, 1);
    placement->AlignToVectors({0, 0, -1}, {0, 1, 0});
    placement->Update(0);
    RunFrame();
    // Another kind of light replaces the old one, which is gone after the frame. The new light
    // shines where the placement points.
    EXPECT_FALSE(ambient);
    ExpectNear({0, 0, -1}, set.GetLight("KeyLight")->GetLight()->GetWorldDirection());
    delete placement;
    EXPECT_EQ(set.GetLights().GetCount(), 0);

    set.CreateAmbientLight(1, 1, 1, 1, "FillLight");
    auto* const nameTaken = Make<LightPlacement>("Fill");
    const std::size_t objects = RKObject::GetObjectCount();
    nameTaken->ConfigAmbientLight(1, 1, 1, 1);
    // With the name taken, the attempt must not leave a light behind that belongs to nobody.
    EXPECT_EQ(RKObject::GetObjectCount(), objects);
}

TEST_F(Placements, GridSnapsToItsStep)
{
    const std::unique_ptr<GridClass> grid(GridClass::Create());
    // Fetched once and read after later updates, so it must refer to the grid's own array.
    const auto vertices = static_cast<NiLines*>(grid->GetNiObject())->GetData()->GetVertices();
    grid->UpdatePosition({-7.5f, 12.3f, 40});
    // Snapping takes the remainder by ten off the whole part and keeps the fraction: -7.5 becomes
    // -0.5 and 12.3 becomes 10.3. The corner lies 625 from there on both axes, and the height is
    // ignored.
    ExpectNear({-625.5f, -614.7f, 0}, vertices[0]);
    ExpectNear({-615.5f, 635.3f, 0}, vertices[7]);
    // A step of zero turns snapping off and must not be used as a divisor.
    grid->SetStep(0);
    grid->UpdatePosition({-7.5f, 12.3f, 40});
    ExpectNear({-632.5f, -612.7f, 0}, vertices[0]);
    // From height 8, falling 2 per unit, the ray meets the grid after 4 units, at x = 1 + 4.
    ExpectNear({5, 2, 0}, grid->GetIntersectionPoint({1, 2, 8}, {1, 0, -2}));
}

} // namespace
