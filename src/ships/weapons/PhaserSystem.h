#pragma once

#include "ships/weapons/MirroredOrders.h"

// The weapon system of the phaser banks. Its power level sets how hard their beams hit and how fast they drain.
class PhaserSystem : public MirroredOrders<PhaserSystem> {
    RK_CLASS(PhaserSystem, WeaponSystem, CT_PHASER_SYSTEM, Creatable{}, OwnHandlers{})

    enum PowerLevel : std::int32_t { PP_LOW, PP_MEDIUM, PP_HIGH };

    explicit PhaserSystem(std::int32_t id = 0) : MirroredOrders(id) {}

    std::int32_t GetPowerLevel() const { return powerLevel; }
    // Also sets the banks' power settings and posts ET_SET_PHASER_LEVEL. At any other level beams do no damage.
    void SetPowerLevel(std::int32_t level);

    struct BeamRates {
        float damageFactor = 0; // The share of a bank's maximum damage that it deals per second.
        float discharge = 0;    // Per second.
    };
    BeamRates GetBeamRates() const;

    std::int32_t WriteNetState(RKFileStream& stream) override;
    std::int32_t ReadNetState(RKFileStream& stream) override;

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    void SetPhaserLevelHandler(RKEvent* event);
    void AdoptPowerLevel(std::int32_t level); // Without an event.

    std::int32_t powerLevel = PP_MEDIUM;
};
