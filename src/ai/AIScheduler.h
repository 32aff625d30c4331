#pragma once

#include "ai/ArtificialIntelligence.h"

// Owns the trees that fly objects and gives them their turns. Whoever runs them sets himself here; until then nothing
// is taken and nobody is flown.
//
// A tree is built before it has its first turn, and its object is told by ET_AI_FINISHED_BUILDING, with the tree's ID.
class AIScheduler {
public:
    virtual ~AIScheduler() = default;

    // One that is built wins over one that is still being built.
    virtual ArtificialIntelligence* FindAIOfObject(std::int32_t /*owner*/) const { return nullptr; }
    virtual ArtificialIntelligence* GetAIByID(std::int32_t /*id*/) const { return nullptr; }
    virtual bool HasBuildingAIs(std::int32_t /*owner*/) const { return false; }

    // Its ID, which may have changed; 0: not taken.
    virtual std::int32_t AddAI(ArtificialIntelligence& /*ai*/) { return 0; }
    virtual bool RemoveAI(ArtificialIntelligence& /*ai*/, bool /*deleteIt*/) { return false; }
    virtual void RemoveAIsOfObject(std::int32_t /*owner*/) {} // those that are still being built
    virtual void OnAISet(ArtificialIntelligence& /*ai*/) {}

    static AIScheduler& Get() { return *current; }
    static void Set(AIScheduler* scheduler) { current = scheduler ? scheduler : &none; }

private:
    static AIScheduler none;
    static AIScheduler* current;
};
