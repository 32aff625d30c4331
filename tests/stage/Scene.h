#pragma once

#include "tests/stage/Part.h"

#include <filesystem>
#include <string>

class Director;
class Stage;

// A scenario (end-to-end test) is a folder: its Parts, which say what happens, and the output that must result.
//
//   story.py         the parts, in Python (see Story.h), or else .cpp files
//   expected.txt     the log, line by line; without this file nothing may be logged
//   <name>.png       a picture that one in the play must equal
//   game/            laid over the working folder of each program before it starts
//
// The Part "direct" runs in the director: it starts, kills and waits for processes. Any other Part runs in the process
// that was started for it. Most scenarios have one Part, "play", and need no direction.
struct Scene {
    std::filesystem::path folder;
    std::filesystem::path results; // gets the log, the screenshots and each process's output

    std::string GetName() const { return folder.filename().string(); }
    // One log for all programs of the scene.
    void Log(const std::string& line) const;
    bool HasLogged(const std::string& line) const;
};

// The part of that name; null when the scene has none. Parts in C++ are found by the names under which they were
// compiled, all others in the scene's story.
std::unique_ptr<Part> FindPart(const Scene& scene, const std::string& name, Stage& stage);
std::unique_ptr<Part> FindDirection(const Scene& scene, Director& director);

// Makes a part in C++ known, by the name of the scene's folder:
//     static const CompiledPart turning("turning", "play", Turning);
struct CompiledPart {
    CompiledPart(const char* scene, const char* name, Play (*play)(Stage&));
    CompiledPart(const char* scene, Play (*direct)(Director&));

    const char* scene;
    const char* name = "direct";
    Play (*play)(Stage&) = nullptr;
    Play (*direct)(Director&) = nullptr;
    const CompiledPart* next;
};
