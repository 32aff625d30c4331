#include "tests/engine/Allocations.h"

#include <algorithm>
#include <cstdlib>
#include <new>

static std::size_t allocationCount, largestAllocation;

Allocations::Allocations() { allocationCount = largestAllocation = 0; }
std::size_t Allocations::Count() const { return allocationCount; }
std::size_t Allocations::Largest() const { return largestAllocation; }

// All other forms of new and delete come down to these; under the sanitizers the one without exceptions does not.
void* operator new(std::size_t size)
{
    ++allocationCount;
    largestAllocation = std::max(largestAllocation, size);
    if (void* block = std::malloc(size ? size : 1))
        return block;
    throw std::bad_alloc();
}
void* operator new(std::size_t size, const std::nothrow_t&) noexcept
{
    ++allocationCount;
    largestAllocation = std::max(largestAllocation, size);
    return std::malloc(size ? size : 1);
}
void operator delete(void* block) noexcept { std::free(block); }
void operator delete(void* block, std::size_t) noexcept { std::free(block); }
