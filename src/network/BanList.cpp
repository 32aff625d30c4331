/*
 * Checks addresses against a text file and appends bans to it. IsBanned compares the file with the
 * copy in memory and parses it again only if they differ, so new lines count from the next check
 * on.
 */
#include "network/BanList.h"

#include "platform/Socket.h"
#include "platform/files/File.h"

#include <algorithm>
#include <sstream>

constexpr const char* BAN_LIST = "banlist.txt";

bool BanList::IsBanned(std::uint32_t address)
{
    if (const std::string now = ReadTextFile(BAN_LIST).value_or(""); now != text)
        Read(now);
    return std::ranges::any_of(addresses, [address](std::uint32_t banned) {
        for (int shift = 0; shift < 32; shift += 8) {
            const std::uint32_t part = banned >> shift & 255;
            if (part != 255 && part != (address >> shift & 255))
                return false;
        }
        return true;
    });
}

void BanList::Read(const std::string& newText)
{
    constexpr std::size_t LONGEST = 255; // characters of a name
    text = newText;
    addresses.clear();
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        if (line.empty() || line.size() > LONGEST)
            continue;
        // A failed lookup is kept too, as an empty list, and is not repeated.
        const auto [entry, isNew] = known.try_emplace(line);
        if (isNew)
            entry->second = LookUpHost(line);
        if (!entry->second.empty())
            addresses.push_back(entry->second.front());
    }
}

void BanList::Add(std::uint32_t address) { Add(DottedAddress(address)); }

void BanList::Add(std::string_view name)
{
    const std::string before = ReadTextFile(BAN_LIST).value_or("");
    File file(BAN_LIST, File::Mode::APPEND);
    // Without the line break the new entry would continue the last line.
    if (!before.empty() && !before.ends_with('\n')) // somebody has edited it
        file.Write("\r\n");
    file.Write(name);
    if (!name.ends_with('\n'))
        file.Write("\r\n");
    file.Close();
}
