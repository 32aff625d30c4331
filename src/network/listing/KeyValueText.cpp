/*
 * Builds and parses the backslash format of server queries, taking one field at a time from the
 * front of the text. The parsing functions return views into the caller's text, which must outlive
 * them.
 */
#include "network/listing/KeyValueText.h"

#include <algorithm>

namespace KeyValueText {

// Removes the text up to and including the next backslash, and returns it without that.
static std::string_view TakeField(std::string_view& text)
{
    const std::string_view field = text.substr(0, text.find('\\'));
    // The last field has no backslash behind it, and removing more characters than are left would
    // be undefined.
    text.remove_prefix(std::min(field.size() + 1, text.size()));
    return field;
}

static std::string Enclosed(std::string_view key) { return std::string(1, '\\').append(key).append(1, '\\'); }

std::string Pair(std::string_view key, std::string_view value)
{
    std::string safe(value.substr(0, LONGEST_VALUE));
    std::ranges::replace(safe, '\\', '/');
    return Enclosed(key) + safe;
}

std::string Pair(std::string_view key, std::int32_t value) { return Pair(key, std::to_string(value)); }

std::optional<std::string_view> FindValue(std::string_view text, std::string_view key)
{
    // The enclosing backslashes keep `name` from matching inside `hostname`.
    const std::string wanted = Enclosed(key);
    const std::size_t found = text.find(wanted);
    if (found == std::string_view::npos)
        return std::nullopt;
    text.remove_prefix(found + wanted.size());
    return TakeField(text).substr(0, LONGEST_VALUE);
}

std::vector<std::pair<std::string_view, std::string_view>> Split(std::string_view text)
{
    std::vector<std::pair<std::string_view, std::string_view>> pairs;
    // \a\1\b gives (a, 1) and (b, empty). What stands before the first backslash, here nothing, is
    // dropped.
    TakeField(text);
    while (!text.empty()) {
        const std::string_view key = TakeField(text);
        pairs.emplace_back(key, TakeField(text));
    }
    return pairs;
}

} // namespace KeyValueText
