// textdb build SOURCE DATABASE   makes a database of the player's texts from a source
// textdb show SOURCE DATABASE    looks the source's keys up in the database and prints what is found, as a source
//
// A source is UTF-8 with one entry a line: key, tab, text, and for speech another tab and the sound file. "\n" breaks a
// line, "\\" is a backslash, "#" at a line's start begins a comment.

#include "framework/texts/RKLocalizationDatabase.h"
#include "framework/texts/StringHash32.h"
#include "platform/Utf8.h"
#include "platform/files/File.h"

#include <cstdio>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

// Two characters that the fonts have where Latin-1 has none.
struct {
    const char* utf8;
    char code;
} const MORE_CHARACTERS[] = {{"€", '\x80'}, {"„", '\x84'}};

} // namespace

static std::string ReplaceAll(std::string text, std::string_view from, std::string_view to)
{
    // The search goes on behind the inserted text, so turning one backslash into two comes to an
    // end. `from` must not be empty, or it would match forever.
    for (std::size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
        text.replace(at, from.size(), to);
    return text;
}

static std::string FromSource(std::string text)
{
    // The fonts keep these characters at codes where Latin-1 has only control characters. Each is
    // swapped for the character with that code, which FromUtf8 can then turn into a single byte.
    for (const auto& [utf8, code] : MORE_CHARACTERS)
        text = ReplaceAll(std::move(text), utf8, ToUtf8({&code, 1}));
    std::optional<std::string> latin1 = FromUtf8(text);
    if (!latin1)
        throw std::runtime_error("the fonts lack a character of \"" + text + "\"");
    // Works from left to right and steps over each decoded character. Two backslashes and an "n"
    // therefore become a backslash and an "n", not a backslash and a line break.
    for (std::size_t at = 0; (at = latin1->find('\\', at)) != latin1->npos; ++at) {
        // A backslash at the very end counts as followed by a space and is refused below.
        const char next = at + 1 < latin1->size() ? (*latin1)[at + 1] : ' ';
        if (next != 'n' && next != '\\')
            throw std::runtime_error("only n and \\ may follow a \\, not as in \"" + text + "\"");
        latin1->replace(at, 2, 1, next == 'n' ? '\n' : '\\');
    }
    return *latin1;
}

static std::string ToSource(const std::string& latin1)
{
    // Backslashes are doubled before line breaks are written as "\n"; the other way round, the
    // backslash of that "\n" would be doubled too.
    std::string text = ToUtf8(ReplaceAll(ReplaceAll(latin1, "\\", "\\\\"), "\n", "\\n"));
    for (const auto& [utf8, code] : MORE_CHARACTERS)
        text = ReplaceAll(std::move(text), ToUtf8({&code, 1}), utf8);
    return text;
}

static RKLocalizationDatabase::Source ParseLine(const std::string& line)
{
    // There is one part from the start and one more for each tab, so empty parts are kept: a key
    // and a tab alone make an entry with an empty text.
    std::vector<std::string> parts(1);
    for (const char c : line)
        if (c == '\t')
            parts.emplace_back();
        else
            parts.back() += c;
    if (parts.size() < 2 || parts.size() > 3 || parts[0].empty())
        throw std::runtime_error("a line holds key, tab, text, perhaps tab and sound file, unlike \"" + line + "\"");
    // Gives a line without a sound file an empty third part, so that parts[2] exists.
    parts.resize(3);
    return {FromSource(parts[0]), RKString(FromSource(parts[1])).GetText(), FromSource(parts[2])};
}

static std::vector<RKLocalizationDatabase::Source> ReadSource(const char* name)
{
    File file(name, File::Mode::READ);
    if (!file.IsOpen())
        throw std::runtime_error("the file cannot be read");
    std::vector<RKLocalizationDatabase::Source> entries;
    std::map<std::uint32_t, std::string> keys;
    for (std::string line; file.ReadLine(line);) {
        if (line.empty() || line[0] == '#')
            continue;
        const auto& entry = entries.emplace_back(ParseLine(line));
        // emplace leaves an earlier key with the same hash in place and returns it. Equal keys
        // mean a repeated line, different ones a collision; both stop the run, with messages that
        // tell them apart.
        const auto [other, isNew] = keys.emplace(StringHash32(entry.key), entry.key);
        if (!isNew && other->second == entry.key)
            throw std::runtime_error("the key \"" + ToUtf8(entry.key) + "\" stands twice");
        if (!isNew)
            throw std::runtime_error("the keys \"" + ToUtf8(other->second) + "\" and \"" + ToUtf8(entry.key) +
                                     "\" share a hash and cannot stand in one database: rename one");
    }
    if (entries.empty())
        throw std::runtime_error("there is no text in it");
    return entries;
}

static void Build(const char* source, const char* database)
{
    // The source is read completely before Write is called, so a faulty line throws while the
    // database is still untouched.
    if (!RKLocalizationDatabase::Write(database, ReadSource(source)))
        throw std::runtime_error(std::string(database) + " cannot be written");
}

static void Show(const char* source, const char* name)
{
    const RKLocalizationDatabase* database = RKLocalizationDatabase::Create(name);
    if (!database)
        throw std::runtime_error(std::string(name) + " is missing or damaged");
    // Goes by the source's keys, so a text that stands only in the database is not printed. The
    // source must pass the same checks as for a build.
    for (const auto& entry : ReadSource(source)) {
        std::string line = ToSource(entry.key) + '\t' + ToSource(database->GetString(entry.key).GetCString());
        const char* soundFile = database->GetFilename(entry.key);
        // Both null and an empty name mean that there is no sound file; the line then has no third
        // column, as ParseLine accepts it.
        if (soundFile && *soundFile)
            line += '\t' + ToSource(soundFile);
        std::puts(line.c_str());
    }
}

int main(int count, char** words)
{
    // words[1] is read only if all three arguments are there; otherwise the empty command leads to
    // the usage text. The exit code is 2 for a wrong call, 1 for a failed run and 0 for success.
    const std::string command = count == 4 ? words[1] : "";
    if (command != "build" && command != "show") {
        std::fprintf(stderr, "usage: textdb build|show SOURCE DATABASE\n");
        return 2;
    }
    try {
        (command == "build" ? Build : Show)(words[2], words[3]);
        return 0;
    } catch (const std::runtime_error& error) {
        std::fprintf(stderr, "%s: %s.\n", words[2], error.what());
        return 1;
    }
}
