/*
 * Keeps typed settings by section and key and turns them into lines of text and back. The setters
 * go through Make, which creates the value and stamps its kind; the typed getters go through Find,
 * which hides a value of another kind. LoadConfigFile cuts the file into lines and hands those
 * under a section to ReadLine, which picks a setter by the separator. SaveConfigFile builds lines
 * with MakeLine and keeps only those that the same parsing helpers would find under the same key.
 */
#include "framework/texts/RKConfigMapping.h"

#include "platform/Format.h"
#include "platform/files/File.h"

#include <algorithm>
#include <cfloat>
#include <charconv>
#include <cmath>
#include <cstring>

RKConfigMapping g_kConfigMapping;

namespace config_file {

// Only spaces count as blank; a text of nothing else gives an empty view.
static std::string_view Trim(std::string_view text)
{
    const std::size_t first = text.find_first_not_of(' ');
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(' ') - first + 1);
}

// A line feed before a zero is a character of a 16-bit text.
static std::size_t FindLineEnd(std::string_view text)
{
    std::size_t end = text.find('\n');
    while (end != text.npos && end + 1 < text.size() && text[end + 1] == '\0')
        end = text.find('\n', end + 1);
    return end;
}

// Where the key of a line ends; `npos` for a line without one.
static std::size_t FindKeyEnd(std::string_view line)
{
    // A zero byte marks a 16-bit text, in which = and | may be ordinary characters, so only the
    // dash counts there. Elsewhere = is looked for first: A|B=C has the key A|B.
    if (line.find('\0') == line.npos)
        for (const char separator : {'=', '|'})
            if (const std::size_t at = line.find(separator); at != line.npos)
                return at;
    return line.find('-');
}

// Whether the line, with its end, comes back as one line with this key.
static bool IsReadBack(std::string_view key, std::string_view line)
{
    // The key A=B with the number 5 gives A=B|5, which would be read as key A, so it fails here.
    // So does a 16-bit text with a line feed byte that no zero follows. A zero in the key is
    // refused because it would change how its own line, or the line feed before it, is read.
    return FindLineEnd(line) == line.size() - 1 && FindKeyEnd(line) == key.size() && !key.starts_with('[') &&
           key.find('\0') == key.npos;
}

static std::string OnOneLine(std::string text)
{
    // A zero would make the line pass for 16-bit text.
    std::ranges::replace_if(text, [](char c) { return c == '\n' || c == '\0'; }, ' ');
    return text;
}

// The number that the text begins with, held to the range of its type; 0 when there is none.
template <class Number> static Number ParseNumber(std::string_view text, Number lowest, Number highest)
{
    Number value = 0;
    // from_chars leaves value alone when the number does not fit, so the sign picks the limit:
    // 99999999999 as an integer becomes 2147483647.
    if (std::from_chars(text.data(), text.data() + text.size(), value).ec == std::errc::result_out_of_range)
        return text.front() == '-' ? lowest : highest;
    return value;
}

static RKString ParseWideText(std::string_view bytes)
{
    // Rounded up, so that an odd last byte still has room; the text then ends at the first zero
    // character.
    std::u16string text((bytes.size() + 1) / 2, u'\0');
    std::memcpy(text.data(), bytes.data(), bytes.size());
    return RKString(std::u16string_view(text.c_str()));
}

static std::string WideTextBytes(const RKString& wide)
{
    // An empty text is one zero character: it shows what kind of line this is.
    std::string bytes(2 * std::max<std::size_t>(wide.GetText().size(), 1), '\0');
    std::memcpy(bytes.data(), wide.GetText().data(), 2 * wide.GetText().size());
    return bytes;
}

} // namespace config_file

const RKConfigMapping::Value* RKConfigMapping::Find(std::string_view section, std::string_view key) const
{
    const Section* found = sections.Find(section);
    return found ? found->Find(key) : nullptr;
}

const RKConfigMapping::Value* RKConfigMapping::Find(std::string_view section, std::string_view key, Kind kind) const
{
    const Value* value = Find(section, key);
    return value && value->kind == kind ? value : nullptr;
}

RKConfigMapping::Value& RKConfigMapping::Make(std::string_view section, std::string_view key, Kind kind)
{
    Value& value = sections[section][key];
    value.kind = kind;
    return value;
}

float RKConfigMapping::GetFloatValue(std::string_view section, std::string_view key) const
{
    const Value* value = Find(section, key, Kind::FLOAT);
    return value ? value->real : 0;
}

std::int32_t RKConfigMapping::GetIntValue(std::string_view section, std::string_view key) const
{
    const Value* value = Find(section, key, Kind::INTEGER);
    return value ? value->integer : 0;
}

const char* RKConfigMapping::GetStringValue(std::string_view section, std::string_view key) const
{
    const Value* value = Find(section, key, Kind::TEXT);
    return value ? value->text.c_str() : nullptr;
}

const RKString* RKConfigMapping::GetRKStringValue(std::string_view section, std::string_view key) const
{
    const Value* value = Find(section, key, Kind::WIDE_TEXT);
    return value ? &value->wide : nullptr;
}

bool RKConfigMapping::HasValue(std::string_view section, std::string_view key) const { return Find(section, key); }

void RKConfigMapping::SetFloatValue(std::string_view section, std::string_view key, float value)
{
    // Infinity and NaN would be written as words, which ReadLine takes for text.
    Make(section, key, Kind::FLOAT).real = std::isfinite(value) ? value : 0;
}

void RKConfigMapping::SetIntValue(std::string_view section, std::string_view key, std::int32_t value)
{
    Make(section, key, Kind::INTEGER).integer = value;
}

void RKConfigMapping::SetStringValue(std::string_view section, std::string_view key, std::string_view value)
{
    Make(section, key, Kind::TEXT).text = value;
}

void RKConfigMapping::SetRKStringValue(std::string_view section, std::string_view key, const RKString& value)
{
    Make(section, key, Kind::WIDE_TEXT).wide = value;
}

void RKConfigMapping::KeepInMemory(std::string_view section, std::string_view key)
{
    if (!IsKeptInMemory(section, key))
        keptInMemory.emplace_back(section, key);
}

bool RKConfigMapping::IsKeptInMemory(std::string_view section, std::string_view key) const
{
    const auto isIt = [&](const auto& kept) { return kept.first == section && kept.second == key; };
    return std::ranges::any_of(keptInMemory, isIt);
}

bool RKConfigMapping::LoadConfigFile(std::string_view fileName)
{
    const std::optional<std::string> contents = ReadFile(fileName);
    if (!contents)
        return false;
    // Empty until a heading is read, and again after a heading without its closing bracket; lines
    // met meanwhile are skipped.
    std::optional<std::string_view> section;
    for (std::string_view rest = *contents; !rest.empty();) {
        const std::string_view line = rest.substr(0, config_file::FindLineEnd(rest));
        // The last line may lack a line feed, so the removal is held to what is left.
        rest.remove_prefix(std::min(rest.size(), line.size() + 1));
        if (line.starts_with('[')) {
            const std::size_t close = line.find(']');
            section = close == line.npos ? std::nullopt : std::optional(line.substr(1, close - 1));
        } else if (section) {
            ReadLine(*section, line);
        }
    }
    return true;
}

void RKConfigMapping::ReadLine(std::string_view section, std::string_view line)
{
    using namespace config_file;
    // Only plain text loses its carriage return, since in a 16-bit text that byte may be half of a
    // character.
    if (line.ends_with('\r') && line.find('\0') == line.npos)
        line.remove_suffix(1);
    const std::size_t at = FindKeyEnd(line);
    if (at == line.npos)
        return;

    const std::string_view key = line.substr(0, at), value = Trim(line.substr(at + 1));
    // Passed on untrimmed, because a space byte may be half of a character.
    if (line[at] == '-')
        SetRKStringValue(section, key, ParseWideText(line.substr(at + 1)));
    else if (line[at] == '=' || value.find_first_not_of("0123456789-.") != value.npos)
        SetStringValue(section, key, value);
    else if (value.find('.') == value.npos)
        SetIntValue(section, key, ParseNumber<std::int32_t>(value, INT32_MIN, INT32_MAX));
    else
        SetFloatValue(section, key, ParseNumber<float>(value, -FLT_MAX, FLT_MAX));
}

std::string RKConfigMapping::MakeLine(std::string_view key, const Value& value)
{
    std::string line(key);
    switch (value.kind) {
    // Six decimals mean that even 2 is written with a point, as 2.000000; without one ReadLine
    // would make it an integer.
    case Kind::FLOAT: return line + Format("|%f", value.real);
    case Kind::INTEGER: return line + Format("|%d", value.integer);
    case Kind::TEXT: return line + '=' + config_file::OnOneLine(value.text);
    case Kind::WIDE_TEXT: return line + '-' + config_file::WideTextBytes(value.wide);
    }
    return line;
}

// Scripts choose the names. What would be read back under another one, or as two lines, is left out.
bool RKConfigMapping::SaveConfigFile(std::string_view fileName) const
{
    using namespace std::string_view_literals;
    if (!fileName.ends_with(".cfg"))
        return false;
    std::string contents;
    for (const auto& [sectionName, section] : sections) {
        // The sv suffix keeps the zero in the set; a plain literal would end there.
        if (sectionName.find_first_of("]\n\0"sv) != sectionName.npos)
            continue;
        contents += '[' + sectionName + "]\n";
        for (const auto& [key, value] : section) {
            const std::string line = MakeLine(key, value) + '\n';
            if (config_file::IsReadBack(key, line) && !IsKeptInMemory(sectionName, key))
                contents += line;
        }
        contents += '\n';
    }
    return ReplaceFile(fileName, contents);
}
