/*
 * Numbers shots from one counter shared by all payloads, and records their data.
 */
#include "ships/weapons/WeaponPayload.h"

#include "framework/objects/Record.h"

#include <cmath>

void WeaponPayload::NextID()
{
    static std::uint32_t counter = 0; // unsigned, so that it may wrap
    shotID = static_cast<std::int32_t>(counter++);
}

void WeaponPayload::SetDamageRadiusFactor(float factor)
{
    // NaN and infinity leave the old factor in place.
    if (std::isfinite(factor))
        damageRadiusFactor = factor;
}

void WeaponPayload::Fields(Record& record) { record.Values(shotID, payloadType, damageRadiusFactor); }
