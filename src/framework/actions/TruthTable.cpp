#include "framework/actions/TruthTable.h"

#include "framework/objects/Record.h"

void TruthTable::Fill(std::size_t conditions, const Question& ask)
{
    size = static_cast<std::int32_t>(conditions);
    answers.assign(conditions <= MOST_CONDITIONS ? std::size_t{1} << conditions : 0, 0);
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
    if (!record.Flag(!answers.empty()))
        return;
    if (record.IsLoading()) {
        const bool fits = size >= 0 && size <= static_cast<std::int32_t>(MOST_CONDITIONS) && std::int64_t{1} << size <= record.GetStream().BytesLeft();
        if (!fits)
            record.GetStream().Refuse();
        answers.resize(fits ? std::size_t{1} << size : 0);
        record.GetStream().Read(answers.data(), static_cast<std::int32_t>(answers.size()));
    } else if (record.IsSaving()) {
        record.GetStream().Write(answers.data(), static_cast<std::int32_t>(answers.size()));
    }
}
