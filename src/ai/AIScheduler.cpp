/*
 * Shares real time out among AI trees. Each frame drops trees without an owner, updates the
 * network trees, then gives a time-based number of the others one turn each, in which a tree
 * either builds blocks or runs. Trees sit in reusable slots, and Insert and Erase keep isScheduled
 * and treeCount in step with them. Scripts may add or remove trees during a turn, so the code
 * holds on to the root and looks its entry up again.
 */
#include "ai/AIScheduler.h"

#include "ai/AITreeLog.h"
#include "ai/BuilderAI.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "world/objects/PhysicsObjectClass.h"

#include <algorithm>

constexpr float ROUND_TIME = 0.5f; // seconds of real time in which every tree has one turn
constexpr double TURN_TIME = 0.01; // seconds of real time that a turn may take
constexpr int MIN_BUILD_CALLS = 7; // per turn, so that slow frames cannot starve a builder

constexpr char TURN_SCOPE[] = "Ship(%s)::UpdateAI";

// The deadline counts from now, not from the start of the frame, so each turn gets its full time:
// one that starts 0.004 s into the frame ends at 0.014 s.
static double MakeDeadline() { return gameClock.GetTimeSinceFrameStart() + TURN_TIME; }

static bool IsNetworkTree(const ArtificialIntelligence& root) { return root.GetAIType() == AIType::NETWORK; }

static const char* GetObjectName(const ArtificialIntelligence& root)
{
    const PhysicsObjectClass* const object = root.GetObject();
    return object && object->GetName() ? object->GetName() : "(null)";
}

static void NotifyObject(const ArtificialIntelligence& root, std::int32_t eventType)
{
    if (PhysicsObjectClass* const object = root.GetObject())
        g_kEventManager.AddEvent(NewEvent<RKIntEvent>(eventType, nullptr, object, root.GetID()));
}

AIScheduler& AIScheduler::Get()
{
    static AIScheduler scheduler;
    return scheduler;
}

// -- Adding and removing ----------------------------------------------------------------------------------------------

std::int32_t AIScheduler::AddAI(ArtificialIntelligence& node, bool buildOnly)
{
    if (node.IsDestroyed())
        return 0;
    const AICallScope call;
    node.LeaveHolder();
    // Optimize may hand back a different node, so the ID returned below can differ from that of
    // the node passed in; zero means that nothing was scheduled.
    ArtificialIntelligence* const root = node.Optimize();
    if (root->IsDestroyed() || root->HasHolder()) // a script has interfered
        return 0;
    Insert({.root = root, .isBuildOnly = buildOnly});
    return root->GetID();
}

bool AIScheduler::RemoveAI(ArtificialIntelligence& root, bool destroy, bool notify)
{
    Entry* const entry = FindEntry(root);
    if (!entry)
        return false;
    const AICallScope call;
    Erase(*entry); // before any script runs, so that a `Deactivate` that calls ClearAI does not find the tree again
    if (notify)
        NotifyObject(root, ET_AI_DONE);
    // Destroy must leave the object itself usable, because its name is read and Stop is called
    // afterwards.
    if (destroy)
        root.Destroy();
    // A tree that removes itself is still inside Run, so RunTree stops it once Run has returned.
    if (&root != runningRoot) {
        const AILogScope log(TURN_SCOPE, GetObjectName(root));
        root.Stop();
    }
    return true;
}

template <class Predicate> void AIScheduler::RemoveIf(Predicate predicate)
{
    // Each removal can run scripts that empty slots or shrink the list, hence the second bounds
    // check. Counting down leaves out trees that scripts append meanwhile.
    for (std::size_t slot = entries.size(); slot-- > 0;)
        if (slot < entries.size() && entries[slot].root && predicate(entries[slot]))
            RemoveAI(*entries[slot].root, true);
}

void AIScheduler::RemoveAIsOfObject(const PhysicsObjectClass& object)
{
    RemoveIf([&](const Entry& entry) { return entry.isBuilding && entry.root->GetObject() == &object; });
}

void AIScheduler::RemoveAll()
{
    RemoveIf([](const Entry&) { return true; });
}

void AIScheduler::Clear()
{
    // Erase needs the root, so it runs before the list is emptied, and it brings treeCount back to
    // zero. Unlike RemoveAll, this does not go through RemoveAI, so it queues no event and calls
    // no Stop here.
    for (Entry& entry : entries)
        if (entry.root)
            Erase(entry);
    entries.clear();
    ArtificialIntelligence::DestroyAll();
}

AIScheduler::Entry* AIScheduler::FindEntry(const ArtificialIntelligence& root)
{
    const auto found = std::ranges::find(entries, &root, &Entry::root);
    return found != entries.end() ? &*found : nullptr;
}

void AIScheduler::Insert(const Entry& entry)
{
    const auto freeSlot = std::ranges::find(entries, nullptr, &Entry::root);
    (freeSlot != entries.end() ? *freeSlot : entries.emplace_back()) = entry;
    entry.root->isScheduled = true;
    ++treeCount;
}

void AIScheduler::Erase(Entry& entry)
{
    entry.root->isScheduled = false;
    entry.root = nullptr;
    --treeCount;
}

// -- Queries ----------------------------------------------------------------------------------------------------------

ArtificialIntelligence* AIScheduler::FindAIOfObject(const PhysicsObjectClass& object) const
{
    // A tree past building wins at once; with several still building, the one in the last slot is
    // returned.
    ArtificialIntelligence* building = nullptr;
    for (const Entry& entry : entries) {
        if (!entry.root || entry.root->GetObject() != &object)
            continue;
        if (!entry.isBuilding)
            return entry.root;
        building = entry.root;
    }
    return building;
}

bool AIScheduler::HasBuildingAIs(const PhysicsObjectClass& object) const
{
    return std::ranges::any_of(entries, [&](const Entry& entry) {
        return entry.root && entry.isBuilding && entry.root->GetObject() == &object;
    });
}

// -- The frame --------------------------------------------------------------------------------------------------------

// The number of turns follows real time, so that ships keep reacting in slow motion.
void AIScheduler::Update()
{
    DropOwnerlessTrees();
    const std::int32_t networkTrees = UpdateNetworkTrees();
    const float trees = static_cast<float>(treeCount);
    // For example, 20 trees and a frame of 0.125 s give 20 * 0.125 / 0.5 = 5 turns; a frame of 2 s
    // would give 80 and is capped at 20.
    const float share = std::min(trees * g_kSystemWrapper.GetTimeElapsedInSeconds() / ROUND_TIME, trees);
    // Truncation could leave short frames without a turn, so one is the minimum: 3 trees in 0.0625
    // s give 0.375, hence one turn. The outer limit still allows zero when there are only network
    // trees.
    const std::int32_t turns = std::min(std::max(static_cast<std::int32_t>(share), 1), treeCount - networkTrees);
    for (std::int32_t turn = 0; turn < turns; ++turn) {
        Entry* const entry = FindNextInRound();
        if (!entry)
            return;
        // Marked before the turn, because scripts may empty this slot or make the list grow, after
        // which the entry may no longer stand for this tree.
        entry->hadTurn = true;
        UpdateAI(*entry, MakeDeadline());
    }
}

// An object that is deleted together with its set cannot clear its AI. The scripts are not told, because they expect to
// have an object.
void AIScheduler::DropOwnerlessTrees()
{
    const AICallScope call;
    for (Entry& entry : entries)
        if (ArtificialIntelligence* const root = entry.root; root && !root->owner) {
            Erase(entry);
            root->Destroy();
        }
}

std::int32_t AIScheduler::UpdateNetworkTrees()
{
    const AICallScope call;
    std::int32_t count = 0;
    for (std::size_t slot = 0; slot < entries.size(); ++slot)
        if (ArtificialIntelligence* const root = entries[slot].root; root && IsNetworkTree(*root)) {
            root->Update(MakeDeadline());
            ++count;
        }
    return count;
}

// Starts a new round when every tree has had its turn. Returns null if there is no tree to run.
AIScheduler::Entry* AIScheduler::FindNextInRound()
{
    const auto takesTurns = [](const Entry& entry) { return entry.root && !IsNetworkTree(*entry.root); };
    auto next = std::ranges::find_if(entries, [&](const Entry& entry) { return !entry.hadTurn && takesTurns(entry); });
    if (next == entries.end()) {
        for (Entry& entry : entries)
            entry.hadTurn = false;
        next = std::ranges::find_if(entries, takesTurns);
    }
    return next != entries.end() ? &*next : nullptr;
}

void AIScheduler::UpdateAI(Entry& entry, double deadline)
{
    ArtificialIntelligence& root = *entry.root;
    const bool isBuilding = entry.isBuilding;
    entry.lastUpdateTime = gameClock.gameTime;
    if (!root.owner || (entry.isBuildOnly && !isBuilding))
        return;
    const AICallScope call;
    const AILogScope log(TURN_SCOPE, AITreeLog::IsOpen() ? GetObjectName(root) : "");
    if (isBuilding)
        Build(root, deadline);
    else
        RunTree(root, deadline);
}

// A block can return another builder, so the tree counts as built only after a turn that finds nothing to do.
void AIScheduler::Build(ArtificialIntelligence& root, double deadline)
{
    const AILogScope log("%s", "Building...");
    std::vector<ArtificialIntelligence*> nodes;
    root.GetAllAIsInTree(nodes);
    int calls = 0;
    for (ArtificialIntelligence* node : nodes) {
        if (!node->IsAIType(AIType::BUILDER))
            continue;
        while (static_cast<BuilderAI*>(node)->HasBlocksToBuild()) {
            node->Update(deadline);
            // If a block has removed the tree, building ends at once. Otherwise both limits must
            // be reached: if time runs out at the third call, building goes on to the seventh,
            // counted over all builders of the tree.
            if (!root.isScheduled || (++calls >= MIN_BUILD_CALLS && gameClock.GetTimeSinceFrameStart() >= deadline))
                return;
        }
    }
    if (calls > 0)
        return;
    // No builder was updated on this path, so the tree is still scheduled and the lookup finds its
    // entry.
    FindEntry(root)->isBuilding = false;
    NotifyObject(root, ET_AI_FINISHED_BUILDING);
}

void AIScheduler::RunTree(ArtificialIntelligence& root, double deadline)
{
    // While this is set, RemoveAI leaves Stop to the code below, so that a tree is not stopped in
    // the middle of its own Run.
    runningRoot = &root;
    const ArtificialIntelligence::UpdateStatus status = root.Run(deadline);
    runningRoot = nullptr;

    if (!root.isScheduled) { // its own scripts have removed it
        root.Stop();
    } else if (status == ArtificialIntelligence::US_DONE) {
        root.Stop();
        RemoveAI(root, true);
    } else if (status == ArtificialIntelligence::US_DORMANT) {
        NotifyObject(root, ET_AI_DORMANT);
    }
}

// -- Saved games ------------------------------------------------------------------------------------------------------

bool AIScheduler::Fields(Record& record)
{
    // One function serves saving, loading and both fix-up passes. It works on copies, so loaded
    // entries reach the scheduler only through Insert, which keeps treeCount and isScheduled
    // right.
    std::vector<Entry> saved;
    std::ranges::copy_if(entries, std::back_inserter(saved),
                         [](const Entry& entry) { return entry.root && !IsNetworkTree(*entry.root); });
    record.List(saved, [&](Entry& entry) {
        ArtificialIntelligence::TreeFields(record, entry.root);
        record.Values(entry.isBuilding, entry.isBuildOnly, entry.hadTurn, entry.lastUpdateTime);
        // An entry whose root is null after loading is dropped, since a null root marks a free
        // slot.
        if (record.IsLoading() && entry.root)
            Insert(entry);
    });
    return record.IsOk();
}

bool AIScheduler::Save(RKFileStream& stream)
{
    Record record(stream, Record::Task::SAVE);
    return Fields(record);
}

bool AIScheduler::Load(RKFileStream& stream)
{
    Record record(stream, Record::Task::LOAD);
    return Fields(record);
}

bool AIScheduler::FixupReferences()
{
    // No stream is involved, because this pass walks the trees already in memory.
    Record record(Record::Task::CHECK);
    return Fields(record);
}

void AIScheduler::FixupComplete()
{
    Record record(Record::Task::FIX_UP);
    Fields(record);
}
