// Shows the markers of all of a Lampwright's properties from above, and checks that each beam bank draws on its own
// side.

#include "framework/properties/RKModelPropertySet.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "tests/stage/GameProgram.h"
#include "ui/RKRootPane.h"

namespace markers {

static Play Show(Stage& stage)
{
    const GameProgram program(stage);
    co_yield 1;
    g_kRootWindow.KillChildren();
    g_kRootWindow.SetCursorVisible(false);
    constexpr const char* none = nullptr;
    const std::unique_ptr<ShipClass> ship(
        PyEmbed_CallFunction<ShipClass*>("loadspacehelper", "CreateShip", "Lampwright", none, none).value());
    NiNode* const host = ship->GetNode();
    for (NiAVObject* child : host->GetChildren())
        if (child && child != ship->GetNiObject())
            child->SetHidden(true); // The running lights would blink between the screenshots.
    stage.ShowModel(host, {0, -0.4f, 4.4f}, {});
    co_yield 4;
    const Picture plain = stage.TakePicture();

    const auto banks = ship->GetPropertySet()->GetPropertiesByType(CT_PHASER_PROPERTY);
    for (banks->RKBeginIteration(); const RKModelPropertyInstance* bank = banks->RKGetNext();) {
        bank->GetProperty()->ShowOnModel(true, host, host);
        co_yield 1;
        const Area drawn = stage.TakePicture().FindDifferences(plain, 2);
        const int right = (drawn.left + drawn.right - plain.GetWidth()) / 2;
        const int down = (drawn.top + drawn.bottom - plain.GetHeight()) / 2;
        const bool isAbeam = std::abs(right) > std::abs(down);
        const char* side = isAbeam ? (right > 0 ? "to starboard" : "to port") : (down > 0 ? "astern" : "ahead");
        stage.Log(bank->GetProperty()->GetName().GetCString() + " draws " + side);
        bank->GetProperty()->ShowOnModel(false, host, host);
    }

    const auto all = ship->GetPropertySet()->GetPropertiesByType(RKModelProperty::ms_RTTI.type);
    for (all->RKBeginIteration(); const RKModelPropertyInstance* instance = all->RKGetNext();)
        instance->GetProperty()->ShowOnModel(true, host, host);
    co_yield 1;
    stage.Keep(stage.TakePicture(), "all markers");
    ship->GetNiObject()->SetHidden(true); // The hull covers most of the crosses.
    co_yield 1;
    stage.Keep(stage.TakePicture(), "without the hull");
    stage.ShowModel(nullptr, {}, {});
}
static const CompiledPart show("markers", "play", Show);

} // namespace markers
