#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The text format of server queries and their replies. A backslash precedes every key and every value:
//
//   \hostname\Night watch\numplayers\3\final\\queryid\2.1
namespace KeyValueText {

inline constexpr std::string_view FINAL = "\\final\\"; // ends a reply or a list
inline constexpr std::size_t LONGEST_VALUE = 255;

// One pair. The value is cut to LONGEST_VALUE, and its backslashes become slashes so that a name cannot forge keys.
std::string Pair(std::string_view key, std::string_view value);
std::string Pair(std::string_view key, std::int32_t value);

// What follows the first "\key\" up to the next backslash. Queries list keys without values, so the key may stand
// anywhere.
std::optional<std::string_view> FindValue(std::string_view text, std::string_view key);

// All pairs behind the first backslash. A last key without a value gets an empty one.
std::vector<std::pair<std::string_view, std::string_view>> Split(std::string_view text);

} // namespace KeyValueText
