#pragma once

#include <cstdint>
#include <string>
#include <vector>

class Record;

// The idle animations of a character in one posture, drawn by weight.
class IdleAnimationList {
public:
    struct Entry {
        std::string function; // "module.function"
        bool onlyWhenActive = false;
        std::int32_t cumulativeWeight = 0;
    };

    void Add(std::string function, std::int32_t weight, bool onlyWhenActive);
    std::int32_t GetTotalWeight() const { return entries.empty() ? 0 : entries.back().cumulativeWeight; }
    const Entry* Draw() const; // null when the weights add up to nothing

    void Fields(Record& record);

private:
    std::vector<Entry> entries;
};
