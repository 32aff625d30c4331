/*
 * Places a radar icon and turns it to the heading of its object. Place is for moving blips and
 * lays the icon out again when it has to; Layout finds the object by its ID and works out the
 * heading itself. Both end in TurnQuad, which rewrites the corners of the icon's polygon.
 */
#include "screens/tactical/RadarBlip.h"

#include "app/campaign/Game.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ui/RKUIModule.h"
#include "ui/drawing/RKIconManager.h"
#include "world/objects/ObjectGroup.h"

#include <cmath>

void RadarBlip::SetShipID(std::int32_t id)
{
    objectID = id;
    ForgetAffiliation();
}

// The colour is looked up again after SetShipID or when the groups have changed. The object is not
// compared with the stored ID, so the caller must pass the matching one.
const RKColorA& RadarBlip::GetAffiliationColor(const ObjectClass& object)
{
    if (!affiliation || groupRevision != ObjectGroup::GetRevision()) {
        affiliation = &object.GetAffiliationValue();
        groupRevision = ObjectGroup::GetRevision();
    }
    return *affiliation;
}

void RadarBlip::Place(NiPoint2 center, const NiPoint3& forward)
{
    const NiPoint2 position = RKUIModule::PixelAlignPoint({center.x - GetWidth() / 2, center.y - GetHeight() / 2});
    const bool needsLayout = position != GetPosition() && MoveTo(position);
    if (!IsVisible())
        SetVisible(false);
    // Calls the base version, since the override would resize the icon and turn it with a heading
    // of its own.
    if ((needsLayout || !GetIconPoly()) && IsCompletelyVisible())
        RKIcon::Layout();
    TurnQuad(forward);
}

void RadarBlip::Layout()
{
    SizeToArtwork(false);
    RKIcon::Layout();
    const auto* object = GetObjectByID<BaseObjectClass>(objectID);
    // Multiplying by the transposed rotation brings the world direction into the space of the
    // player's ship.
    if (const ShipClass* player = Game::GetCurrentPlayer(); player && object)
        TurnQuad(player->GetWorldRotation().TransposeTimes(object->GetWorldForward()));
}

// An object that heads straight up or down is not turned.
void RadarBlip::TurnQuad(const NiPoint3& forward)
{
    RKIconPoly* const poly = GetIconPoly();
    if (!poly || GetIconNum() == ROUND)
        return;
    const float length = std::sqrt(forward.x * forward.x + forward.y * forward.y);
    const float sine = length > 1e-6f ? forward.x / length : 0, cosine = length > 1e-6f ? forward.y / length : 1;

    // The turn is made in pixels, which are square; fractions of the screen are not. Positions run upward.
    const float aspect = g_kIconManager.GetScreenWidth() / g_kIconManager.GetScreenHeight();
    const float halfWidth = poly->GetRect().width / 2, halfHeight = poly->GetRect().height / 2;
    // With an aspect of 4/3, half sizes of 0.015 and 0.02 and a heading to the right, up is
    // (0.015, 0) and right is (0, -0.02): the same pixels, a quarter turn on.
    const NiPoint3 right{halfWidth * cosine, -halfWidth * sine * aspect, 0};
    const NiPoint3 up{halfHeight * sine / aspect, halfHeight * cosine, 0};
    const std::span<NiPoint3, 4> corners = poly->GetPositions();
    const NiPoint2 adjustment = g_kIconManager.GetAdjustment();
    // The centre comes from the upright rectangle and not from the old corners, so repeated turns
    // don't add up.
    const NiPoint3 center{poly->GetRect().left + adjustment.x + halfWidth,
                          1 - (poly->GetRect().top + adjustment.y + halfHeight), corners[0].z};
    corners[0] = center - right + up;
    corners[1] = center - right - up;
    corners[2] = center + right - up;
    corners[3] = center + right + up;
    poly->Revise();
}

void RadarBlip::Fields(Record& record)
{
    RKIcon::Fields(record);
    // The cached affiliation is not recorded; it is found again from the object.
    record.Values(objectID);
}
