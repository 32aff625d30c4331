#pragma once

#include <cstddef>

// What `new` gave out since this was made: how many blocks, and the size of the largest.
class Allocations {
public:
    Allocations();
    std::size_t Count() const;
    std::size_t Largest() const;
};
