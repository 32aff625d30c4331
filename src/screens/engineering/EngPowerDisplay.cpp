/*
 * Creates the power display, lets a script fill it, and supplies the gauges for it. A gauge is
 * tied to the power subsystem of the ship that the player has at that moment, and reads its level
 * through a pair of getters.
 */
#include "screens/engineering/EngPowerDisplay.h"

#include "app/campaign/Game.h"
#include "framework/objects/Record.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/PowerSubsystem.h"
#include "widgets/HXFillGauge.h"
#include "widgets/Palette.h"

ObjRef<EngPowerDisplay> EngPowerDisplay::current;

EngPowerDisplay* EngPowerDisplay::Create(float width, float height)
{
    // The ObjRef and `current` are set before the script runs, so that Init can already find the
    // display through GetPowerDisplay.
    const ObjRef<EngPowerDisplay> display = new EngPowerDisplay(width, height);
    current = display;
    PyEmbed_CallFunction("Bridge.PowerDisplay", "Init", display.Get());
    return display;
}

HXFillGauge* EngPowerDisplay::CreateBatteryGauge(std::int32_t kind) const
{
    static constexpr struct {
        HXFillGauge::Getter value, maximum;
        const RKColorA* color;
    } kinds[] = {
        {HXFillGauge::MAIN_BATTERY_POWER, HXFillGauge::MAIN_BATTERY_LIMIT, &g_kEngineeringMainPowerColor},
        {HXFillGauge::BACKUP_BATTERY_POWER, HXFillGauge::BACKUP_BATTERY_LIMIT, &g_kEngineeringBackupPowerColor},
        {HXFillGauge::CONDITION, HXFillGauge::MAX_CONDITION, &g_kEngineeringWarpCoreColor},
    };
    const ShipClass* player = Game::GetCurrentPlayer();
    const ObjRef<PowerSubsystem> plant = player ? player->GetPowerSubsystem() : nullptr;
    if (!plant)
        return nullptr;
    auto* gauge = new HXFillGauge(WidgetIcons::PLATE, nullptr);
    gauge->SetObject(plant);
    gauge->SetFillDirection(HXFillGauge::BOTTOM_TO_TOP);
    // `kinds` is indexed by GaugeKind, so its rows must keep that order. Another kind still yields
    // a gauge, but without getters or a fill colour.
    if (kind >= MAIN && kind <= WARP_CORE) {
        gauge->SetGetters(kinds[kind].value, kinds[kind].maximum);
        gauge->SetFillColor(*kinds[kind].color);
    }
    return gauge;
}

void EngPowerDisplay::Fields(Record& record)
{
    RKPane::Fields(record);
    if (record.IsLoading())
        current = this;
}
