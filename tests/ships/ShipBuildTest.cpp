#include "framework/streams/RKBufferStream.h"
#include "ships/properties/BlinkingLightProperty.h"
#include "ships/properties/PhaserProperty.h"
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
        if (subsystem->GetNumChildSubsystems() > 0)
            text += " (" + Describe(subsystem->GetChildSubsystems()) + ")";
    }
    return text;
}

TEST_F(ShipBuild, EnginesGoUnderThePrincipalSystem)
{
    const auto ship = TestShips::MakeUnbuilt();
    AddProperty<ImpulseEngineProperty>(*ship, "Spare System").primary = false;
    AddProperty<EngineProperty>(*ship, "Warp Engine").engineType = EngineProperty::EP_WARP;
    const EngineProperty& last = AddProperty<EngineProperty>(*ship, "Last Engine");
    const HullProperty& secondHull = AddProperty<HullProperty>(*ship, "Second Hull");
    ship->SetupProperties();

    EXPECT_EQ(
        Describe(ship->GetSubsystems()),
        "Hull, Impulse System (Port Engine, Starboard Engine, Last Engine), Power Plant, Spare System, Warp Engine, "
        "Second Hull");
    EXPECT_EQ(ship->GetHull()->GetProperty(), &secondHull);
    EXPECT_EQ(ship->GetSubsystemByProperty(&last), ship->GetImpulseEngineSubsystem()->GetChildSubsystem(2));
}

TEST_F(ShipBuild, ArcsAreSortedAndDirectionsNormalised)
{
    const auto ship = TestShips::MakeEmpty();
    auto& bank = AddProperty<PhaserProperty>(*ship, "Bank");
    bank.arcWidthAngles = {1, -1};
    bank.SetOrientation({-4, 0, 0}, {});
    auto& tube = AddProperty<TorpedoTubeProperty>(*ship, "Tube");
    tube.direction = {};
    ship->SetupProperties();

    EXPECT_EQ(bank.arcWidthAngles.min, -1);
    EXPECT_EQ(bank.arcWidthAngles.max, 1);
    EXPECT_EQ(bank.GetOrientationRight(), NiPoint3::UNIT_Y);
    EXPECT_EQ(tube.direction, NiPoint3::UNIT_Y);
}

} // namespace
