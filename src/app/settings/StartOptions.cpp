/*
 * Turns settings and command line into one `StartOptions`. `FindWords` supplies the words, and
 * `Read` applies the settings first, then the switches that override them, then snaps the size,
 * and last picks the kind of start. Word names are compared by `SameFileName`, and a setting that
 * is absent leaves the default in place.
 */
#include "app/settings/StartOptions.h"

#include "framework/texts/RKConfigMapping.h"
#include "platform/ScreenSizes.h"
#include "platform/Utf8.h"
#include "platform/files/File.h"
#include "platform/files/Path.h"

#include <algorithm>
#include <cstdio>
#include <optional>

namespace start_options {

constexpr std::size_t LONGEST_FILE = 1023, LONGEST_PLAYER_NAME = 32;
constexpr int WIDEST = 16384; // no GPU draws more

// Switches are words; values are words with "=" in the middle.
class CommandLine {
public:
    // Keeps a reference, so the vector must outlive this object.
    explicit CommandLine(const std::vector<std::string>& words_) : words(words_) {}

    bool Has(std::string_view name) const
    {
        return std::any_of(words.begin(), words.end(),
                           [=](const std::string& word) { return SameFileName(word, name); });
    }
    std::optional<std::string> Find(std::string_view name) const
    {
        // The first match wins, and only the first "=" separates: `Password=a=b` gives "a=b". A
        // bare switch without "=" is passed over.
        for (const std::string& word : words) {
            const std::size_t end = word.find('=');
            if (end != word.npos && SameFileName(std::string_view(word).substr(0, end), name))
                return word.substr(end + 1);
        }
        return std::nullopt;
    }

private:
    const std::vector<std::string>& words;
};

// Quotes are removed wherever they stand, and blanks between them belong to the word: `Name="Red
// Fox" Client` gives `Name=Red Fox` and `Client`. A quote that is never closed keeps the rest of
// the text in one word, and a pair with nothing in it makes no word.
static std::vector<std::string> Split(std::string_view text)
{
    std::vector<std::string> words;
    bool isInWord = false, isQuoted = false;
    for (const char c : text) {
        if (c == '"') {
            isQuoted = !isQuoted;
            continue;
        }
        const bool isBlank = !isQuoted && (c == ' ' || c == '\t' || c == '\n' || c == '\r');
        if (!isBlank && !isInWord)
            words.emplace_back();
        if (!isBlank)
            words.back() += c;
        isInWord = !isBlank;
    }
    return words;
}

static void ReadSettings(const RKConfigMapping& settings, StartOptions& options)
{
    constexpr const char* section = "Graphics Options";
    // The cast goes to the type of the option, so the same lambda serves the bool and the ints.
    const auto read = [&](const char* key, auto& value) {
        if (settings.HasValue(section, key))
            value = static_cast<std::decay_t<decltype(value)>>(settings.GetIntValue(section, key));
    };
    read("Fullscreen Mode", options.fullScreen);
    read("Display Width", options.width);
    read("Display Height", options.height);
    read("Display Depth", options.depth);
    if (const char* device = settings.GetStringValue(section, "Display Device"))
        options.device = device;
}

static void ReadDirectStart(const CommandLine& line, StartOptions& options)
{
    const auto address = line.Find("IP"), name = line.Find("Name"), mission = line.Find("Mission");
    // The first kind that has all it needs wins: Client, then Listener, then Dedicated. Client
    // without IP or Name falls through to the others, and if none fits, the game starts in the
    // menu. Only Dedicated does without a mission.
    if (line.Has("Client") && address && name) {
        options.kind = StartOptions::JOIN;
        options.address = *address;
        options.playerName = name->substr(0, LONGEST_PLAYER_NAME);
    } else if (line.Has("Listener") && mission) {
        options.kind = StartOptions::HOST;
        options.mission = *mission;
    } else if (line.Has("Dedicated")) {
        options.kind = StartOptions::HOST_ONLY;
        options.mission = mission.value_or("");
        options.hasWindow = false;
    }
    options.password = line.Find("Password").value_or("");
}

} // namespace start_options

void SnapToLayout(int& width, int& height)
{
    for (const ScreenSize& layout : SCREEN_SIZES) {
        // Only the width chooses: 900 x 900 becomes the layout for 1024. As unsigned, a negative
        // width is larger than any layout, so it gets past the loop and is rejected below.
        if (static_cast<unsigned>(width) <= static_cast<unsigned>(layout.width)) {
            width = layout.width, height = layout.height;
            return;
        }
    }
    const int widest = start_options::WIDEST;
    // Reached only by widths beyond the last layout, or negative ones. 2560 x 1440 stays as it is;
    // 2560 x 0 does not.
    if (width > 0 && width <= widest && height > 0 && height <= widest)
        return;
    std::fprintf(stderr, "No display shows %d x %d; using 800 x 600.\n", width, height);
    width = 800, height = 600;
}

StartOptions StartOptions::Read(const RKConfigMapping& settings, const std::vector<std::string>& words)
{
    using namespace start_options;
    const CommandLine line(words);
    StartOptions options;
    ReadSettings(settings, options);
    if (line.Has("ForceWindowed"))
        options.fullScreen = false;
    if (line.Has("ForceFullscreen"))
        options.fullScreen = true;
    SnapToLayout(options.width, options.height);
    ReadDirectStart(line, options);
    options.skipChecksum = line.Has("SkipChecksum");
    // TestGurus gives 3 even beside TestMenu, which only cancels the 2 of TestMode.
    options.testMenuState = line.Has("TestGurus") ? 3 : line.Has("TestMode") && !line.Has("TestMenu") ? 2 : 0;
    return options;
}

std::vector<std::string> StartOptions::FindWords(int count, char** given)
{
    using namespace start_options;
    // Skips the program's name; `min` keeps the range valid when `count` is 0.
    std::vector<std::string> words(given + std::min(count, 1), given + count);
    // The file replaces the given words rather than adding to them, even when it is blank, and
    // only its first 1023 bytes count.
    if (const auto text = ReadFile("cmdline.txt"))
        words = Split(std::string_view(*text).substr(0, LONGEST_FILE));
    for (std::string& word : words) // a terminal and an editor write UTF-8; what is none stays as it is
        word = FromUtf8(word).value_or(word);
    return words;
}
