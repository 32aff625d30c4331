#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

class Record;

// A function of some conditions, tabulated once for all their combinations. Bit i of a combination is the i-th
// condition.
class TruthTable {
public:
    static constexpr std::size_t MOST_CONDITIONS = 31; // with more it stays empty

    // Evaluates the all-true combination first and the all-false one last.
    using Question = std::function<std::int8_t(std::size_t conditions, std::uint32_t combination)>;
    void Fill(std::size_t conditions, const Question& ask);
    bool IsEmpty() const { return size == 0 || answers.empty(); } // also when there were no conditions
    // None when the table was made for another number of conditions.
    std::optional<std::int8_t> Find(std::size_t conditions, std::uint32_t combination) const;

    void Fields(Record& record);

private:
    std::int32_t size = 0;            // conditions
    std::vector<std::int8_t> answers; // by combination
};
