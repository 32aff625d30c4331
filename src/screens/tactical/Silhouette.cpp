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

NiPoint2 Silhouette::ToScreen(NiPoint2 pixels)
{
    const GraphicsModeInfo* mode = GraphicsModeInfo::GetCurrentMode();
    const NiPoint2 scaled = pixels * (mode ? mode->GetArtworkScale() : 1);
    return {g_kIconManager.ToScreenWidth(scaled.x), g_kIconManager.ToScreenHeight(scaled.y)};
}
