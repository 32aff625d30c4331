#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>

// Weapon groups are numbered 1 to 32, and a set of them is a mask with bit g - 1 for group g.
namespace WeaponGroups {

inline constexpr std::int32_t ALL = 0; // every weapon belongs to it, but no mask contains it
inline constexpr std::int32_t LAST = 32;

constexpr bool Contains(std::int32_t mask, std::int32_t group)
{
    return group >= 1 && group <= LAST && (static_cast<std::uint32_t>(mask) >> (group - 1) & 1) != 0;
}

// The lowest group of the mask that is above `group`; 0 if there is none.
constexpr std::int32_t Next(std::int32_t mask, std::int32_t group)
{
    if (group >= LAST)
        return 0;
    const std::int32_t skipped = std::max(group, 0);
    const std::uint32_t above = static_cast<std::uint32_t>(mask) >> skipped;
    return above ? skipped + 1 + std::countr_zero(above) : 0;
}

constexpr std::int32_t First(std::int32_t mask) { return Next(mask, 0); }

} // namespace WeaponGroups
