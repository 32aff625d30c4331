#pragma once

#include <optional>
#include <string>
#include <string_view>

class SetClass;

// Writes a set as two Python modules. The region module creates the set with its static placements and its sky. The
// placements module holds the other placements; a mission calls its `LoadPlacements` after it has built the region.
//
// `setName` is what the generated code calls the set, and need not be the name of the set that is written.
namespace RegionFiles {

// For "Scripts/Systems/Abc/Abc2.py" these are "Abc2" and "Systems.Abc.Abc2".
std::string GetSetName(std::string_view regionPath);
std::string GetModuleName(std::string_view regionPath);

// The source of each module. There is none if the set name is not a Python identifier, if a linked waypoint has no
// name, or if a backdrop cannot be described.
std::optional<std::string> WriteRegionModule(const SetClass& set, std::string_view regionPath,
                                             const std::string& setName);
std::optional<std::string> WritePlacementsModule(const SetClass& set);

// Replaces both files, or returns false and leaves both as they were.
bool SaveRegion(const SetClass& set, const std::string& regionPath, const std::string& placementsPath,
                const std::string& setName);

} // namespace RegionFiles
