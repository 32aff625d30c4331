#pragma once

#include <optional>

// The interface through which actions look up loaded animations. The animation manager installs itself at start-up;
// until then there are none.
class AnimationTable {
public:
    virtual ~AnimationTable() = default;

    virtual std::optional<float> GetLength(const char* /*name*/) const { return {}; } // seconds; none when not loaded

    static const AnimationTable& Get() { return *current; }
    static void Set(const AnimationTable* table) { current = table ? table : &empty; } // null: as at the start

private:
    static const AnimationTable empty;
    static const AnimationTable* current;
};
