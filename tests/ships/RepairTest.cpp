/*
 * Checks how a ship's repair teams work through a list of damaged systems. The fixture builds a
 * ship, damages three parts by different amounts and delivers the resulting events. The tests then
 * change the order, a condition or the role, and count the updates until a part is whole. Those
 * counts reveal both the order of the list and how the points are shared.
 */
#include "framework/events/TypedEvents.h"
#include "ships/properties/RepairSubsystemProperty.h"
#include "ships/subsystems/RepairSubsystem.h"
#include "ships/subsystems/RepairView.h"
#include "tests/ships/ShipProgram.h"

namespace {

// 10 points a second and two teams, for three systems of complexity 2 that lack 5, 10 and 20.
class Repair : public ShipProgram {
protected:
    Repair()
    {
        auto& teams = TestShips::AddProperty<RepairSubsystemProperty>(*ship, "Repair");
        teams.maxRepairPoints = 10;
        teams.numRepairTeams = 2;
        std::array<HullProperty*, 3> parts;
        for (std::size_t i = 0; i < parts.size(); ++i) {
            parts[i] = &TestShips::AddProperty<HullProperty>(*ship, ("Part " + std::to_string(i)).c_str());
            parts[i]->maxCondition = 100;
            parts[i]->repairComplexity = 2;
        }
        ship->SetupProperties();
        repair = ship->GetRepairSubsystem();
        for (std::size_t i = 0; i < parts.size(); ++i) {
            damaged[i] = ship->GetSubsystemByProperty(parts[i]);
            // The shift doubles the damage from part to part: 5, 10, 20. The list thus has a known
            // order, and two teams leave the third part waiting.
            damaged[i]->SetCondition(100 - static_cast<float>(5 << i));
        }
        g_kEventManager.ProcessEvents();
    }

    void RaisePriority(const ShipSubsystem* subsystem) const
    {
        g_kEventManager.AddEvent(
            NewEvent<RKObjPtrEvent>(ET_REPAIR_INCREASE_PRIORITY, nullptr, repair, ObjRef<RKObject>(subsystem)));
        g_kEventManager.ProcessEvents();
    }

    // 0 for a system that is not whole after 30.
    std::array<int, 3> CountUpdatesUntilWhole() const
    {
        std::array<int, 3> counts{};
        for (int update = 1; update <= 30; ++update) {
            repair->Update(ShipSubsystem::UPDATE_INTERVAL);
            g_kEventManager.ProcessEvents();
            // The first update that finds a part whole is kept, because a count other than 0 is
            // not written again.
            for (std::size_t i = 0; i < counts.size(); ++i)
                if (counts[i] == 0 && damaged[i]->GetDamage() == 0)
                    counts[i] = update;
        }
        return counts;
    }

    const std::unique_ptr<ShipClass> ship = TestShips::MakeUnbuilt();
    // These pointers refer to subsystems of `ship` and are valid only as long as it lives.
    RepairSubsystem* repair;
    std::array<ShipSubsystem*, 3> damaged;
};

TEST_F(Repair, TeamsShareThePointsInTheOrderOfDamage)
{
    // At 0.33 s an update there are 3.3 points, so two parts of complexity 2 gain 0.825 each. Part
    // 0 needs 7 updates for 5, part 1 needs 13 for 10. Part 2 joins after the 7th, has gained 4.95
    // by the 13th and then gets 1.65 alone, which takes 10 more.
    EXPECT_EQ(CountUpdatesUntilWhole(), (std::array{7, 13, 23}));
    EXPECT_TRUE(repair->GetRepairList().empty());
}

TEST_F(Repair, RaisedPrioritySendsAWaitingSystemToTheHead)
{
    RaisePriority(damaged[2]);
    // Parts 2 and 0 go first now. Part 1 starts after the 7th update and needs its 13, hence 20.
    EXPECT_EQ(CountUpdatesUntilWhole(), (std::array{7, 20, 23}));
}

TEST_F(Repair, RaisedPrioritySendsASystemUnderRepairToTheTail)
{
    RaisePriority(damaged[0]);
    EXPECT_FALSE(repair->IsBeingRepaired(damaged[0]));
    EXPECT_TRUE(repair->IsBeingRepaired(damaged[2]));
}

TEST_F(Repair, ADestroyedSystemLeavesTheListAndTakesNoTeam)
{
    damaged[0]->SetCondition(0);
    // Part 0 is never whole, so its count stays 0. Part 2 has a team from the start and ends at 19
    // instead of 23.
    EXPECT_EQ(CountUpdatesUntilWhole(), (std::array{0, 13, 19}));
    EXPECT_TRUE(repair->GetRepairList().empty());
}

TEST_F(Repair, ThePlayersViewIsNotToldAboutAnotherShip)
{
    struct CountingView : RepairView {
        void Clear() override { ++calls; }
        void Show(RepairSubsystem&) override { ++calls; }
        void Refresh() override { ++calls; }
        int calls = 0;
    } view;
    RepairView::Set(&view);
    damaged[0]->SetCondition(0);
    CountUpdatesUntilWhole();
    damaged[0]->SetCondition(95);
    EXPECT_GT(CountUpdatesUntilWhole()[0], 0) << "a rebuilt system joins the list again";
    // The view is a local variable, so it must be unregistered before it goes out of scope.
    RepairView::Set(nullptr);
    EXPECT_EQ(view.calls, 0);
}

TEST_F(Repair, NothingIsRepairedOnAClientOrWhileSwitchedOff)
{
    SetRole(Role::CLIENT);
    EXPECT_EQ(CountUpdatesUntilWhole(), (std::array{0, 0, 0}));
    // The role is put back first, so that only the switch can be what prevents repairs in the
    // second count.
    SetRole(Role::SINGLE_PLAYER);
    repair->TurnOff();
    EXPECT_EQ(CountUpdatesUntilWhole(), (std::array{0, 0, 0}));
}

} // namespace
