#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// Who may not join: the lines of "banlist.txt", each an address or the name of a machine. 255 in an address stands for
// any number: 192.168.1.255 bans a whole neighbourhood.
class BanList {
public:
    bool IsBanned(std::uint32_t address); // reads the file again when it has changed

    static void Add(std::uint32_t address);
    static void Add(std::string_view name);

private:
    void Read(const std::string& newText);

    std::string text; // of the file
    std::vector<std::uint32_t> addresses;
    std::map<std::string, std::vector<std::uint32_t>> known; // an unknown name can cost seconds: each is asked for once
};
