#pragma once

#include "framework/streams/RKMemoryFileStream.h"

#include <memory>
#include <string_view>

// The container format of a saved game, which tells whether a file can be loaded before anything is touched:
//
//   header       the sized string "VeldanSV"
//   version      a float, compared exactly
//   sections     see SaveSections
//   highest ID   no object that the file holds or names has a higher one
//   checksum     the CRC-32 of everything before it
//   seal         of everything before it (Seal.h); missing where no key could be stored
namespace SavedGameFile {

enum class Outcome {
    SAVED,
    UNSAVABLE, // a script or an object holds what cannot be stored
    UNWRITABLE // the disk is full, or the folder read-only
};
// Writes the running game. On failure it prints why, and leaves an older file of that name as it was.
Outcome Write(std::string_view fileName);

enum class Status { OK, UNREADABLE, INVALID, OTHER_VERSION };

// A file that this copy of the game has not written may have been made by anybody, to do anything: its sections hold
// timers, handlers and the names of functions.
struct Contents {
    Status status;
    std::unique_ptr<RKMemoryFileStream> sections = {}; // positioned at the first one; null unless the status is OK
    std::int32_t highestID = 0;
    bool isOwn = false; // this copy of the game has written it
};
Contents Read(std::string_view fileName);

} // namespace SavedGameFile
