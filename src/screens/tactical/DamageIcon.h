#pragma once

#include "screens/ShipSubscriptions.h"
#include "ui/controls/RKIcon.h"

// Marks one subsystem on the silhouette of a ship. It is hidden while the subsystem is whole, is coloured by its state
// otherwise, and blinks for six seconds after each hit unless the subsystem is destroyed.
class DamageIcon : public RKIcon {
    RK_CLASS(DamageIcon, RKIcon, CT_DAMAGE_ICON, Creatable{}, OwnHandlers{})

    explicit DamageIcon(std::int32_t id = 0) : RKIcon(id) {}
    DamageIcon(const char* groupName, std::int32_t number, ShipSubsystem* subsystem, const NiColorA* color = nullptr);
    ~DamageIcon() override { StopBlinking(); }

    ShipSubsystem* GetSubsystem() const;

    // `conditionWasSet` tells of a hit or a repair. Only a condition that has fallen starts the blinking.
    void UpdateState(bool conditionWasSet = false);
    void ResetPosition(); // the silhouette is taken to lie in the middle of the icon's pane

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    void StartBlinking();
    void StopBlinking();

    void HandleBlink(RKEvent* event);
    void HandleExpire(RKEvent* event);

    ObjRef<ShipSubsystem> subsystem;
    float lastCondition = 1; // as a fraction
    ShipSubscriptions blinkTimer{*this};
    ObjRef<RKTimer> expireTimer;
    bool isBlinking = false, isDark = false;
};
