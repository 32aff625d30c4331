#pragma once

#include "engine/math/NiTransform.h"
#include "ui/controls/RKIcon.h"

class ObjectClass;
struct RKColorA;

// An icon on the radar that belongs to one object: its blip, or a bracket around that. All but the round blip turn with
// the object's heading, as seen from above the player's ship.
class RadarBlip : public RKIcon {
    RK_CLASS(RadarBlip, RKIcon, CT_RADAR_BLIP, Creatable{})

    enum Number : std::int32_t { SHIP = 410, ROUND = 420, HIT_BRACKET = 430 }; // among the widgets' icons

    explicit RadarBlip(std::int32_t id = 0) : RKIcon(id) {}
    RadarBlip(const char* group, std::int32_t iconNumber, std::int32_t shownID = 0)
        : RKIcon(group, iconNumber), objectID(shownID)
    {}

    std::int32_t GetShipID() const { return objectID; }
    void SetShipID(std::int32_t id);

    // Centres the icon on a point of its pane and shows it. `forward` is the object's heading in the player's axes.
    // This runs for every blip in every frame, so it moves the existing quad instead of making a new one.
    void Place(NiPoint2 center, const NiPoint3& forward);

    // The colour of the object's side. It is looked up again only after a change of any group, and after this call.
    const RKColorA& GetAffiliationColor(const ObjectClass& object);
    void ForgetAffiliation() { affiliation = nullptr; }

    void Layout() override;
    void Fields(Record& record) override;

private:
    void TurnQuad(const NiPoint3& forward);

    std::int32_t objectID = 0;
    const RKColorA* affiliation = nullptr;
    std::uint32_t groupRevision = 0; // at which it was looked up
};
