#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>

class BaseObjectClass;
class PlacementObject;
class ScriptWriter;

// The lines of Python that placements have in common. They stand in a function body and call the object `kThis`.
//
// Running the lines and writing them again gives the same text, so saving an unchanged region changes no file.
namespace PlacementText {

// A comment that starts with the label, and the line that creates the placement.
void WritePlacementHeader(ScriptWriter& script, const PlacementObject& placement, const char* label);
void WritePlacementFooter(ScriptWriter& script, const PlacementObject& placement);

// Position and orientation. Backdrops are written with the same lines.
void WriteTransform(ScriptWriter& script, const BaseObjectClass& object);

void WriteCall(ScriptWriter& script, std::string_view function, std::initializer_list<float> arguments = {});
void WriteCall(ScriptWriter& script, std::string_view function, std::int32_t argument);

// Links two waypoints, which are looked up by name. Returns false, and writes nothing, if one has no name.
bool WriteLink(ScriptWriter& script, const PlacementObject& from, const PlacementObject& to);

} // namespace PlacementText
