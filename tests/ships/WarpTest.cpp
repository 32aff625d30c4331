/*
 * Checks what the warp engine does to its ship: it stretches the model, makes the ship invincible
 * and brings it to the exit point. The tests set a state on the engine directly and let `Fly` run
 * the time, then read the result from the ship. The last test needs no ship and moves a trail node
 * by itself.
 */
#include "engine/meshes/NiTriShape.h"
#include "ships/properties/WarpEngineProperty.h"
#include "ships/subsystems/WarpEngineSubsystem.h"
#include "ships/warp/WarpTrailNode.h"
#include "tests/ships/ShipProgram.h"

#include <algorithm>

namespace {

using Engines = WarpEngineSubsystem;

class Warp : public ShipProgram {
protected:
    Warp()
    {
        TestShips::AddProperty<WarpEngineProperty>(*ship, "Warp System");
        ship->SetupProperties();
        engines = ship->GetWarpEngineSubsystem();
    }

    NiPoint3 GetFirstVertex() const // In the ship's space.
    {
        // Brings the world vertices up to date. Converting them back to the ship's space takes out
        // the distance that the ship has flown meanwhile.
        ship->UpdateNodeOnly();
        auto& shape = static_cast<NiTriShape&>(*ship->GetNiObject()->GetChildren().front());
        return ship->ToModelSpace(shape.GetWorldVertices().front());
    }

    // Being a member of the derived fixture, the ship is gone before the base destructor counts
    // the objects.
    const std::unique_ptr<ShipClass> ship = TestShips::MakeUnbuilt();
    Engines* engines;
};

TEST_F(Warp, StretchesAPrivateCopyAlongTheShipThroughTurnedNodes)
{
    auto* const shape = new NiTriShape({.vertices = {{1, 2, 3}, {0, 0, 1}, {1, 0, 0}}}, {NiTriangle{{0, 1, 2}}});
    // Turned, moved and scaled, so that a stretch along the shape's own y axis would give wrong
    // vertices.
    shape->SetLocal({NiMatrix3::ZRotation(1), {1, 2, 0}, 0.5f});
    auto* const model = new NiNode;
    model->AttachChild(shape);
    ship->SetNiObject(model);
    const NiPoint3 original = GetFirstVertex();

    engines->TransitionToState(Engines::WES_WARP_BEGINNING);
    NiPoint3 expected = original;
    for (int step = 1; step <= 6; ++step) {
        Fly(*ship, TICK);
        // The stretch builds up by a quarter with each tick, reaching 1.25^6, or about 3.8 times
        // the length, after six.
        expected.y *= 1.25f;
        EXPECT_LT((GetFirstVertex() - expected).Length(), 1e-3f) << "step " << step;
    }
    EXPECT_GT(ship->GetWorldLocation().y, 0);

    ship->GetModelCopy().SetFade({.amount = 0.5f}); // Makes the copy anew.
    EXPECT_LT((GetFirstVertex() - expected).Length(), 1e-3f);
    engines->TransitionToState(Engines::WES_WARPING);
    EXPECT_LT((GetFirstVertex() - original).Length(), 1e-3f);
    EXPECT_EQ(ship->GetClonedModelCount(), 1);
}

TEST_F(Warp, ASecondOrderDuringTheWarpLeavesTheShipMortal)
{
    // The repeated order must not add up: a single return to normal has to end the invincibility.
    for (const auto state : {Engines::WES_WARP_INITIATED, Engines::WES_WARPING, Engines::WES_WARP_INITIATED}) {
        engines->TransitionToState(state);
        EXPECT_TRUE(ship->IsInvincible());
    }
    engines->TransitionToState(Engines::WES_NOT_WARPING);
    EXPECT_FALSE(ship->IsInvincible());
}

TEST_F(Warp, InAMatchTheShipStandsAtTheExitPointWhenTheTimeIsUp)
{
    SetRole(Role::HOST);
    const NiPoint3 exit(10, 20, 30);
    engines->SetExitPoint(exit);
    engines->TransitionToState(Engines::WES_DEWARP_INITIATED);
    Fly(*ship, 1);
    EXPECT_NEAR((ship->GetWorldLocation() - exit).Length(), 350, 25);
    // This makes three seconds in all; after the first the ship was still about 350 away.
    Fly(*ship, 2);
    EXPECT_LT((ship->GetWorldLocation() - exit).Length(), 1e-3f);
}

TEST(WarpTrails, AtMostFiftyStartAgainInOneUpdate)
{
    const NiPointer<WarpTrailNode> node = new WarpTrailNode(60, false, {1, 1, nullptr});
    const auto countPassed = [&node] {
        return std::ranges::count_if(node->GetTrails(), [](const auto& trail) { return trail.position.y <= -100; });
    };
    // Long enough for all 60 trails to pass the end. 50 of them start again at once, the other 10
    // in the next update, even though it lasts no time.
    node->Advance(8);
    EXPECT_EQ(countPassed(), 10);
    node->Advance(0);
    EXPECT_EQ(countPassed(), 0);
}

} // namespace
