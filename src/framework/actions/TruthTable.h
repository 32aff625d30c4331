#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

class Record;

// What follows from each combination of some conditions, asked for once. Bit i of a combination is the i-th condition.
class TruthTable {
public:
    static constexpr std::size_t MOST_CONDITIONS = 31; // with more it stays empty

    // Asks for the combination in which all are true first, for that in which none is last.
    using Question = std::function<std::int8_t(std::size_t conditions, std::uint32_t combination)>;
    void Fill(std::size_t conditions, const Question& ask);
    bool IsEmpty() const { return answers.empty(); }
    // None when the table was made for another number of conditions.
    std::optional<std::int8_t> Find(std::size_t conditions, std::uint32_t combination) const;

    void Fields(Record& record);

private:
    std::int32_t size = 0;            // conditions
    std::vector<std::int8_t> answers; // by combination
};
