/*
 * Finds the icon for a ship's species and converts its measures to fractions of the screen.
 * GetSize and ToScreen both go through GetNumber, so a species without an icon is measured by the
 * substitute throughout.
 */
#include "screens/tactical/Silhouette.h"

#include "app/settings/GraphicsModeInfo.h"
#include "ships/ShipClass.h"
#include "ships/properties/ShipProperty.h"
#include "ui/drawing/RKIconManager.h"

std::int32_t Silhouette::GetNumber(const ShipClass& ship)
{
    const RKIconGroup* group = g_kIconManager.GetIconGroup(GROUP);
    const ShipProperty* property = ship.GetShipProperty();
    return group && property && group->GetIcon(property->species) ? property->species : SPECIES_UNKNOWN;
}

NiPoint2 Silhouette::GetSize(const ShipClass& ship)
{
    const RKIconGroup* group = g_kIconManager.GetIconGroup(GROUP);
    const std::int32_t number = GetNumber(ship);
    return group ? NiPoint2{group->GetIconScreenWidth(number), group->GetIconScreenHeight(number)} : NiPoint2::ZERO;
}

// A sheet for one width of the screen ends with it, as Icons/Loading.py has it: ShipIcons_1280.png.
static bool IsDrawnFor(const GraphicsModeInfo& mode, const RKIconLocation& icon)
{
    const std::string_view panels = mode.GetVexilString();
    // Only the part from the last underscore is compared: a mode string ending in `_1280` matches
    // ShipIcons_1280.png, but not a sheet without a width in its name.
    return icon.texture->GetImage()->GetFileName().find(panels.substr(panels.rfind('_'))) != std::string::npos;
}

NiPoint2 Silhouette::ToScreen(const ShipClass& ship, NiPoint2 pixels)
{
    const GraphicsModeInfo* mode = GraphicsModeInfo::GetCurrentMode();
    const RKIconGroup* group = g_kIconManager.GetIconGroup(GROUP);
    const RKIconLocation* icon = group ? group->GetIcon(GetNumber(ship)) : nullptr;
    // With an artwork scale of 1.25, 40 pixels become 50 on a sheet drawn for this mode. On a
    // shared sheet they stay 40.
    const NiPoint2 scaled = pixels * (mode && icon && IsDrawnFor(*mode, *icon) ? mode->GetArtworkScale() : 1);
    return {g_kIconManager.ToScreenWidth(scaled.x), g_kIconManager.ToScreenHeight(scaled.y)};
}
