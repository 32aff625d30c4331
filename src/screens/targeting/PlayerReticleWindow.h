#pragma once

#include "framework/texts/RKString.h"
#include "screens/targeting/NamedReticleWindow.h"

#include <optional>

class ShipClass;
class ShipSubsystem;

// The reticle on the player's target. It adds range and speed, a marker on the targeted subsystem and a torpedo
// crosshair, whose brackets close as the bow or the stern comes in line with the torpedo's lead point. Within 4.5
// degrees the lock blinks and beeps. The corners are orange within torpedo range and grey beyond it.
class PlayerReticleWindow : public NamedReticleWindow {
    RK_CLASS(PlayerReticleWindow, NamedReticleWindow, CT_PLAYER_RETICLE_WINDOW, Creatable{})

    explicit PlayerReticleWindow(std::int32_t id) : NamedReticleWindow(id) {} // for loads
    PlayerReticleWindow();

    void PlaceMark() override;
    void RecalcBounds() override;
    void Fields(Record& record) override;

protected:
    bool IsInView(const ObjectClass& object) const override;
    void PlaceDetails(ObjectClass& object, float time) override;

private:
    // The first of each kind among the crosshair's children. Left comes before right, and upper before lower.
    enum CrosshairChild : std::int32_t {
        BRACKETS = 0,
        LOCK_BARS = 4,
        LOCK_POINTERS = 6,
        TICKS = 10,
        BRACKET_BACKINGS = 24,
        CROSSHAIR_CHILDREN = 32
    };
    // What the readout says. Its text is built only when this changes.
    struct Reading {
        std::int32_t range;                // hundredths of a kilometre
        std::optional<std::int32_t> speed; // kilometres an hour

        bool operator==(const Reading&) const = default;
    };

    RKParagraph* GetReadoutText() const;
    void WriteReadout(RKParagraph& text, const Reading& reading);
    void PlaceReadout(const ShipClass& player, ObjectClass& object);
    void PlaceSubsystemMarker(const ShipSubsystem* subsystem);

    void PlaceCrosshair(std::optional<float> misalignment);
    void PlaceTicks();
    void PlaceBrackets(float closure);
    void PlaceLock();
    void HideCrosshairChildren(std::int32_t first, std::int32_t end);
    void Blink(float time);

    ObjRef<RKPane> readout, crosshair;
    ObjRef<RKIcon> subsystemMarker, readoutBacking;
    bool isLocked = false, isLockLit = true;
    float lastBlinkTime = 0, blinkInterval = 0.5f; // seconds of game time

    std::optional<Reading> shownReading;
    RKString rangeUnit, speedUnit, line, number; // kept, so that a new reading allocates nothing
};
