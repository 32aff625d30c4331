/*
 * Checks how a weapon system chooses weapons and targets from one update to the next, and that it
 * copes with scripts that change or delete things in the middle of a shot. Arm builds a system
 * with four guns that add their letters to one string, and Shots turns this string into a log
 * while it moves clock and system by one interval at a time. Guns reload by the game clock, but
 * the system counts the time passed to Update, so calling Update directly reloads nothing. Further
 * tests save and send the state and the orders.
 */
#include "tests/ships/FleetProgram.h"
#include "tests/ships/weapons/TestWeapons.h"

#include "ships/weapons/StartFiringEvent.h"

namespace {

using namespace TestWeapons;

// Four of these steps cover the one second in which a gun reloads, and three do not. A gun that
// shoots in the first update therefore shoots again in the fifth.
constexpr float STEP = ShipSubsystem::UPDATE_INTERVAL;

class WeaponSystems : public FleetProgram {
protected:
    // A and B are in group 1, C is in group 2 and D in none.
    template <class System = WeaponSystem> System& Arm(bool singleFire = false, const char* chains = "")
    {
        System& system = AddSystem<System>(ship, singleFire, chains);
        for (const auto& [name, groups] : {std::pair{'A', 1}, {'B', 1}, {'C', 2}, {'D', 0}})
            guns.push_back(&AddGun(system, name, groups));
        // The list also holds the guns of earlier calls in the same test, which just get the same
        // callback again.
        for (Gun* const gun : guns)
            gun->onShot = [this, gun] { shots += gun->name; };
        return system;
    }

    // The shots of each update, with "-" for none.
    std::string Shots(WeaponSystem& system, int updates)
    {
        std::string log;
        for (int i = 0; i < updates; ++i) {
            gameClock.gameTime += STEP;
            // Only this system is updated. Others on the ship may still have their orders, but
            // stay silent.
            system.Update(STEP);
            log += (i ? " " : "") + (shots.empty() ? "-" : std::exchange(shots, {}));
        }
        return log;
    }

    ShipClass& ship = AddShip("Shooter");
    ShipClass& first = AddShip("First", 100);
    ShipClass& second = AddShip("Second", 200);
    std::vector<Gun*> guns;
    std::string shots;
};

TEST_F(WeaponSystems, ChainsAndSingleFireDecideWhoFires)
{
    // A chain is a list of groups and a name, and "12" takes group 1 and then group 2. That gives
    // AB, then C, and a pause until A and B have reloaded. D is in no group and shoots only where
    // no groups limit the choice. With single fire, one gun shoots in each update.
    const struct {
        const char* chains;
        int mode;
        bool singleFire;
        const char* shots;
    } cases[] = {
        {"12;Both;2;Aft", 0, false, "AB C - - AB C"}, {"12;Both;2;Aft", 0, true, "A B C - A B"},
        {"12;Both;2;Aft", 1, false, "C - - - C -"},   {"", 0, true, "A B C D A B"},
        {"1;Fore;2;Aft", 0, false, "AB - - - AB -"},  {";;x0;;Everything;3", 0, false, "ABCD - - - ABCD -"},
    };
    for (const auto& [chains, mode, singleFire, expected] : cases) {
        WeaponSystem& system = Arm(singleFire, chains);
        system.SetFiringChainMode(mode);
        // Past the end of a list of two chains, so the mode set just before must stay.
        system.SetFiringChainMode(2);
        system.StartFiring(&first);
        EXPECT_EQ(Shots(system, 6), expected) << chains;
    }
}

TEST_F(WeaponSystems, AChainMayBeginAtGroup32)
{
    WeaponSystem& system = Arm(false, "1;Last");
    // INT32_MIN is the highest bit alone and makes the value negative. Group 32 must still get its
    // turn like any other, here after group 2.
    system.GetFiringChain(0)->SetWeaponGroups(INT32_MIN | 2);
    guns[3]->GetProperty()->groups = INT32_MIN;
    system.StartFiring(&first);
    EXPECT_EQ(Shots(system, 4), "C D - -");
}

TEST_F(WeaponSystems, AWeaponKeepsItsTargetWhileItCanHitIt)
{
    WeaponSystem& system = Arm(true);
    Gun& beam = *guns[0];
    beam.isBeam = true;
    // The first target in the list cannot be hit, so the beam has to move on to the second.
    beam.outOfReach = &first;
    const NiPoint3 aimPoint{1, 2, 3};
    system.StartFiring(&first);
    system.StartFiring(&second);
    // The ship is already listed, and the repeated order adds the aim point to her entry.
    system.StartFiring(&second, &aimPoint);
    EXPECT_EQ(Shots(system, 1), "A");

    // The first target could be hit now, but the beam stays with the one it has.
    beam.outOfReach = nullptr;
    system.Update(0.01f); // A weapon that is firing does not wait for its timer.
    EXPECT_EQ(std::exchange(shots, {}), "A");
    // The second ship is at y = 200, and the aim point is added to her position.
    EXPECT_EQ(system.GetTargetWorldPoint(beam.GetTarget()), NiPoint3(1, 202, 3));

    // With its target gone from the list, the weapon is free to choose again and takes the first
    // ship.
    EXPECT_EQ(system.StopFiringAtTarget(&second), 1);
    EXPECT_FALSE(beam.IsFiring());
    EXPECT_EQ(Shots(system, 1), "A");
    EXPECT_TRUE(beam.IsAimingAt(first));
}

TEST_F(WeaponSystems, AnIdleWeaponWaitsForItsTimerUnlessTheUpdateIsForced)
{
    WeaponSystem& system = Arm();
    system.StartFiring(&first);
    // No time passes, so the timers are not due and nobody shoots.
    system.Update(0);
    EXPECT_EQ(shots, "");
    system.SetForceUpdate(true);
    system.UpdateWhenDue(0);
    EXPECT_EQ(shots, "ABCD");
}

TEST_F(WeaponSystems, ScriptsMayChangeTheListOrDeleteTheShipDuringAShot)
{
    WeaponSystem& system = Arm(true);
    ShipClass& third = AddShip("Third", 300);
    for (ShipClass* const target : {&first, &second, &third})
        system.StartFiring(target);
    guns[0]->outOfReach = &first;
    // Runs while the system is walking its targets. The gun must go on to the third ship without
    // using the removed entries.
    guns[0]->onMiss = [&] {
        system.RemoveFromTargetList(&first);
        system.RemoveFromTargetList(&second);
    };
    EXPECT_EQ(Shots(system, 1), "A");
    EXPECT_TRUE(guns[0]->IsAimingAt(third));

    // Watches the system without keeping it alive, so it can tell afterwards that the system is
    // gone.
    const ObjRef<WeaponSystem> watched = &system;
    // The ship takes the running system with her. This has to be the last step, since the
    // fixture's reference to her is of no use from here on.
    guns[1]->onShot = [this] { delete &ship; };
    system.Update(STEP);
    EXPECT_TRUE(watched.IsGone());
}

TEST_F(WeaponSystems, ScriptsMayDeleteTheShipWhenABeamStops)
{
    // Four ways to stop a beam: for all targets, for one target, by a new target for the ship, and
    // by switching the system off, which works at the next update of the beams.
    const std::function<void(ShipClass&, WeaponSystem&)> orders[] = {
        [](ShipClass&, WeaponSystem& system) { system.StopFiring(); },
        [this](ShipClass&, WeaponSystem& system) { system.StopFiringAtTarget(&first); },
        [](ShipClass& shooter, WeaponSystem&) { shooter.SetTarget("Second"); },
        [](ShipClass& shooter, WeaponSystem& system) {
            system.TurnOff();
            shooter.UpdateBeams(STEP);
        },
    };
    for (const auto& stop : orders) {
        const ObjRef<ShipClass> shooter = &AddShip("Doomed");
        const ObjRef<WeaponSystem> system = &AddSystem<Phasers>(*shooter);
        int stopped = 0;
        for (Gun* const beam : {&AddGun(*system), &AddGun(*system)}) {
            beam->isBeam = true;
            beam->onStop = [&] {
                // The first beam to stop asks for the ship's end. The system must outlive the walk
                // over its weapons, so that the second beam is stopped as well, and both ship and
                // system are gone when the order returns.
                if (++stopped == 1)
                    shooter->RequestDestroy();
                EXPECT_TRUE(system) << "it is still walking its weapons";
            };
        }
        system->StartFiring(&first);
        system->Update(STEP);
        stop(*shooter, *system);
        EXPECT_EQ(stopped, 2);
        EXPECT_TRUE(shooter.IsGone() && system.IsGone());
    }
}

TEST_F(WeaponSystems, ScriptsMayAddSystemsWhenABeamStops)
{
    WeaponSystem &phasers = AddSystem<Phasers>(ship), &tractors = AddSystem<TractorBeams>(ship);
    Gun& beam = AddGun(phasers);
    beam.isBeam = true;
    beam.onStop = [this] {
        // So many new systems make the ship's list grow while she is walking it to stop her
        // weapons. The walk must still get to the tractors, which come after the phasers.
        for (int i = 0; i < 99; ++i)
            AddSystem(ship);
    };
    for (WeaponSystem* const system : {&tractors, &phasers})
        system->StartFiring(&first);
    phasers.Update(STEP);
    ship.StopFiringWeapons();
    EXPECT_FALSE(phasers.IsTryingToFire() || tractors.IsTryingToFire());
}

TEST_F(WeaponSystems, OnlyTheDepartureOfATargetEndsTheFiring)
{
    WeaponSystem& system = Arm();
    // C is the one gun that may shoot without a target.
    guns[2]->GetProperty()->dumbfire = true;
    system.StartFiring();
    // This ship is nobody's target, so the order to fire stays in force.
    set.DeleteObjectFromSet("First");
    g_kEventManager.ProcessEvents();
    EXPECT_EQ(Shots(system, 2), "C -");
    EXPECT_FALSE(system.IsFiring()) << "shots without a target do not count";

    system.StartFiring(&second);
    // She was the only target, and her departure ends the order once the event is delivered.
    set.DeleteObjectFromSet("Second");
    g_kEventManager.ProcessEvents();
    EXPECT_FALSE(system.IsTryingToFire());

    system.StartFiring(&AddShip("Third", 300));
    set.DeleteObjectFromSet("Third");
    system.Update(STEP); // Drops the target before the event arrives.
    g_kEventManager.ProcessEvents();
    EXPECT_FALSE(system.IsTryingToFire());
}

TEST_F(WeaponSystems, BeamsStopInAWarpAndWhenSwitchedOff)
{
    WeaponSystem& system = Arm(false, "1;Fore");
    guns[0]->isBeam = true;
    system.StartFiring(&first);
    // The beam counts as a shot in each update, while B has to reload after its first.
    EXPECT_EQ(Shots(system, 2), "AB A");

    ASSERT_TRUE(ship.InSystemWarp(&AddShip("Far", 5000), 0) && ship.IsDoingInSystemWarp());
    EXPECT_EQ(Shots(system, 1), "-");
    EXPECT_FALSE(guns[0]->IsFiring());
    ship.StopInSystemWarp();
    // B has not reloaded yet, as only three steps have passed since its shot.
    EXPECT_EQ(Shots(system, 1), "A");

    system.TurnOff();
    // Switching off leaves the order standing until the next update, which stops the beam and
    // drops the order.
    EXPECT_TRUE(system.IsTryingToFire());
    EXPECT_EQ(Shots(system, 1), "-");
    EXPECT_FALSE(guns[0]->IsFiring() || system.IsFiring() || system.IsTryingToFire());
}

TEST_F(WeaponSystems, AVolleyUsesTheShipsTargetAndTheGroupFireMode)
{
    WeaponSystem& system = Arm();
    system.SetGroupFireMode(2);
    // The ship has no target yet, so the volley goes out through FireDumb. The mode picks the guns
    // of group 2.
    system.Fire();
    EXPECT_EQ(std::exchange(shots, {}), "C");

    ship.SetTarget("Second");
    system.SetGroupFireMode(1);
    system.Fire();
    EXPECT_EQ(shots, "AB");
    EXPECT_TRUE(guns[1]->IsAimingAt(second));
    // The turn passes to the weapon after the last one that shot.
    EXPECT_EQ(system.GetNextWeapon(), guns[2]);
}

TEST_F(WeaponSystems, VisibleTargetsBelongToTheShipThatAsks)
{
    WeaponSystem& ours = Arm<Phasers>();
    WeaponSystem& theirs = AddSystem<Phasers>(first, false);
    // 950 units from the first ship and 1,050 from the shooter, so only the first ship sees her.
    ShipClass& distant = AddShip("Distant", 1050);
    ours.StartFiring(&distant);
    theirs.StartFiring(&distant);
    // Updates the systems of one ship. The other ship's answer must not come from this result.
    WeaponSystem::UpdateVisibleTargets(first);
    EXPECT_TRUE(theirs.IsVisibleTarget(&distant));
    EXPECT_FALSE(ours.IsVisibleTarget(&distant));

    guns[0]->isBeam = true;
    ship.UpdateBeams(STEP);
    EXPECT_TRUE(guns[0]->IsFiring());
    EXPECT_FALSE(ours.IsVisibleTarget(&second)) << "it is not listed";
    // Being listed is enough for a target in sight, and no further update is needed.
    ours.StartFiring(&second);
    EXPECT_TRUE(ours.IsVisibleTarget(&second));
}

TEST_F(WeaponSystems, RecordsBringBackTargetsChainsAndTheOrderToFire)
{
    WeaponSystem& system = AddSystem(ship, false, "12;Both;2;Aft");
    system.AddChildSubsystem(new Weapon);
    system.SetFiringChainMode(1);
    const NiPoint3 aimPoint{1, 2, 3};
    system.StartFiring(&second, &aimPoint);
    // The weapon aims at another ship than the system's list names, so the record has to keep the
    // two apart.
    system.GetWeapon(0)->SetTarget({&first, {}});
    Buffer state, saved;
    const std::int32_t length = system.WriteNetState(state.stream);
    ASSERT_TRUE(system.Serialize(saved.stream));
    // A saved game holds the watchers' events in a section of its own.
    const std::vector<RKEvent*> events = RKObject::GetAllObjects<RKEvent>();
    // These references keep the events alive when StopFiring lets go of them, so that the loaded
    // record can find them again.
    const std::vector<EventRef> kept(events.begin(), events.end());

    system.StopFiring();
    // Reading must use up exactly as many bytes as were written, or whatever follows in the stream
    // would be misread.
    EXPECT_EQ(system.ReadNetState(state.Rewind()), length);
    EXPECT_TRUE(system.IsTryingToFire());

    // Mode and chains are changed first, so that "Aft" can only come from the record.
    system.SetFiringChainMode(0);
    system.BuildFiringChains("3;Other");
    ASSERT_TRUE(RKObject::LoadObject(saved.Rewind()) == &system && RKObject::FixupAll());
    ASSERT_TRUE(system.IsInTargetList(&second));
    EXPECT_EQ(system.FindTargetEntry(&second)->offset, aimPoint);
    EXPECT_TRUE(system.GetWeapon(0)->IsAimingAt(first));
    EXPECT_STREQ(system.GetFiringChainName(system.GetFiringChainMode()), "Aft");

    const std::size_t handlers = g_kEventManager.GetNumBroadcastHandlers();
    // Making an object for a load must not register a handler by itself, or there would be two
    // after the load.
    const std::unique_ptr<RKObject> loaded(RKObject::CreateByClassType(CT_WEAPON_SYSTEM, 9999));
    EXPECT_EQ(g_kEventManager.GetNumBroadcastHandlers(), handlers) << "its handler comes back with the event manager";
}

TEST_F(WeaponSystems, AStartFiringEventIsSavedExactlyAndSentRelativeToItsTarget)
{
    first.SetNiObject(new NiNode);
    // Gives the target a known radius of 10, which limits the offset in a message.
    first.GetNiObject()->SetFixedBound({{}, 10});
    first.UpdateNodeOnly();
    const struct {
        ObjectClass* target;
        // What arrives by message. Without a target there is no radius to measure by, and only the
        // direction is left, so (7, 0, 0) becomes (1, 0, 0).
        NiPoint3 offset, received;
    } cases[] = {
        {&first, {0, 4, 0}, {0, 4, 0}},
        {&first, {0, 0, -30}, {0, 0, -10}}, // capped at the radius
        {nullptr, {7, 0, 0}, {1, 0, 0}},
    };
    for (const auto& [target, offset, received] : cases) {
        std::unique_ptr<StartFiringEvent> event(NewEvent<StartFiringEvent>(ET_START_FIRING, nullptr, &ship));
        event->SetTarget(target);
        event->SetOffset(&offset);
        Buffer message, saved;
        ASSERT_TRUE(event->WriteToStream(message.stream) && event->Serialize(saved.stream));
        const std::unique_ptr<RKEvent> duplicate(event->Duplicate());
        // A duplicate does not take the target along.
        EXPECT_FALSE(Cast<StartFiringEvent>(duplicate.get())->GetTarget());

        event.reset(Cast<StartFiringEvent>(RKEvent::CreateFromStream(message.Rewind())));
        // The stream names the target by its ID, and the fixup turns this into the pointer.
        ASSERT_TRUE(event && RKObject::FixupNow(*event));
        EXPECT_EQ(event->GetTarget(), target);
        // A message rounds the offset, so it is compared with a tolerance. The saved event below
        // must match exactly.
        EXPECT_LT((event->GetOffset() - received).Length(), 0.05f);

        event.reset(RKObject::LoadObject<StartFiringEvent>(saved.Rewind()));
        ASSERT_TRUE(event && RKObject::FixupAll());
        EXPECT_EQ(event->GetTarget(), target);
        EXPECT_EQ(event->GetOffset(), offset);
    }
}

} // namespace
