#pragma once

#include "engine/objects/NiRTTI.h"

#include <cstdint>

class Record;

// What every shot carries to its target, be it a torpedo, a bolt or a beam: which shot it is, what kind of weapon fired
// it, and how wide an area it damages.
class WeaponPayload {
public:
    static constexpr NiRTTI ms_RTTI{"WeaponPayload"};

    enum PayloadType : std::int32_t { WP_DEFAULT, WP_PHASER, WP_TORPEDO, WP_PULSE, WP_TRACTOR };

    explicit WeaponPayload(PayloadType type = WP_DEFAULT) : payloadType(type) { NextID(); }

    // The hits of one shot share an ID, so that effects can tell a beam that goes on from a new one.
    std::int32_t GetID() const { return shotID; }
    void NextID(); // begins a new shot

    PayloadType GetPayloadType() const { return payloadType; }

    // A hit damages the subsystems within this radius, in the target's model space.
    float GetDamageRadiusFactor() const { return damageRadiusFactor; }
    void SetDamageRadiusFactor(float factor);

    void Fields(Record& record);

private:
    std::int32_t shotID = 0;
    PayloadType payloadType;
    float damageRadiusFactor = 1;
};
