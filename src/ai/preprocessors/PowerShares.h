#pragma once

#include <span>

// The arithmetic by which an AI ship shares out its power. All rates are per second.
namespace PowerShares {

struct Supply {
    float output;
    float mainBattery, mainBatteryLimit, mainConduit;
    float backupBattery, backupConduit;
};

// What the ship may spend. With a full main battery that is all the conduits can deliver, at 90 percent it is the
// plant's output, and with an empty battery a tenth of that. With `conserve` it always stays below the output.
float ComputeBudget(const Supply& supply, bool conserve);

struct Consumer {
    float weight;         // its claim on the budget, relative to the others
    float normalPower;    // what it takes at 100 percent
    float percentage = 0; // the result; 1 is normal
};

// Divides the budget by weight. What a consumer cannot use goes to the others, unless it needs no power at all.
void Allocate(float budget, std::span<Consumer> consumers);

} // namespace PowerShares
