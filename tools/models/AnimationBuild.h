#pragma once

#include <string>

// Makes an animation file from a table of poses (see PoseTable.h). Only the bones that the table moves get keys, so a
// gesture leaves the others to the animation below it. Prints an error and returns false if the table cannot be parsed
// or the file cannot be written.
bool BuildAnimation(const std::string& table, const std::string& file);
