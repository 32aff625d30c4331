#pragma once

#include "world/objects/ObjectClass.h"

class RKIconGroup;
class ShipClass;

// The flash where a ship enters or leaves warp: a sprite that runs through the icon group "WarpFlashTextures" forward
// and back, with the sound "Warp Flash". It adds itself to its set and deletes itself when its time is up. Without
// those icons it is only heard.
class WarpFlash : public ObjectClass {
    RK_CLASS(WarpFlash, ObjectClass, CT_WARP_FLASH, Creatable{}, ClassFlags{KEPT_IN_CLASS_LISTS})

    static constexpr float DEFAULT_DURATION = 1.5f; // seconds

    explicit WarpFlash(std::int32_t id = 0) : ObjectClass(id) {} // For loading.
    // The sprite is 5 radii wide and 10 tall. Both return null without a set.
    static WarpFlash* Create(const ShipClass& ship, float duration = DEFAULT_DURATION);
    static WarpFlash* CreateWithoutShip(SetClass* set, const NiPoint3& location, float radius,
                                        float duration = DEFAULT_DURATION);

    static const RKIconGroup* LoadTextures(); // Null if no script has registered the group.

    void Update(float time) override;

    void Fields(Record& record) override;
    void RefreshNode() override;
    static void CounterFields(Record& record);

private:
    void BuildFlashNode();

    float startTime = 0, endTime = 0; // game time
    float width = 0;

    static inline std::uint32_t counter = 0; // Numbers the flashes' names.
};
