#pragma once

#include "screens/ShipSubscriptions.h"
#include "ui/RKPane.h"

class ObjectClass;
class RadarBlip;
class RKIcon;
class SensorSubsystem;
class ShipClass;

// The round scope of the radar. It shows the objects of the player's set by bearing and distance in the ship's own
// plane, coloured by their side and dimmed by their height above or below it. The target has a bracket, and so has for
// three seconds each ship that hits the player.
//
// `Tactical.Interface.RadarScope` creates the children, anew for each ship that the player takes.
class RadarScope : public RKPane {
    RK_CLASS(RadarScope, RKPane, CT_RADAR_SCOPE, Creatable{}, OwnHandlers{})

    enum Child : std::int32_t {
        SHIP_ICON, // blips begin at its edge
        RADAR_RING,
        BRACKET_PANE,
        TARGET_BRACKET,
        BLIP_PANE,
        PHASER_LINE_PANE,
        BACKGROUND_PANE
    };

    explicit RadarScope(std::int32_t id = 0) : RKPane(id) {}
    RadarScope(float width, float height);
    ~RadarScope() override { ClearBrackets(); }

    void Update();
    RKIcon* CreateShipIcon() const; // the silhouette of the player's ship; the caller owns it
    void SetTargetBracket(RadarBlip* bracket);

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    struct HitBracket {
        ObjRef<RadarBlip> icon;
        ObjRef<RKTimer> timer; // gone once the bracket has expired
        bool isPlaced = false; // by the present update
    };

    void Reset();
    float GetRadarRange(const SensorSubsystem& sensors) const;
    void PlaceHitBracket(std::int32_t objectID, NiPoint2 center, const NiPoint3& forward);
    void ClearBrackets();

    void SetPlayerHandler(RKEvent*) { Reset(); }
    void SetObjectUpdate(RKEvent* event);
    void GroupChangeHandler(RKEvent* event);
    void PlayerDamagedHandler(RKEvent* event);
    void BracketExpireHandler(RKEvent* event);

    std::vector<HitBracket> brackets;
    ObjRef<RadarBlip> targetBracket;
    bool hasRangeLimit = true;
    ShipSubscriptions atPlayer{*this};
};
