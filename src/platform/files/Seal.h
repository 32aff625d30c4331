#pragma once

#include <string>
#include <string_view>

// Seals tell the files that this copy of the program has written from all others. A seal is a keyed hash, so nobody
// else can make one, and none fits any more once the file has changed.
//
// The random key is made for the first seal. It lies in the game folder, can be read by its user alone, and is a
// hidden file, which scripts cannot name (`IsInsideGameFolder`).

constexpr std::size_t SEAL_SIZE = 64;

// Of these contents. Empty when there is no key and none can be written.
std::string MakeSeal(std::string_view contents);
bool IsSealOf(std::string_view contents, std::string_view seal);
