/*
 * Drives the scheduler with small trees written in the notation of AIProgram and compares the
 * traces turn by turn. The tests cover the change from one tree to the next, trees that are only
 * built, deleted objects, network trees and saved records. Node counts show whether a tree was
 * really kept or dropped, where a trace alone would look the same.
 */
#include "tests/ai/AIProgram.h"

#include "framework/streams/RKBufferStream.h"
#include "world/objects/PhysicsObjectClass.h"

#include <cstring>

namespace {

// Adds a way from a tree's notation to its root node, and saving to and loading from a string, so
// that two states can be compared byte by byte.
class Scheduler : public AIProgram {
protected:
    static ArtificialIntelligence& Make(const std::string& tree)
    {
        return *ArtificialIntelligence::GetAIByID(std::stoi(Run(tree + ".GetID()")));
    }

    static std::string Save()
    {
        std::string bytes(4096, '\0');
        RKBufferStream stream;
        stream.SetBuffer(bytes.data(), static_cast<std::int32_t>(bytes.size()));
        EXPECT_TRUE(AIScheduler::Get().Save(stream));
        // Cut to what was written, since the comparisons and the truncated copies must not include
        // the unused rest of the buffer.
        bytes.resize(static_cast<std::size_t>(stream.GetPos()));
        return bytes;
    }

    static bool Load(std::string bytes)
    {
        AIScheduler& scheduler = AIScheduler::Get();
        scheduler.Clear();
        RKBufferStream stream;
        stream.SetBuffer(bytes.data(), static_cast<std::int32_t>(bytes.size()));
        // References are fixed up only after a complete read. When either step fails, Clear
        // removes what has been read so far, which the test of damaged records counts on.
        const bool loaded = scheduler.Load(stream) && scheduler.FixupReferences();
        if (loaded)
            scheduler.FixupComplete();
        else
            scheduler.Clear();
        return loaded;
    }
};

TEST_F(Scheduler, OldTreeFliesUntilTheNewOneIsBuilt)
{
    Start("Leaf('A')");
    Run("ship.SetAI(Leaf('replaced')); ship.SetAI(Builder(lambda: Leaf('B')))");
    EXPECT_EQ(Run("ship.GetAI().GetName(), ship.HasBuildingAIs()"), "('A', 1)");
    // The leaf called replaced never shows up, since the builder took its place before its first
    // update. A still flies in the second turn, ends in the third, and B starts in the fourth.
    EXPECT_EQ(Play(4), "done|+A A|-A done|+B B");

    // D is given while the event that C is built is still on its way.
    Run("ship.SetAI(Leaf('C'))");
    // Unlike Play, this leaves the events unprocessed, so that D arrives in between.
    AIScheduler::Get().Update();
    Run("ship.SetAI(Leaf('D'))");
    Play(4);
    EXPECT_EQ(Play(2), "D|D");
}

TEST_F(Scheduler, BuildOnlyTreeIsTakenBackAliveAndSilently)
{
    ArtificialIntelligence& tree = Make("Builder(lambda: Leaf('A'))");
    AIScheduler::Get().AddAI(tree, true);
    EXPECT_EQ(Play(4), "|||");
    // The builder and its leaf: the block has been built, although nothing was activated in four
    // turns.
    EXPECT_EQ(ArtificialIntelligence::GetNodeCount(), 2u);
    EXPECT_TRUE(AIScheduler::Get().RemoveAI(tree, false, false));
    // The tree is no longer with the scheduler, so a second removal finds nothing. The tree itself
    // is alive and can be added again.
    EXPECT_FALSE(AIScheduler::Get().RemoveAI(tree, true));
    AIScheduler::Get().AddAI(tree);
    EXPECT_EQ(Play(2), "|+A A");
}

TEST_F(Scheduler, TreeOfADeletedObjectIsDropped)
{
    Run("other = NewShip(); other.SetAI(When(1, Leaf('A')))");
    EXPECT_EQ(Play(2), "|+A A");
    Run("App.delete_PhysicsObjectClass(other)");
    // Even the deactivation of A is missing from the trace, because the tree goes without another
    // call to its script.
    EXPECT_EQ(Play(1), "");
    EXPECT_EQ(ArtificialIntelligence::GetNodeCount(), 0u);
}

TEST_F(Scheduler, NetworkTreeRunsEveryFrameAndIsNotSaved)
{
    struct Mover : ArtificialIntelligence {
        using ArtificialIntelligence::ArtificialIntelligence;
        AIType GetAIType() const override { return AIType::NETWORK; }
        UpdateStatus Update(double) override
        {
            ++updates;
            return US_ACTIVE;
        }
        int updates = 0;
    };
    const std::string empty = Save();
    auto* const mover =
        new Mover(RKObject::GetObjectByID<PhysicsObjectClass>(std::stoi(Run("ship.GetObjID()"))), "Network");
    AIScheduler::Get().AddAI(*mover);
    EXPECT_EQ(Save(), empty);
    AIScheduler::Get().AddAI(Make("Leaf('A')"));
    EXPECT_EQ(Play(3), "|+A A|A");
    // The mover also ran in the first turn, in which the leaf was only built.
    EXPECT_EQ(mover->updates, 3);
}

TEST_F(Scheduler, DamagedRecordsAreRefusedAndLeaveNoNode)
{
    // Mixes seven kinds of nodes, so that the damage below hits the records of each of them.
    Start("Priority(Node('ConditionalAI', 'when', EvaluationFunction=lambda: 2, ContainedAI=Node('PlainAI', 'A')),"
          "Sequence(Node('PreprocessingAI', 'step'), Random(Builder(lambda: None)), LoopCount=5))");
    Play(2);
    const std::string good = Save();
    const std::size_t nodeCount = ArtificialIntelligence::GetNodeCount();
    ASSERT_TRUE(Load(good));
    EXPECT_EQ(ArtificialIntelligence::GetNodeCount(), nodeCount);
    // Saving what was loaded has to give the same bytes, so nothing is lost or changed on the way.
    EXPECT_EQ(Save(), good);

    // Every shorter beginning of the record must fail, from the empty one to the one that lacks
    // only the last byte.
    for (std::size_t length = 0; length < good.size(); ++length) {
        EXPECT_FALSE(Load(good.substr(0, length))) << length;
        EXPECT_EQ(ArtificialIntelligence::GetNodeCount(), 0u) << length;
    }

    // Every position gets an unknown kind, an index outside its list and a table size that is too large. What is
    // accepted (the number may be a priority or a time) has to run.
    for (std::size_t position = 0; position + 4 <= good.size(); ++position)
        for (const std::int32_t number : {99, 40, -2}) {
            std::string damaged = good;
            // Copied bytewise because the position moves by single bytes and is often not aligned
            // for an integer.
            std::memcpy(damaged.data() + position, &number, sizeof number);
            if (Load(damaged)) {
                EXPECT_NE(position, 4u) << "the kind of the root";
                Play(1);
            } else {
                EXPECT_EQ(ArtificialIntelligence::GetNodeCount(), 0u) << position;
            }
        }
    // The last damaged record may have been accepted, and its tree would still be running.
    AIScheduler::Get().Clear();
}

} // namespace
