#pragma once

#include "engine/objects/NiRTTI.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// A pool allocator for blocks of one size, allocated in chunks and kept on an intrusive free list.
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

// The allocator of all framework and game objects, with one pool per size class. Memory returns to the heap only when a
// pool without live blocks is purged.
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
