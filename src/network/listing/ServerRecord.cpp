/*
 * Answers look-ups in what a server has sent, with "hostaddr" and "ping" taken from the record's
 * own fields instead. The text look-up knows only the first and the integer look-up only the
 * second.
 */
#include "network/listing/ServerRecord.h"

#include "platform/Format.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

bool ServerRecord::LessIgnoringCase::operator()(std::string_view a, std::string_view b) const
{
    // The parameter is unsigned because `tolower` is undefined for negative characters.
    const auto lower = [](unsigned char character) { return std::tolower(character); };
    return std::ranges::lexicographical_compare(a, b, {}, lower, lower);
}

std::optional<std::string> ServerRecord::GetStringValue(std::string_view key) const
{
    if (key == "hostaddr")
        return GetAddressString();
    const auto found = values.find(key);
    if (found == values.end())
        return std::nullopt;
    return found->second;
}

std::int32_t ServerRecord::GetIntValue(std::string_view key, std::int32_t missing) const
{
    if (key == "ping")
        return ping;
    const auto found = values.find(key);
    if (found == values.end())
        return missing;
    // Text without a leading number gives 0, not `missing`: "12abc" gives 12, "abc" gives 0.
    const long long number = std::strtoll(found->second.c_str(), nullptr, 10);
    // "5000000000" becomes 2147483647 instead of wrapping.
    return static_cast<std::int32_t>(std::clamp<long long>(number, INT32_MIN, INT32_MAX));
}

std::optional<std::string> ServerRecord::GetPlayerStringValue(std::int32_t index, const char* key) const
{
    // The key "score" with index 3 looks up "score_3".
    return GetStringValue(Format("%s_%d", key, index));
}
