/*
 * Hands out memory for objects from pools, one for each block size. A request is rounded up to
 * whole grains, and their number is the index of the pool: with a grain of 16, 20 bytes come from
 * pool 2, whose blocks have 32. A free block holds the address of the next one in its own first
 * bytes. No block records its size, so Free must be given the size that Alloc got.
 */
#include "framework/objects/RKPoolManager.h"

#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"

#include <algorithm>

// Runs when the free list is empty, so `live` equals `total` and a chunk doubles the pool within
// the limits: 2, 2, 4, 8 and so on up to 64 blocks.
void RKPool::AddChunk()
{
    const std::size_t count = std::clamp(live, FIRST_CHUNK, LARGEST_CHUNK);
    std::byte* memory = chunks.emplace_back(new std::byte[count * elementSize]).get();
    // From the back, so that the new blocks are handed out by rising address.
    for (std::size_t i = count; i-- > 0;) {
        void* block = memory + i * elementSize;
        *static_cast<void**>(block) = firstFree;
        firstFree = block;
    }
    total += count;
}

// Never destroyed: static objects of other files give their blocks back after main.
RKPoolManager& RKPoolManager::Get()
{
    static RKPoolManager* const manager = new RKPoolManager;
    return *manager;
}

RKPool& RKPoolManager::CreatePool(std::size_t i)
{
    // Slots in between stay null. Growing moves only the pointers, so references to pools stay
    // valid.
    if (i >= pools.size())
        pools.resize(i + 1);
    pools[i] = std::make_unique<RKPool>(i * GRAIN);
    return *pools[i];
}

// One live block keeps all chunks of its pool. An emptied slot is filled again by the next Alloc
// of that size.
void RKPoolManager::Purge()
{
    for (auto& pool : pools)
        if (pool && pool->GetLiveCount() == 0)
            pool.reset();
}

static const char* PluralEnding(std::size_t count) { return count == 1 ? "" : "s"; }

void RKPoolManager::PrintPoolSummary() const
{
    std::size_t count = 0, live = 0, liveBytes = 0, total = 0, totalBytes = 0;
    std::string lines;
    for (const auto& pool : pools) {
        if (!pool)
            continue;
        const std::size_t size = pool->GetElementSize();
        ++count;
        live += pool->GetLiveCount(), liveBytes += pool->GetLiveCount() * size;
        total += pool->GetTotalCount(), totalBytes += pool->GetTotalCount() * size;
        lines += Format("\tPool of object size %zu:\n\t\t%zu total objects for %zu total bytes.  %zu remaining in use "
                        "for %zu used bytes\n",
                        size, pool->GetTotalCount(), pool->GetTotalCount() * size, pool->GetLiveCount(),
                        pool->GetLiveCount() * size);
    }
    // Large blocks are the heap's own business: their counters read 0.
    DebugOutput(Format("\n**************************** RKPoolManager summary ****************************\n"
                       "RKPoolManager: %zu Pool%s of objects still in existence\n"
                       "\t\t%zu used object%s\t\t%zu used object bytes\t"
                       "(%zu unused object%s, %zu bytes in remaining buffers)\n"
                       "\t\t%d blocks\t\t\t%d block bytes\n"
                       "\t\t%zu total bytes leaked\n\n",
                       count, PluralEnding(count), live, PluralEnding(live), liveBytes, total, PluralEnding(total),
                       totalBytes, 0, 0, totalBytes));
    DebugOutput(lines + std::string(79, '*') + "\n");
}

void RKPoolManager::DisplayFile(const char*) const
{
    DebugOutput("Define RKMEMORY_DEBUG if you want to see mem-info.\n");
}
