#pragma once

#include "tests/stage/Part.h"

#include <filesystem>
#include <string>

class Director;
class Stage;

// A scene is a folder: what happens, in the parts that it names, and what must come out.
//
//   expected.txt     the log, line by line; without this file nothing may be logged
//   <name>.png       a picture that one in the play must equal
//   game/            laid over the working folder of each program before it starts
//
// The part "direct" happens around the programs: it starts, kills and waits for them. Any other part happens in the
// program that was started for it. Most scenes have one part, "play", and need no direction.
struct Scene {
    std::filesystem::path folder;
    std::filesystem::path results; // takes the log, the pictures and what each program wrote

    std::string GetName() const { return folder.filename().string(); }
    // One log for all programs of the scene.
    void Log(const std::string& line) const;
    bool HasLogged(const std::string& line) const;
};

// The part of that name; null when the scene has none. Parts in C++ are found by the names under which they were
// compiled; whoever brings another language adds here how its files are found and resumed.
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
