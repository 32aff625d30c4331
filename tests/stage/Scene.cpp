/*
 * Writes and searches the scene's log and finds its parts. Compiled parts link themselves into a
 * list when they are constructed, and both lookups try that list before they turn to Story.
 */
#include "tests/stage/Scene.h"

#include "tests/stage/Story.h"

#include <fstream>

namespace compiled_parts {

// Set before any constructor of a static object runs, so parts in other files can link themselves
// in whatever order they are built.
static const CompiledPart* newest = nullptr;

static const CompiledPart* Find(const Scene& scene, const std::string& name)
{
    for (const CompiledPart* part = newest; part; part = part->next) {
        if (scene.GetName() == part->scene && name == part->name)
            return part;
    }
    return nullptr;
}

} // namespace compiled_parts

// Opened in append mode and closed at the end of the statement, so other processes can read the
// line at once.
void Scene::Log(const std::string& line) const { std::ofstream(results / "log.txt", std::ios::app) << line + "\n"; }

bool Scene::HasLogged(const std::string& line) const
{
    std::ifstream log(results / "log.txt");
    for (std::string logged; std::getline(log, logged);) {
        if (logged == line)
            return true;
    }
    return false;
}

CompiledPart::CompiledPart(const char* scene_, const char* name_, Play (*play_)(Stage&))
    : scene(scene_), name(name_), play(play_), next(std::exchange(compiled_parts::newest, this))
{}

CompiledPart::CompiledPart(const char* scene_, Play (*direct_)(Director&))
    : scene(scene_), direct(direct_), next(std::exchange(compiled_parts::newest, this))
{}

std::unique_ptr<Part> FindPart(const Scene& scene, const std::string& name, Stage& stage)
{
    // A part made for the director has no play function and falls through to the story.
    if (const CompiledPart* part = compiled_parts::Find(scene, name); part && part->play)
        return std::make_unique<Play>(part->play(stage));
    return Story::FindPart(scene, name, stage);
}

std::unique_ptr<Part> FindDirection(const Scene& scene, Director& director)
{
    if (const CompiledPart* part = compiled_parts::Find(scene, "direct"))
        return std::make_unique<Play>(part->direct(director));
    return Story::FindDirection(scene, director);
}
