/*
 * Finds the depth at which a scene can be drawn in two passes without cutting through an object,
 * growing the near range until a gap follows.
 */
#include "world/sets/DepthSplit.h"

#include <algorithm>

DepthSplit DepthSplit::Find(std::vector<DepthInterval>& intervals, float splitDistance)
{
    DepthSplit result;
    result.cut = splitDistance;
    if (intervals.empty())
        return result;
    // What begins before the split distance is near in any case. The rest need not be sorted to its end.
    const auto isNear = [splitDistance](const DepthInterval& one) { return one.nearest <= splitDistance; };
    const auto farther = [](const DepthInterval& a, const DepthInterval& b) { return a.nearest > b.nearest; };
    const auto rest = std::partition(intervals.begin(), intervals.end(), isNear);
    const auto deepest = [](auto from, auto to, float depth) {
        for (; from != to; ++from)
            depth = std::max(depth, from->farthest);
        return depth;
    };
    const float near = deepest(intervals.begin(), rest, intervals.front().farthest);
    result.farthest = deepest(rest, intervals.end(), near);
    // One pass is enough here; `cut` stays at the split distance.
    if (2 * splitDistance > result.farthest)
        return result;

    auto end = intervals.end();
    std::make_heap(rest, end, farther);
    float reach = rest == intervals.begin() ? rest->farthest : near;
    // The heap yields the nearest remaining interval. With a split at 100 and intervals 10–120,
    // 110–150 and 400–1000, reach grows from 120 to 150 and stops before 400.
    for (; rest != end && rest->nearest <= reach; --end) {
        reach = std::max(reach, rest->farthest);
        std::pop_heap(rest, end, farther);
    }
    result.cut = reach;
    result.isSplit = 2 * reach < result.farthest;
    return result;
}
