/*
 * Works out how much power a ship may spend and divides it among its consumers, which are changed
 * in place.
 */
#include "ai/preprocessors/PowerShares.h"

#include "ships/subsystems/PoweredSubsystem.h"

#include <algorithm>
#include <cmath>

float PowerShares::ComputeBudget(const Supply& supply, bool conserve)
{
    // With `conserve` the threshold lies above the limit, so even a full battery stays in the
    // first branch: 1000 of 1062.5 gives about 95 percent of the output.
    const float threshold = supply.mainBatteryLimit * (conserve ? 1.0625f : 0.9f);
    if (supply.mainBattery < threshold)
        return supply.output * std::lerp(0.1f, 1.0f, threshold > 0 ? supply.mainBattery / threshold : 0);

    const float available =
        std::min(supply.mainBattery, supply.mainConduit) + std::min(supply.backupBattery, supply.backupConduit);
    const float reserve = supply.mainBatteryLimit - threshold;
    return std::lerp(supply.output, available, reserve > 0 ? (supply.mainBattery - threshold) / reserve : 1);
}

void PowerShares::Allocate(float budget, std::span<Consumer> consumers)
{
    constexpr float most = PoweredSubsystem::MAX_PERCENTAGE;

    float totalWeight = 0;
    for (Consumer& consumer : consumers) {
        totalWeight += consumer.weight;
        consumer.percentage = 0;
    }
    // A consumer at the maximum takes its power and weight out of the sums. Shares computed
    // earlier in the pass are then outdated, so another pass follows until none newly reaches the
    // maximum.
    for (bool hasSurplus = true; hasSurplus;) {
        hasSurplus = false;
        for (Consumer& consumer : consumers) {
            if (consumer.percentage >= most || !(consumer.normalPower > 0))
                continue;
            consumer.percentage = consumer.weight / totalWeight * budget / consumer.normalPower;
            if (consumer.percentage >= most) {
                consumer.percentage = most;
                budget -= most * consumer.normalPower;
                totalWeight -= consumer.weight;
                hasSurplus = true;
            }
        }
    }
}
