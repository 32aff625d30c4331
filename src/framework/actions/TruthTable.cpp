/*
 * Tabulates a function of up to 31 conditions as one byte for each combination, with the
 * combination itself as the index.
 */
#include "framework/actions/TruthTable.h"

#include "framework/objects/Record.h"

void TruthTable::Fill(std::size_t conditions, const Question& ask)
{
    size = static_cast<std::int32_t>(conditions);
    answers.assign(conditions <= MOST_CONDITIONS ? std::size_t{1} << conditions : 0, 0);
    // Three conditions give 8 answers, asked for from 7 (all true) down to 0 (all false).
    for (std::size_t combination = answers.size(); combination-- > 0;)
        answers[combination] = ask(conditions, static_cast<std::uint32_t>(combination));
}

std::optional<std::int8_t> TruthTable::Find(std::size_t conditions, std::uint32_t combination) const
{
    if (answers.empty() || static_cast<std::size_t>(size) != conditions)
        return {};
    return answers[combination];
}

void TruthTable::Fields(Record& record)
{
    record.Values(size);
    const bool isFilled = record.Flag(!answers.empty());
    if (record.IsSaving())
        record.GetStream().Write(answers.data(), static_cast<std::int32_t>(answers.size()));
    if (!record.IsLoading())
        return;
    RKFileStream& stream = record.GetStream();
    answers.clear();
    if (!isFilled)
        return;
    // The range is checked before the shift that depends on it, and the bytes left limit the
    // allocation. After a refusal `answers` stays empty, so nothing is read into it.
    if (size < 0 || size > static_cast<std::int32_t>(MOST_CONDITIONS) || std::int64_t{1} << size > stream.BytesLeft())
        stream.Refuse();
    else
        answers.resize(std::size_t{1} << size);
    stream.Read(answers.data(), static_cast<std::int32_t>(answers.size()));
}
