#pragma once

#include "engine/objects/NiRTTI.h"
#include "framework/texts/OptionalText.h"
#include "ships/properties/WeaponGroups.h"

#include <vector>

class Record;

// A named set of weapon groups that a weapon system fires one after the other, lowest group first.
class FiringChain {
public:
    static constexpr NiRTTI ms_RTTI{"FiringChain"};

    // Reads pairs of group digits and a name: "12;Forward;3;Aft" is the chain Forward with groups 1 and 2, and the
    // chain Aft with group 3. Empty tokens, characters other than 1 to 9 among the digits, and digits without a name
    // are skipped.
    static std::vector<FiringChain> Parse(std::string_view text);

    const char* GetName() const { return name.Get(); }
    void SetName(const char* text) { name = text; }
    std::int32_t GetWeaponGroups() const { return groups; } // A mask: see WeaponGroups.h.
    void SetWeaponGroups(std::int32_t mask) { groups = mask; }

    bool HasGroup(std::int32_t group) const { return WeaponGroups::Contains(groups, group); }
    // Both return 0 if there is no such group.
    std::int32_t GetFirstGroup() const { return WeaponGroups::First(groups); }
    std::int32_t GetNextGroup(std::int32_t group) const { return WeaponGroups::Next(groups, group); }

    void Fields(Record& record);

private:
    std::int32_t groups = 0;
    OptionalText name;
};
