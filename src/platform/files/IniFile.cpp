/*
 * Finds and changes values directly in the text of an .ini file, without building a table of it.
 * One search yields positions: where the section's content starts and where the value lies.
 * Reading cuts the value out there; writing replaces it, or adds what the search did not find, and
 * then reads it back as a check.
 */
#include "platform/files/IniFile.h"

#include "platform/files/Path.h"

#include <algorithm>

namespace ini_file {

constexpr std::string_view LINE_ENDS = "\t\n\r";

struct Place {
    std::size_t section = std::string_view::npos; // the first line below the section's name
    std::size_t value = std::string_view::npos, end = 0;
};

static bool Matches(std::string_view inFile, std::string_view wanted)
{
    // When the name in the file is the longer one, substr returns less than its length and the
    // comparison fails.
    return SameFileName(inFile, wanted.substr(0, inFile.size()));
}

static std::size_t Skip(std::string_view text, std::string_view characters, std::size_t from)
{
    // Returns the text's size instead of npos, so that the loop in Find can end on it.
    return std::min(text.find_first_not_of(characters, from), text.size());
}

static Place Find(std::string_view text, std::string_view section, std::string_view name)
{
    Place place;
    std::size_t at = 0;
    while (place.section == text.npos) {
        at = text.find('[', at);
        // When no "[" is left, `at` is npos and this search fails too. A line break before the "]"
        // means that this was no section name.
        const std::size_t end = text.find_first_of("]\n\r", at);
        if (end == text.npos)
            return place;
        if (text[end] == ']' && Matches(text.substr(at + 1, end - at - 1), section))
            place.section = end + 1;
        at = end + 1;
    }

    for (at = Skip(text, LINE_ENDS, at); at < text.size(); at = Skip(text, "\t\n\r ", at)) {
        const std::size_t stop = text.find_first_of("=[]\t\n\r", at);
        const bool isValue = stop != text.npos && text[stop] == '=';
        // A comment may contain anything and is passed over to its end. Another line without "="
        // ends the section, and so does the "[" of the next one.
        if (!isValue && text[at] != ';')
            return place;
        const std::size_t end = std::min(text.find_first_of(LINE_ENDS, stop), text.size());
        if (isValue && Matches(text.substr(at, stop - at), name)) {
            place.value = stop + 1;
            place.end = end;
            return place;
        }
        at = end;
    }
    return place;
}

} // namespace ini_file

std::optional<std::string> GetIniValue(std::string_view text, std::string_view section, std::string_view name)
{
    const ini_file::Place place = ini_file::Find(text, section, name);
    if (place.value == text.npos)
        return {};
    return std::string(text.substr(place.value, place.end - place.value));
}

bool SetIniValue(std::string& text, std::string_view section, std::string_view name, std::string_view value)
{
    const std::string line = std::string(name) + "=" + std::string(value);
    if (line.find_first_of(ini_file::LINE_ENDS) != line.npos)
        return false;
    const ini_file::Place place = ini_file::Find(text, section, name);
    if (place.value != text.npos)
        text.replace(place.value, place.end - place.value, value);
    else if (place.section != text.npos)
        text.insert(place.section, "\n" + line);
    else
        text += (text.empty() || text.back() == '\n' ? "[" : "\n[") + std::string(section) + "]\n" + line + "\n";
    // Catches names that the format cannot hold: "a=b" with the value "1" gives "a=b=1", which is
    // read back as "b=1".
    return GetIniValue(text, section, name) == value;
}
