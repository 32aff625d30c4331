#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// The ban list: the lines of "banlist.txt", each an address or a host name. 255 in an address is a wildcard:
// 192.168.1.255 bans the whole subnet.
class BanList {
public:
    bool IsBanned(std::uint32_t address); // reads the file again when it has changed

    static void Add(std::uint32_t address);
    static void Add(std::string_view name);

private:
    void Read(const std::string& newText);

    std::string text; // of the file
    std::vector<std::uint32_t> addresses;
    std::map<std::string, std::vector<std::uint32_t>> known; // DNS cache: an unknown name can cost seconds
};
