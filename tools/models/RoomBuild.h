#pragma once

#include "tools/models/RoomSource.h"

#include <string>

// Makes a room's model file with the skins of its pieces and the light that lies on them. False, after a sentence, when
// a file cannot be written.
bool BuildRoom(const RoomSource& source, const std::string& file);
