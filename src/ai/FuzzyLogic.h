#pragma once

#include "engine/objects/NiRTTI.h"

#include <cstdint>
#include <vector>

// A table of fuzzy rules for AI scripts. Each rule passes the membership of an input set on to an output set, weighted
// by its confidence. Sets are numbers of the script's own choosing.
class FuzzyLogic {
public:
    static constexpr NiRTTI ms_RTTI{"FuzzyLogic"};

    struct Rule {
        std::int32_t inputSet;
        std::int32_t outputSet;
        float confidence;
        float percentageInSet; // of the input set, 0 to 1
    };

    void SetMaxRules(std::int32_t count); // keeps the first rules that fit
    std::int32_t GetMaxRules() const { return maxRules; }

    // Returns the index of the new rule, or -1 if the table is full.
    std::int32_t AddRule(std::int32_t inputSet, std::int32_t outputSet, float confidence = 1);
    // These return null or false for an index that is out of range.
    const Rule* GetRule(std::int32_t index) const;
    bool RemoveRule(std::int32_t index); // the last rule takes over the index
    bool SetRuleConfidence(std::int32_t index, float confidence);

    bool SetPercentageInSet(std::int32_t inputSet, float percentage); // false if no rule has that input
    double GetResultBySet(std::int32_t outputSet) const;

    // The whole table as plain numbers for saved games, and back.
    std::vector<double> GetState() const;
    static FuzzyLogic* CreateFromState(const std::vector<double>& state);

    // Splits `value` between the sets of the two boundaries that enclose it; the memberships add up to 1. The share of
    // the upper set is measured from the FIRST boundary, not from the lower neighbour, and scripts are tuned to that.
    static std::vector<double> BreakIntoSets(double value, const std::vector<double>& boundaries);

private:
    std::int32_t maxRules = 0;
    std::vector<Rule> rules;
};
