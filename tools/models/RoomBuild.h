#pragma once

#include "tools/models/RoomSource.h"

#include <string>

// Builds a room's model file with its textures and baked light maps. Prints an error and returns false if a file cannot
// be written.
bool BuildRoom(const RoomSource& source, const std::string& file);
