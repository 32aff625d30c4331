/*
 * Checks the search for neighbouring objects against simple reference answers. Test balls report
 * whom the manager tests them against, and a long random run compares these pairs with a double
 * loop over boxes. A second test asks for objects near a line and near a point. Whether two
 * objects may collide is settled when their boxes first meet and holds until they part, so the
 * reference has to remember earlier steps.
 */
#include "framework/events/RKEventManager.h"
#include "platform/Random.h"
#include "world/collision/ProximityManager.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <memory>
#include <set>

namespace {

using Met = std::set<std::pair<const ObjectClass*, const ObjectClass*>>;
std::pair<const ObjectClass*, const ObjectClass*> PairOf(const ObjectClass* a, const ObjectClass* b)
{
    // A pair gets the same key whichever ball reports it. std::less<> orders unrelated pointers
    // reliably, which a bare < does not promise. The references from minmax are copied into the
    // result before the parameters end.
    return std::minmax(a, b, std::less<>());
}

// Tells whom it is tested against.
class Ball : public ObjectClass {
    RK_CLASS(Ball, ObjectClass, CT_TORPEDO)
    explicit Ball(Met& met_) : met(met_) {}
    // Answers with a bound the test sets directly, so a ball can be moved without a node update.
    NiBound GetWorldBound() const override { return bound; }
    // Notes the pair in place of a real collision test.
    void DetectCollision(ObjectClass& other) override { met.insert(PairOf(this, &other)); }
    NiBound bound;
    Met& met;
};

float Between(float low, float high)
{
    return low + (high - low) * static_cast<float>(Random::Draw()) / static_cast<float>(Random::LARGEST);
}

bool Overlap(const Ball& a, const Ball& b)
{
    const BoundingBox first = a.GetBoundingBox(), second = b.GetBoundingBox();
    // Boxes that just touch count as overlapping, since only a true gap on some axis parts them.
    for (int i = 0; i < 3; ++i)
        if (first.minimum[i] > second.maximum[i] || second.minimum[i] > first.maximum[i])
            return false;
    return true;
}

// Bits 1, 3 and 5 of one object are matched with the next higher bit of the other, either way
// round. For example, 4 and 2 may meet because 4 >> 1 is 2, while 2 and 2 may not.
bool Allow(int a, int b) { return ((a >> 1) & b & 42) || ((b >> 1) & a & 42); }

// Against a plain double loop; what two objects may do is settled when they meet.
TEST(Proximity, PairsAreThoseThatOverlap)
{
    Met met, expected;
    ProximityManager manager;
    std::vector<std::unique_ptr<Ball>> balls;
    const auto place = [](Ball& ball) {
        ball.bound = {{Between(0, 100), Between(0, 100), Between(0, 100)}, Between(1, 15)};
    };
    for (int i = 0; i < 10000; ++i) {
        const int what = Random::Below(20);
        const auto which = static_cast<std::size_t>(Random::Below(60));
        if (what == 0 && which < balls.size()) {
            // Odd steps take the ball out first; even steps destroy it while the manager still
            // holds it, which must work as well.
            if (i % 2)
                manager.RemoveObject(*balls[which]); // else it dies in there
            balls.erase(balls.begin() + static_cast<std::ptrdiff_t>(which));
        } else if (what <= 2 && balls.size() < 60) {
            balls.push_back(std::make_unique<Ball>(met));
            place(*balls.back());
            balls.back()->SetCollisionFlags(static_cast<std::uint8_t>(Random::Below(128) | 1));
            manager.AddObject(*balls.back());
        } else if (what == 3 && which < balls.size()) {
            // New flags must not change pairs that already overlap, only those that meet later.
            balls[which]->SetCollisionFlags(static_cast<std::uint8_t>(Random::Below(128) | 1));
        } else if (which < balls.size()) {
            place(*balls[which]);
        }
        met.clear();
        manager.Update();

        // Decisions of the step before, by address. A step does one thing, so a deleted ball has
        // left this map before a new one can appear at the same address.
        static std::map<std::pair<const ObjectClass*, const ObjectClass*>, bool> before;
        std::map<std::pair<const ObjectClass*, const ObjectClass*>, bool> now;
        expected.clear();
        for (std::size_t a = 0; a < balls.size(); ++a)
            for (std::size_t b = 0; b < a; ++b) {
                const auto pair = PairOf(balls[a].get(), balls[b].get());
                if (!Overlap(*balls[a], *balls[b]))
                    continue;
                const auto known = before.find(pair);
                // A known pair keeps its answer, even a refusal. Otherwise the flags of this
                // moment decide.
                now[pair] = known != before.end() ? known->second
                                                  : Allow(balls[a]->GetCollisionFlags(), balls[b]->GetCollisionFlags());
                if (now[pair])
                    expected.insert(pair);
            }
        before = now;
        ASSERT_EQ(met, expected) << "step " << i;
    }
    // The queue is global and is emptied so that events from this run do not reach other tests.
    g_kEventManager.ClearEventQueue();
}

TEST(Proximity, FindsWhatIsNearAPointOrALine)
{
    Met met;
    ProximityManager manager;
    Ball beside(met), far(met);
    beside.bound = {{50, 4, 0}, 1};
    // The bound and the node's position are set separately and have to agree, whichever of them a
    // query uses.
    beside.SetTranslateXYZ(50, 4, 0);
    far.bound = {{50, 40, 0}, 1};
    far.SetTranslateXYZ(50, 40, 0);
    for (Ball* ball : {&beside, &far}) {
        ball->UpdateNodeOnly();
        manager.AddObject(*ball);
    }
    std::vector<ObjectClass*> found;
    // The ball's centre is 4 from the line and its radius is 1, so the gap is 3: within reach at
    // 3.5 but not at 2.5. The empty list after the second call shows that results are replaced,
    // not added.
    manager.GetLineIntersectObjects({0, 0, 0}, {100, 0, 0}, 3.5f, found); // along an axis, beside the line
    EXPECT_EQ(found, std::vector<ObjectClass*>{&beside});
    manager.GetLineIntersectObjects({0, 0, 0}, {100, 0, 0}, 2.5f, found);
    EXPECT_TRUE(found.empty());
    manager.GetNearObjects({50, 0, 0}, 3.5f, found);
    EXPECT_EQ(found, std::vector<ObjectClass*>{&beside});
    // A radius of zero finds nothing, even at the centre of a ball.
    manager.GetNearObjects({50, 4, 0}, 0, found);
    EXPECT_TRUE(found.empty());
}

} // namespace
