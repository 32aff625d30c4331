/*
 * Keeps the rules in one vector and evaluates them in two steps: SetPercentageInSet stores a
 * membership in the rules that read an input set, then GetResultBySet adds up the rules that feed
 * an output set. The limit starts at zero, so SetMaxRules has to come before the first AddRule. A
 * rule's index is its position in the vector, which removing another rule can change.
 */
#include "ai/FuzzyLogic.h"

#include "framework/math/ToInt.h"

#include <algorithm>

void FuzzyLogic::SetMaxRules(std::int32_t count)
{
    maxRules = std::max(count, 0);
    if (std::ssize(rules) > maxRules)
        rules.resize(static_cast<std::size_t>(maxRules));
}

std::int32_t FuzzyLogic::AddRule(std::int32_t inputSet, std::int32_t outputSet, float confidence)
{
    if (std::ssize(rules) >= maxRules)
        return -1;
    // The membership starts at 0, so a new rule adds nothing to a result until SetPercentageInSet
    // reaches its input set.
    rules.push_back({inputSet, outputSet, confidence, 0});
    return static_cast<std::int32_t>(rules.size()) - 1;
}

const FuzzyLogic::Rule* FuzzyLogic::GetRule(std::int32_t index) const
{
    return index >= 0 && index < std::ssize(rules) ? &rules[static_cast<std::size_t>(index)] : nullptr;
}

bool FuzzyLogic::RemoveRule(std::int32_t index)
{
    if (!GetRule(index))
        return false;
    // Of four rules, removing index 1 moves the rule at 3 to 1, and index 3 becomes invalid.
    rules[static_cast<std::size_t>(index)] = rules.back();
    rules.pop_back();
    return true;
}

bool FuzzyLogic::SetRuleConfidence(std::int32_t index, float confidence)
{
    if (!GetRule(index))
        return false;
    rules[static_cast<std::size_t>(index)].confidence = confidence;
    return true;
}

bool FuzzyLogic::SetPercentageInSet(std::int32_t inputSet, float percentage)
{
    bool found = false;
    for (Rule& rule : rules)
        if (rule.inputSet == inputSet) {
            rule.percentageInSet = percentage;
            found = true;
        }
    return found;
}

// The sum is not limited to 1: rules worth 0.5 * 0.8 and 1 * 0.7 give 1.1.
double FuzzyLogic::GetResultBySet(std::int32_t outputSet) const
{
    double sum = 0;
    for (const Rule& rule : rules)
        if (rule.outputSet == outputSet)
            sum += static_cast<double>(rule.confidence * rule.percentageInSet);
    return sum;
}

// The maximum, then the four members of each rule.
std::vector<double> FuzzyLogic::GetState() const
{
    std::vector<double> state{static_cast<double>(maxRules)};
    for (const Rule& rule : rules)
        state.insert(state.end(), {static_cast<double>(rule.inputSet), static_cast<double>(rule.outputSet),
                                   static_cast<double>(rule.confidence), static_cast<double>(rule.percentageInSet)});
    return state;
}

FuzzyLogic* FuzzyLogic::CreateFromState(const std::vector<double>& state)
{
    auto* const logic = new FuzzyLogic;
    // An incomplete group at the end is skipped: seven numbers are the maximum, one rule and two
    // leftovers.
    for (std::size_t i = 1; i + 3 < state.size(); i += 4)
        logic->rules.push_back(
            {ToInt(state[i]), ToInt(state[i + 1]), static_cast<float>(state[i + 2]), static_cast<float>(state[i + 3])});
    // Comes after the rules, so that it cuts off those beyond the maximum.
    logic->SetMaxRules(state.empty() ? 0 : ToInt(state[0]));
    return logic;
}

std::vector<double> FuzzyLogic::BreakIntoSets(double value, const std::vector<double>& boundaries)
{
    std::vector<double> memberships(boundaries.size());
    if (boundaries.empty())
        return memberships;
    const double first = boundaries.front();
    if (value <= first) {
        memberships.front() = 1;
    } else if (value >= boundaries.back()) {
        memberships.back() = 1;
    } else if (const auto upper =
                   std::ranges::find_if(boundaries, [value](double boundary) { return boundary >= value; });
               upper != boundaries.end() && upper != boundaries.begin()) {
        const auto index = static_cast<std::size_t>(upper - boundaries.begin());
        // With boundaries 10, 20 and 40, a value of 30 gives the last set (30 - 10) / (40 - 10) =
        // 2/3 and the middle one 1/3. The divisor is positive, because the value lies above the
        // first boundary and not above `*upper`.
        memberships[index] = (value - first) / (*upper - first);
        memberships[index - 1] = 1 - memberships[index];
    }
    return memberships;
}
