#pragma once

#include "ai/ArtificialIntelligence.h"

#include <vector>

class RKFileStream;

// Owns the root of every AI tree and updates the trees round-robin, each about twice per second of real time. Objects
// reach it through PhysicsObjectClass::SetAI and ClearAI.
//
// A new tree spends its first turns on building (see BuilderAI), at least one even if it has no blocks. The tree's
// object receives these events, each an RKIntEvent with the ID of the root:
//
//   ET_AI_FINISHED_BUILDING   the tree will run from its next turn on
//   ET_AI_DORMANT             in every turn in which the root has nothing to do
//   ET_AI_DONE                the tree has left the scheduler, because it finished or was removed
//
// Trees of the type AIType::NETWORK are updated in every frame instead, and are not saved.
class AIScheduler {
public:
    static AIScheduler& Get();

    // Takes the node from its present holder and schedules its optimized form. Returns the ID of that, or 0 if the node
    // has been destroyed. A `buildOnly` tree is built and then waits to be taken back with RemoveAI.
    std::int32_t AddAI(ArtificialIntelligence& node, bool buildOnly = false);
    // Stops the tree; one that is in the middle of its update is stopped when that returns. Without `notify` there is
    // no ET_AI_DONE. Returns false if the node is not a scheduled root.
    bool RemoveAI(ArtificialIntelligence& root, bool destroy, bool notify = true);
    void RemoveAIsOfObject(const PhysicsObjectClass& object); // only those that are still building
    void RemoveAll();

    // Prefers a tree that is built to one that is still building.
    ArtificialIntelligence* FindAIOfObject(const PhysicsObjectClass& object) const;
    bool HasBuildingAIs(const PhysicsObjectClass& object) const;

    void Update(); // once per frame

    // -- Saved games --------------------------------------------------------------------------------------------------
    bool Save(RKFileStream& stream);
    bool Load(RKFileStream& stream); // call Clear first
    bool FixupReferences();
    void FixupComplete();
    // Destroys every node, scheduled or not, without events and without calling the scripts.
    void Clear();

private:
    struct Entry {
        ArtificialIntelligence* root = nullptr; // null in a free slot
        bool isBuilding = true;
        bool isBuildOnly = false;
        bool hadTurn = false;      // in the present round
        float lastUpdateTime = -1; // game time
    };

    Entry* FindEntry(const ArtificialIntelligence& root);
    void Insert(const Entry& entry);
    void Erase(Entry& entry);
    template <class Predicate> void RemoveIf(Predicate predicate);

    void DropOwnerlessTrees();
    std::int32_t UpdateNetworkTrees();
    Entry* FindNextInRound();
    void UpdateAI(Entry& entry, double deadline);
    void Build(ArtificialIntelligence& root, double deadline);
    void RunTree(ArtificialIntelligence& root, double deadline);

    bool Fields(Record& record);

    std::vector<Entry> entries; // scripts add to this in mid-call, so look an entry up again after running one
    std::int32_t treeCount = 0;
    const ArtificialIntelligence* runningRoot = nullptr;
};
