#pragma once

#include <cstdint>
#include <optional>

class RKFileStream;

// What a saved game holds, section by section. The table in the source file is the order of the file, and a subsystem
// that has something to save adds one line to it.
//
// Each section stands by itself and names the objects of other sections by their IDs. The IDs become references in the
// fix-up, when all sections have been read.
//
// `Save`, `Load` and `FixUp` print one line that names the section when they fail.
namespace SaveSections {

// What the file says about the rendered scene. It can only be applied once everything else is back.
struct View {
    std::int32_t resolutionIndex = 0;
    std::int32_t renderedSetID = 0, cameraID = 0;
    bool isViewscreenOn = false;
};

bool Save(RKFileStream& stream);

// Deletes everything that the sections hold: before a load, and after one that has failed.
void Clear();
std::optional<View> Load(RKFileStream& stream);
bool FixUp();

// Difficulty, rules and time scale hold for the whole program, and a load replaces them. For the end of the loaded
// game: those from before the load come back. Does nothing without a load.
void RestoreProgramValues();

} // namespace SaveSections
