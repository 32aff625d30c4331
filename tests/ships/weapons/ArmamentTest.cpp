/*
 * Checks what the weapons of a ship do in a running set: where they reach, what a shot costs, how
 * beams end, how launches and orders pass between machines, and how tractor beams move a target.
 * Most tests give an order to a weapon system or fire one weapon, let Play advance the clock, and
 * then read the ships, the class lists or the script's list of effects. Tests that compare
 * machines write a state or message and read it back in the same process.
 */
#include "framework/LocalMachine.h"
#include "framework/ProgramConstants.h"
#include "framework/streams/RKBufferStream.h"
#include "network/RKMessage.h"
#include "ships/weapons/LaunchMessage.h"
#include "tests/ships/weapons/BattleProgram.h"

#include <algorithm>
#include <numbers>

namespace {

using TestShips::FirstWeaponOf;

class Armament : public BattleProgram {
protected:
    // A pulse launch makes a Torpedo object too, so bolts count as well.
    std::int32_t CountProjectiles() const { return set.GetClassObjects<Torpedo>().GetCount(); }
};

TEST_F(Armament, FiringArcs)
{
    // The shooter stands unturned at the origin, so a direction times a distance is also a point
    // in the world.
    const auto toward = [](float rightDegrees, float upDegrees, float distance = 100) {
        const float toRadians = std::numbers::pi_v<float> / 180;
        return FiringArc().GetDirection(rightDegrees * toRadians, upDegrees * toRadians) * distance;
    };
    // By default an arc reaches 112.5 degrees to each side, and from 5.6 degrees down to 135 up.
    const struct {
        // The pairs lie on both sides of a limit: the tube still reaches 29 degrees to the right,
        // but not 31. Straight behind and 60 up is the same direction as 120 up over the top,
        // which is below the bank's 135. Straight behind without a rise would be 180 and is out.
        // At 750 units the bank fails by its range, while IsInArc asks for the direction alone.
        NiPoint3 point;
        bool bank, gun, tube;
    } cases[] = {
        {toward(0, 0), true, true, true},       {toward(29, 0), true, true, true},
        {toward(31, 0), true, true, false},     {toward(0, -20), false, false, true},
        {toward(-100, 0), true, false, false},  {toward(120, 0), false, false, false},
        {toward(180, 0), false, false, false},  {toward(180, 60), true, false, false},
        {toward(0, 0, 750), false, true, true},
    };
    for (int row = 0; const auto& [point, bank, gun, tube] : cases) {
        EXPECT_EQ(FirstWeaponOf<PhaserBank>(shooter->GetPhaserSystem()).CanHit(point), bank) << row;
        EXPECT_EQ(FirstWeaponOf<PulseWeapon>(shooter->GetPulseWeaponSystem()).IsInArc(point), gun) << row;
        EXPECT_EQ(FirstWeaponOf<TorpedoTube>(shooter->GetTorpedoSystem()).IsInArc(point), tube) << row;
        ++row;
    }
}

TEST_F(Armament, PlanetBlocksBeamsAndSwallowsTorpedoes)
{
    // The planet is halfway to the victim and has a radius of 5, so it covers the line between the
    // ships.
    auto* const planet = new Planet;
    planet->SetTranslateXYZ(0, 30, 0);
    planet->UpdateNodeOnly();
    set.AddObjectToSet(planet, "Planet");
    shooter->GetPhaserSystem()->StartFiring(victim);
    shooter->GetTorpedoSystem()->GetWeapon(0)->FireDumb(0, false);
    // At 20 units a second the torpedo needs 1.25 seconds for the 25 units to the planet's near
    // side.
    Play(2);
    EXPECT_FALSE(shooter->GetPhaserSystem()->IsFiring());
    EXPECT_EQ(CountProjectiles(), 0);
    // The one entry comes from the torpedo. The beam was blocked and leaves no 'beam'.
    EXPECT_EQ(Run("Effects.calls"), "['hull']");
    EXPECT_EQ(victim->GetShields()->GetShieldPercentage(), 1);
}

TEST_F(Armament, BeamEndsWhenItsShipLeavesTheSet)
{
    const PhaserBank& bank = FirstWeaponOf<PhaserBank>(shooter->GetPhaserSystem());
    shooter->GetPhaserSystem()->StartFiring(victim);
    Play(1.5f);
    ASSERT_TRUE(bank.IsFiring());
    set.RemoveObjectByID(shooter->GetObjID());
    // The set no longer updates the ship, yet a single tick has to end the beam.
    Play(TICK);
    EXPECT_FALSE(bank.IsFiring());
    // Removal takes the ship out of the set's ownership. Back in the set, she is deleted with it
    // when the fixture ends.
    set.AddObjectToSet(shooter, "Shooter");
}

TEST_F(Armament, AScriptsFiringFlagLeavesNoBeamBehind)
{
    // The array of children can have empty slots, so its size would not be the number of effects.
    const auto isNode = [](const NiPointer<NiAVObject>& child) { return child != nullptr; };
    const auto countEffects = [&] { return std::ranges::count_if(set.GetEffectRoot()->GetChildren(), isNode); };
    const auto before = countEffects();
    PhaserSystem& system = *shooter->GetPhaserSystem();
    system.StartFiring(victim);
    PhaserBank& bank = FirstWeaponOf<PhaserBank>(&system);
    // Target and flag are set by hand before the first update, so the system meets a bank that
    // claims to fire although no update has started its beam. Stopping must still remove whatever
    // was added since.
    bank.SetTarget(*system.FindTargetEntry(victim));
    bank.SetFiring(true);
    Play(1);
    system.StopFiring();
    Play(1);
    EXPECT_EQ(countEffects(), before);
}

TEST_F(Armament, BanksFollowThePowerLevelOfAnotherMachine)
{
    // The victim's system plays the part of the shooter's system on another machine.
    PhaserSystem &original = *shooter->GetPhaserSystem(), &copy = *victim->GetPhaserSystem();
    const PhaserBank& bank = FirstWeaponOf<PhaserBank>(&copy);
    const auto order = [&copy](std::int32_t level) {
        g_kEventManager.DispatchEvent(
            EventRef(NewEvent<RKCharEvent>(ET_SET_PHASER_LEVEL, nullptr, &copy, static_cast<char>(level))));
    };
    order(PhaserSystem::PP_LOW);
    EXPECT_EQ(bank.GetPowerSetting(), PhaserBank::EW_LOW);
    // No power level has this number, so the order is ignored and the low setting stays.
    order(99);
    EXPECT_EQ(bank.GetPowerSetting(), PhaserBank::EW_LOW);

    original.SetPowerLevel(PhaserSystem::PP_HIGH);
    char bytes[256]{};
    // Both streams lie over the same bytes with positions of their own, so the reader starts at
    // the beginning without a rewind.
    RKBufferStream written(bytes, sizeof bytes), read(bytes, sizeof bytes);
    original.WriteNetState(written);
    copy.ReadNetState(read);
    EXPECT_EQ(bank.GetPowerSetting(), PhaserBank::EW_HIGH) << "as a player learns it who joins later";
}

TEST_F(Armament, SwitchingAmmoLoadsFromTheNewType)
{
    TorpedoSystem& system = *shooter->GetTorpedoSystem();
    // A type starts with 400 torpedoes, so 3 are left. After the switch they fill only three of
    // the four slots. The removed type 0 then fills none.
    EXPECT_EQ(system.LoadAmmoType(1, -397), -397);
    system.RemoveAmmoType(0);
    system.SetAmmoType(1, false);
    EXPECT_EQ(system.GetNumReady(), 3);
    system.SetAmmoType(0, false);
    EXPECT_EQ(system.GetNumReady(), 0);

    // One number below the range, the first one past the two types, and one far outside. The
    // direct call and the network event must both leave the current type alone, and loading must
    // report that nothing was added.
    for (const std::int32_t unknown : {-1, 2, 9}) {
        system.SetAmmoType(unknown);
        g_kEventManager.DispatchEvent(
            EventRef(NewEvent<RKCharEvent>(ET_NET_TORPEDO_TYPE_CHANGED, nullptr, &system, static_cast<char>(unknown))));
        EXPECT_EQ(system.GetCurrentAmmoTypeNumber(), 0);
        EXPECT_EQ(system.LoadAmmoType(unknown, 5), 0);
    }
}

TEST_F(Armament, EveryShotRestartsASlotOfItsOwn)
{
    TorpedoTube& tube = FirstWeaponOf<TorpedoTube>(shooter->GetTorpedoSystem());
    // The clock moves by hand, so the second shot finds the tube just as the first one left it and
    // has to take the other slot. If both shots restarted the same slot, the tube would not be
    // full again after the wait.
    for (int shot = 0; shot < 2; ++shot, gameClock.gameTime += 1) // No update in between.
        EXPECT_TRUE(tube.FireDumb(0, false));
    EXPECT_EQ(shooter->GetTorpedoSystem()->GetNumAvailableTorpsToType(0), 398);
    Play(6);
    EXPECT_EQ(tube.GetNumReady(), 2);
}

TEST_F(Armament, ShotThatCannotLeaveCostsNothing)
{
    // The script of the first ship raises an error in Create, and the second ship names no script
    // at all. The shooter, taken out of the set below, has no place to put a projectile.
    ShipClass &withDuds = AddShip({100, 0, 0}, "Dud"), &withoutModule = AddShip({200, 0, 0}, nullptr);
    // The set gives the ship up, so this pointer deletes her when the test ends.
    const std::unique_ptr<BaseObjectClass> outside(set.RemoveObjectByID(shooter->GetObjID()));
    for (ShipClass* ship : {&withDuds, &withoutModule, shooter}) {
        PulseWeapon& gun = FirstWeaponOf<PulseWeapon>(ship->GetPulseWeaponSystem());
        // The second attempt must fail like the first, but without calling the script again. Of
        // the four attempts with the Dud module, just two reach Create, one from the gun and one
        // from the tube.
        for (int attempt = 0; attempt < 2; ++attempt) {
            EXPECT_FALSE(gun.FireDumb(0, false));
            EXPECT_FALSE(ship->GetTorpedoSystem()->GetWeapon(0)->FireDumb(0, false));
        }
        EXPECT_EQ(gun.GetChargeLevel(), gun.GetMaxCharge());
        EXPECT_EQ(ship->GetTorpedoSystem()->GetNumReady(), 4);
    }
    EXPECT_EQ(CountProjectiles(), 0);
    EXPECT_EQ(Run("import Dud\nlen(Dud.tries)"), "2") << "once for each weapon";
}

TEST_F(Armament, TorpedoTurnsByItsGuidanceAndBoltPointsWhereItFlies)
{
    // The victim is 1,000 units to the left, at a right angle to the flight. The torpedo covers
    // only 60 units in six seconds, so that angle hardly changes, and the guidance alone limits
    // the turn to 0.25 radians.
    Torpedo& torpedo = *Torpedo::Create("Shot", {1000, 60, 0});
    torpedo.SetBoltModel(*new NiNode);
    torpedo.SetVelocity({0, 10, 0});
    torpedo.SetTarget(victim->GetObjID());
    torpedo.UpdateNodeOnly();
    set.AddObjectToSet(&torpedo, nullptr);
    Play(6);
    EXPECT_NEAR(torpedo.GetVelocity().Length(), 10, 0.001f);
    // Measures the turn from the y axis towards negative x, which is the side of the target.
    EXPECT_NEAR(std::atan2(-torpedo.GetVelocity().x, torpedo.GetVelocity().y), 0.25f, 0.005f);
    EXPECT_LT(torpedo.GetWorldForward().AngleTo(torpedo.GetVelocity()), 0.001f);
}

TEST_F(Armament, LaunchMessagesMakeCopiesAndSpendNothing)
{
    const struct {
        std::uint8_t opcode;
        Weapon* weapon;
        std::int32_t targetID;
        // A target adds 8 bytes to a torpedo message and 4 to a pulse message. The target ID 0
        // means no target and adds nothing.
        std::size_t bytes;
    } cases[] = {
        {CREATE_TORP_MESSAGE, shooter->GetTorpedoSystem()->GetWeapon(0), victim->GetObjID(), 18},
        {CREATE_TORP_MESSAGE, shooter->GetTorpedoSystem()->GetWeapon(0), 0, 10},
        {CREATE_PULSE_MESSAGE, shooter->GetPulseWeaponSystem()->GetWeapon(0), victim->GetObjID(), 14},
        {CREATE_PULSE_MESSAGE, shooter->GetPulseWeaponSystem()->GetWeapon(0), 0, 10},
    };
    for (const auto& [opcode, weapon, targetID, bytes] : cases) {
        const auto message = LaunchMessage{opcode, weapon->GetObjID(), 7, true, false, {1, 0, 0}, targetID, {}}.Write();
        ASSERT_EQ(message->GetData().size(), bytes);
        // Every shorter beginning of the message must be refused as a whole, from no bytes at all
        // to all but the last.
        for (std::size_t length = 0; length < bytes; ++length) {
            RKMessage cut;
            cut.SetData(message->GetData().first(length));
            EXPECT_FALSE(LaunchMessage::Read(cut)) << length;
        }

        LaunchMessage received = LaunchMessage::Read(*message).value();
        const Torpedo* const copy = received.Apply();
        ASSERT_TRUE(copy);
        // The message carries the direction (1, 0, 0), and the script's launch speed of 20 gives
        // it its length.
        EXPECT_EQ(copy->GetVelocity(), NiPoint3(20, 0, 0));
        EXPECT_EQ(copy->GetPlayerID(), 7);
        EXPECT_EQ(copy->GetTargetID(), targetID);
        EXPECT_EQ(copy->GetGuidanceLifeTime(), 5);
        // This ID belongs to a ship and not to a weapon, so no copy may be made.
        received.weaponID = victim->GetObjID();
        EXPECT_FALSE(received.Apply());
    }
    // Four copies were launched, two from a tube and two from the gun, and both are still full.
    EXPECT_EQ(shooter->GetTorpedoSystem()->GetNumReady(), 4);
    EXPECT_EQ(FirstWeaponOf<PulseWeapon>(shooter->GetPulseWeaponSystem()).GetChargeLevel(), 5);
}

TEST_F(Armament, OnlyLocalOrdersAreMirrored)
{
    localMachine.SetMultiplayer(true);
    PhaserSystem* const beams = shooter->GetPhaserSystem();
    auto* const order = NewEvent<StartFiringEvent>(ET_START_FIRING, nullptr, beams);
    order->SetTarget(victim);
    // The order comes in as an event, so it is carried out but not announced again. Removing the
    // notice doubles as the question whether one was queued, which works only while no events are
    // processed in between.
    g_kEventManager.DispatchEvent(EventRef(order));
    EXPECT_TRUE(beams->IsInTargetList(victim));
    EXPECT_FALSE(g_kEventManager.RemoveEventsForDestination(beams, ET_START_FIRING_NOTIFY));
    // A direct call is a local order and does queue its notice.
    beams->StopFiring();
    EXPECT_TRUE(g_kEventManager.RemoveEventsForDestination(beams, ET_STOP_FIRING_NOTIFY));
}

TEST_F(Armament, TractorModes)
{
    // The beam has a strength of 25 a second. It acts for two seconds on a mass of 10. Towing spends half of it on
    // stopping what it has moved in the frame before.
    using Tractor = TractorBeamSystem;
    // Over two seconds the beam can change the speed by 25 * 2 / 10 = 5, which brings 8 down to 3
    // for holding and towing. Mode 9 does not exist: the beam still counts as hitting, but moves
    // nothing.
    const struct {
        std::int32_t mode;
        float startSpeed, endSpeed;
        // Empty where the row does not check the distance.
        std::optional<float> travel;
    } cases[] = {
        {Tractor::TBS_HOLD, 8, 3, {}},    {Tractor::TBS_TOW, 8, 3, {}},    {Tractor::TBS_PULL, 0, -3.5f, {}},
        {Tractor::TBS_PUSH, 0, 3.5f, {}}, {Tractor::TBS_TOW, 0, 0, -2.5f}, {9, 0, 0, 0},
    };
    Tractor& tractor = *shooter->GetTractorBeamSystem();
    const auto place = [](ShipClass& ship, float y) {
        ship.SetTranslateXYZ(500, y, 0);
        ship.SetVelocity({});
        ship.UpdateNodeOnly();
    };
    place(*shooter, 0);
    victim->SetMass(10);
    Play(1);
    for (const auto& [mode, startSpeed, endSpeed, travel] : cases) {
        place(*victim, 60);
        tractor.SetMode(mode);
        tractor.StartFiring(victim);
        // Otherwise the idle projector would first wait for its timer and act for less than the
        // two seconds.
        tractor.SetForceUpdate(true);
        victim->SetVelocity({0, startSpeed, 0});
        Play(2);
        EXPECT_NEAR(victim->GetVelocity().y, endSpeed, 0.1f) << mode;
        EXPECT_LT(victim->GetAngularVelocity().Length(), 0.001f) << mode;
        if (travel) {
            EXPECT_NEAR(victim->GetWorldLocation().y - 60, *travel, 0.2f) << mode;
        }
        // One entry in each row, so a beam that was stopped and started again is not listed twice.
        EXPECT_EQ(victim->GetTractorBeamsHitting().size(), 1u);
        tractor.StopFiring();
    }
}

TEST_F(Armament, DockingGivesBackOnlyTheCollisionsThatItTook)
{
    TractorBeamSystem& tractor = *shooter->GetTractorBeamSystem();
    // The beam turns collisions off in both rounds. In the second they were off before, so ending
    // the docking must not turn them on.
    for (const bool couldCollide : {true, false}) {
        shooter->EnableCollisionsWith(*victim, couldCollide);
        tractor.SetMode(TractorBeamSystem::TBS_DOCK_STAGE_1);
        tractor.StartFiring(victim);
        Play(1);
        EXPECT_FALSE(victim->CanCollide(shooter));
        tractor.SetMode(TractorBeamSystem::TBS_HOLD);
        tractor.StopFiring();
        EXPECT_EQ(victim->CanCollide(shooter), couldCollide);
    }
}

} // namespace
