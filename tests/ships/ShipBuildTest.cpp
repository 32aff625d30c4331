/*
 * Checks how a ship's subsystems are built from its properties and whether a ship survives being
 * saved and loaded. The build tests add properties, call `SetupProperties` and look at the
 * resulting tree or at the corrected properties. The record tests write the pending events and
 * then the ship into a byte vector, and load them in the same order. They compare the bytes, cut
 * them short or save a reference to a dead object, and rely on the object count to reveal
 * leftovers.
 */
#include "framework/streams/RKBufferStream.h"
#include "ships/properties/BlinkingLightProperty.h"
#include "ships/properties/PhaserProperty.h"
#include "ships/properties/TorpedoSystemProperty.h"
#include "ships/properties/TorpedoTubeProperty.h"
#include "tests/ships/ShipProgram.h"

#include <string>
#include <vector>

namespace {

using ShipBuild = ShipProgram;
using TestShips::AddProperty;

// "System (Child, Child), Other"
std::string Describe(const ShipSubsystem::List& subsystems)
{
    std::string text;
    for (const auto& subsystem : subsystems) {
        text += (text.empty() ? "" : ", ") + std::string(subsystem->GetName());
        // A system's children are listed in full before its next sibling, and a system without
        // children gets no brackets.
        if (subsystem->GetNumChildSubsystems() > 0)
            text += " (" + Describe(subsystem->GetChildSubsystems()) + ")";
    }
    return text;
}

TEST_F(ShipBuild, EnginesGoUnderThePrincipalSystem)
{
    const auto ship = TestShips::MakeUnbuilt();
    // A system that is not primary gets no engines, though it is of the same type as the principal
    // one. The warp engine has no warp system to go under and so stays at the top level.
    AddProperty<ImpulseEngineProperty>(*ship, "Spare System").primary = false;
    AddProperty<EngineProperty>(*ship, "Warp Engine").engineType = EngineProperty::EP_WARP;
    const EngineProperty& last = AddProperty<EngineProperty>(*ship, "Last Engine");
    const HullProperty& secondHull = AddProperty<HullProperty>(*ship, "Second Hull");
    ship->SetupProperties();

    EXPECT_EQ(
        Describe(ship->GetSubsystems()),
        "Hull, Impulse System (Port Engine, Starboard Engine, Last Engine), Power Plant, Spare System, Warp Engine, "
        "Second Hull");
    // With two hulls, the one added last is the ship's hull.
    EXPECT_EQ(ship->GetHull()->GetProperty(), &secondHull);
    EXPECT_EQ(ship->GetSubsystemByProperty(&last), ship->GetImpulseEngineSubsystem()->GetChildSubsystem(2));
}

TEST_F(ShipBuild, WeaponPropertiesAreTidied)
{
    const auto ship = TestShips::MakeEmpty();
    auto& bank = AddProperty<PhaserProperty>(*ship, "Bank");
    // The limits are given in the wrong order, the forward vector is not of unit length and the up
    // vector is zero. Setup sorts the limits and falls back on z as up, so that facing -x puts
    // right at +y. A zero tube direction becomes +y.
    bank.arcWidthAngles = {1, -1};
    bank.SetOrientation({-4, 0, 0}, {});
    auto& tube = AddProperty<TorpedoTubeProperty>(*ship, "Tube");
    tube.direction = {};
    const auto& torpedoes = AddProperty<TorpedoSystemProperty>(*ship, "Torpedoes");
    ship->SetupProperties();

    EXPECT_EQ(bank.arcWidthAngles.min, -1);
    EXPECT_EQ(bank.arcWidthAngles.max, 1);
    EXPECT_EQ(bank.GetOrientationRight(), NiPoint3::UNIT_Y);
    EXPECT_EQ(tube.direction, NiPoint3::UNIT_Y);
    EXPECT_TRUE(torpedoes.aimedWeapon);
}

// -- The saved record -------------------------------------------------------------------------------------------------

class ShipRecord : public ShipProgram {
protected:
    // A damaged ship in the middle of a turn, with a running light, whose hull property has been replaced in its set.
    static std::unique_ptr<ShipClass> MakeBusyShip()
    {
        auto ship = TestShips::MakeUnbuilt();
        AddProperty<BlinkingLightProperty>(*ship, "Light");
        ship->SetupProperties();
        ship->GetHull()->GetProperty()->radius = 3;
        // The subsystem was built before this and keeps the property with radius 3, while the set
        // now lists the new one under the same name. The record must therefore carry both.
        AddProperty<HullProperty>(*ship, "Hull");
        ship->GetImpulseEngineSubsystem()->GetChildSubsystem(0)->SetConditionPercentage(0.75f);
        ship->DisableCollisionDamage(true);
        ship->SetImpulse(1, RKPoint3::GetModelForward(), Spin::MODEL_SPACE);
        ship->TurnTowardDirection({1, 0, 0});
        Fly(*ship, 2);
        return ship;
    }

    // The events of the subsystems' watchers come first, as in a saved game.
    static std::vector<char> Save(ShipClass& ship)
    {
        // 65536 bytes are room to write in; the vector is cut to the stream's position afterwards.
        std::vector<char> bytes(1 << 16);
        RKBufferStream stream;
        stream.SetBuffer(bytes.data(), static_cast<std::int32_t>(bytes.size()));
        EXPECT_TRUE(g_kEventManager.SaveEvents(stream) && ship.Serialize(stream));
        bytes.resize(static_cast<std::size_t>(stream.GetPos()));
        return bytes;
    }

    // Works on its own copy of the bytes, so one saved record can be loaded and compared later.
    // Returns null if either the events or the ship fail to load.
    static std::unique_ptr<ShipClass> Load(std::vector<char> bytes)
    {
        RKBufferStream stream;
        stream.SetBuffer(bytes.data(), static_cast<std::int32_t>(bytes.size()));
        std::unique_ptr<ShipClass> ship(RKEventManager::LoadEvents(stream) ? RKObject::LoadObject<ShipClass>(stream)
                                                                           : nullptr);
        // References between objects are resolved only once the whole ship is there. After a
        // failed load the pending ones are dropped, or they would still wait when the next record
        // is loaded.
        if (ship)
            EXPECT_TRUE(RKObject::FixupAll());
        else
            RKObject::DropPendingFixups();
        return ship;
    }
};

TEST_F(ShipRecord, ALoadedShipIsTheSameShip)
{
    auto ship = MakeBusyShip();
    const std::vector<char> saved = Save(*ship);
    const auto attachedNodes = ship->GetNode()->GetChildCount();
    // The first ship must be gone before its record is loaded, or its objects would exist twice.
    ship.reset();

    ship = Load(saved);
    ASSERT_TRUE(ship);
    EXPECT_EQ(ship->GetHull()->GetRadius(), 3) << "the property that it was built from";
    EXPECT_TRUE(ship->IsCollisionDamageDisabled());
    EXPECT_EQ(ship->GetNode()->GetChildCount(), attachedNodes) << "the running light";
    EXPECT_EQ(ship->GetPowerSubsystem()->GetPowerWanted(1), ship->GetImpulseEngineSubsystem()->GetPowerWanted());
    // `Fly` ended by processing the events before the first save, so the queue is emptied here too
    // before the bytes are compared.
    g_kEventManager.ProcessEvents();
    EXPECT_TRUE(Save(*ship) == saved);
}

TEST_F(ShipRecord, ATruncatedRecordLeavesNothingBehind)
{
    // The temporary ship dies at the end of this statement and is not in the count that follows.
    const std::vector<char> saved = Save(*MakeBusyShip());
    const std::size_t objects = RKObject::GetObjectCount();
    // The cuts run from one missing byte to nearly everything. With 5000 bytes, the last cut
    // removes 1 + 99 * 5000 / 100 = 4951 and leaves 49.
    for (std::size_t cut = 1; cut <= 100; ++cut) {
        EXPECT_FALSE(
            Load({saved.begin(), saved.end() - static_cast<std::ptrdiff_t>(1 + (cut - 1) * saved.size() / 100)}))
            << cut;
        g_kEventManager.ProcessEvents();
        // Events that were loaded before the record broke off belong to no ship and are deleted
        // before the count.
        RKObject::DeleteAll<RKEvent>();
        ASSERT_EQ(RKObject::GetObjectCount(), objects) << cut;
    }
}

struct Projector : ShipSubsystem {
    RK_CLASS(Projector, ShipSubsystem, CT_TRACTOR_BEAM_PROJECTOR)
};

TEST_F(ShipRecord, ATractorProjectorMayDieWhileItHits)
{
    auto ship = TestShips::Make();
    Projector letsGo;
    auto dies = std::make_unique<Projector>();
    g_kEventManager.AddEvent(NewEvent(ET_TRACTOR_BEAM_STARTED_HITTING, &letsGo, ship.get()));
    g_kEventManager.AddEvent(NewEvent(ET_TRACTOR_BEAM_STARTED_HITTING, dies.get(), ship.get()));
    g_kEventManager.AddEvent(NewEvent(ET_TRACTOR_BEAM_STOPPED_HITTING, &letsGo, ship.get()));
    g_kEventManager.ProcessEvents();
    ASSERT_EQ(ship->GetTractorBeamsHitting().size(), 1u);
    EXPECT_EQ(ship->GetTractorBeamsHitting()[0].Get(), dies.get());

    // The ship still lists this projector when it is saved, so the record has to load although the
    // projector is gone.
    dies.reset();
    const std::vector<char> saved = Save(*ship);
    ship.reset();
    EXPECT_TRUE(Load(saved));
}

} // namespace
