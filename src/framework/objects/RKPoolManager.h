#pragma once

#include "engine/objects/NiRTTI.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// Blocks of one size. They come in chunks, and a free block holds the address of the next free one.
class RKPool {
public:
    explicit RKPool(std::size_t elementSize_) : elementSize(elementSize_) {}

    void* Alloc()
    {
        if (!firstFree)
            AddChunk();
        void* block = firstFree;
        firstFree = *static_cast<void**>(block);
        ++live;
        return block;
    }
    void Free(void* block)
    {
        *static_cast<void**>(block) = firstFree;
        firstFree = block;
        --live;
    }

    std::size_t GetElementSize() const { return elementSize; }
    std::size_t GetLiveCount() const { return live; }
    std::size_t GetTotalCount() const { return total; }

private:
    static constexpr std::size_t FIRST_CHUNK = 2, LARGEST_CHUNK = 64; // blocks

    void AddChunk();

    std::size_t elementSize;
    std::size_t live = 0, total = 0;
    void* firstFree = nullptr;
    std::vector<std::unique_ptr<std::byte[]>> chunks;
};

// Serves all objects of the framework and the game, from one pool for each size. Memory comes back to the heap only
// when a pool without living blocks is purged.
class RKPoolManager {
public:
    static constexpr NiRTTI ms_RTTI{"RKPoolManager"};

    static RKPoolManager& Get();

    void* Alloc(std::size_t size) { return FindOrCreatePool(size).Alloc(); }
    void Free(void* block, std::size_t size) { FindOrCreatePool(size).Free(block); }

    RKPool& FindOrCreatePool(std::size_t size)
    {
        const std::size_t i = (size + GRAIN - 1) / GRAIN;
        return i < pools.size() && pools[i] ? *pools[i] : CreatePool(i);
    }

    void Purge();

    // What scripts may ask for. The pools keep no names, so there is nothing more to tell of single blocks.
    void PrintPoolSummary() const; // to the debugger output
    void PrintFull() const {}
    void PrintSummary() const {}
    void DumpFile(const char*) const {}
    void DumpBlocks(const char*) const {}
    void DumpObjects(const char*) const {}
    void DisplayFile(const char* name) const;

private:
    static constexpr std::size_t GRAIN = alignof(std::max_align_t);

    RKPool& CreatePool(std::size_t i);

    std::vector<std::unique_ptr<RKPool>> pools; // by size in grains
};
