#pragma once

#include <cstdint>

// A change counter for something that is uploaded or cached elsewhere. Compare for "different", never for "greater":
// after 65535 comes 1. 0 means as built; resetting to 0 discards what was uploaded.
class NiRevision {
public:
    void Raise() { value = value == 65535 ? std::uint16_t{1} : static_cast<std::uint16_t>(value + 1); }
    void Reset() { value = 0; }
    operator std::uint16_t() const { return value; }

private:
    std::uint16_t value = 0;
};
