/*
 * Builds three constant tables that tie script-visible names to widget functions and enum values,
 * then registers them as three script classes. A function entry is called without an object, a
 * method entry acts on one, and a plain brace pair publishes a constant. Values after the name are
 * defaults for the last parameters of the bound function. The tables do nothing by themselves
 * until AddGaugeBindings runs.
 */
#include "script/binding/Bindings.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXFillGauge.h"
#include "widgets/HXNumericBar.h"
#include "widgets/HXTiledIcon.h"

namespace Bindings {

// Create has a default for all three parameters, so a script may call it with no arguments. The
// braces around PLATE make the compiler refuse a value that does not fit a signed 32-bit integer.
constexpr ScriptFunction fillGaugeFunctions[] = {
    function<&ScriptLines::Make<HXFillGauge, std::int32_t, const char*, bool>>(
        "Create", std::int32_t{WidgetIcons::PLATE}, nullptr, false),
    method<&HXFillGauge::SetObject>("SetObject"),
    method<&HXFillGauge::GetObject>("GetObject"),
    method<&HXFillGauge::SetFillColor>("SetFillColor"),
    method<&HXFillGauge::SetEmptyColor>("SetEmptyColor"),
    method<&HXFillGauge::SetAlternateColor>("SetAlternateColor"),
    method<&HXFillGauge::SetPythonMethods>("SetPythonMethods", nullptr),
    method<&HXFillGauge::SetFillDirection>("SetFillDirection"),
    method<&HXFillGauge::UpdateGauge>("UpdateGauge"),
    {"LEFT_TO_RIGHT", HXFillGauge::LEFT_TO_RIGHT},
    {"RIGHT_TO_LEFT", HXFillGauge::RIGHT_TO_LEFT},
    {"BOTTOM_TO_TOP", HXFillGauge::BOTTOM_TO_TOP},
    {"TOP_TO_BOTTOM", HXFillGauge::TOP_TO_BOTTOM},
};

// The range has two ends, so they leave through two Receiver arguments instead of a return value.
// As a free function that takes the bar first, it can be bound with method like a member.
static void GetBarRange(const HXNumericBar& bar, Receiver<float> minimum, Receiver<float> maximum)
{
    minimum = bar.GetMinimum();
    maximum = bar.GetMaximum();
}

// UpdateGauge defaults its argument to false here, while the fill gauge's entry of that name gives
// no default.
constexpr ScriptFunction numericBarFunctions[] = {
    function<&ScriptLines::Make<HXNumericBar, float, float>>("Create", 0, 0),
    method<&HXNumericBar::SetRange>("SetRange"),
    method<&GetBarRange>("GetRange"),
    method<&HXNumericBar::SetValue>("SetValue"),
    method<&HXNumericBar::GetValue>("GetValue"),
    method<&HXNumericBar::SetMarkerValue>("SetMarkerValue"),
    method<&HXNumericBar::GetMarker>("GetMarker"),
    method<&HXNumericBar::SetKeyInterval>("SetKeyInterval"),
    method<&HXNumericBar::GetKeyInterval>("GetKeyInterval"),
    method<&HXNumericBar::SetAlternateValue>("SetAlternateValue"),
    method<&HXNumericBar::SetUseMarker>("SetUseMarker"),
    method<&HXNumericBar::SetUseAlternateColor>("SetUseAlternateColor"),
    method<&HXNumericBar::SetUseButtons>("SetUseButtons"),
    method<&HXNumericBar::GetText>("GetText"),
    method<&HXNumericBar::GetPercentageText>("GetPercentageText"),
    method<&HXNumericBar::GetPositionFromAbsolutePercentage>("GetPositionFromAbsolutePercentage"),
    method<&HXNumericBar::SetNormalColor>("SetNormalColor"),
    method<&HXNumericBar::SetEmptyColor>("SetEmptyColor"),
    method<&HXNumericBar::SetUpdateEvent>("SetUpdateEvent"),
    method<&HXNumericBar::UpdateGauge>("UpdateGauge", false),
};

// The create entry and the Create function below share this one wrapper. Both supply a default for
// the colour pointer alone, so the text and the number must be passed.
constexpr auto createTiledIcon = &ScriptLines::Make<HXTiledIcon, const char*, std::int32_t, const NiColorA*>;
constexpr ScriptFunction tiledIconFunctions[] = {
    create<createTiledIcon>(nullptr),
    function<createTiledIcon>("Create", nullptr),
    method<&HXTiledIcon::IsTiling>("IsTiling"),
    method<&HXTiledIcon::SetTiling>("SetTiling"),
    method<&HXTiledIcon::IsTileSize>("IsTileSize"),
    method<&HXTiledIcon::SetTileSize>("SetTileSize"),
    method<&HXTiledIcon::GetTileNum>("GetTileNum"),
    method<&HXTiledIcon::SetTileNum>("SetTileNum"),
    {"DIRECTION_X", HXTiledIcon::DIRECTION_X},
    {"DIRECTION_Y", HXTiledIcon::DIRECTION_Y},
    {"TILE_X", static_cast<std::int32_t>(HXTiledIcon::TILE_X)},
    {"TILE_Y", HXTiledIcon::TILE_Y},
    {"TILE_SIZE_X", HXTiledIcon::TILE_SIZE_X},
    {"TILE_SIZE_Y", HXTiledIcon::TILE_SIZE_Y},
};

// The tables have internal linkage, so a new one reaches scripts only if it is added here.
void AddGaugeBindings()
{
    AddClass(scriptClass<HXFillGauge>(fillGaugeFunctions));
    AddClass(scriptClass<HXNumericBar>(numericBarFunctions));
    AddClass(scriptClass<HXTiledIcon>(tiledIconFunctions));
}

} // namespace Bindings
