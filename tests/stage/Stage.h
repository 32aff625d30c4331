#pragma once

#include "tests/platform/FullDisk.h"
#include "tests/stage/Picture.h"
#include "tests/stage/SaveCheck.h"
#include "tests/stage/Scene.h"
#include "tests/stage/SoundTrack.h"

#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiNode.h"
#include "platform/input/Keyboard.h"
#include "platform/input/Mouse.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

class RKUIObject;

// The test driver inside a scenario's process: what a Part can do there. In each tick the Part acts first, then the
// program runs its frame. So an injected key is read in the same tick, and a screenshot shows what the previous tick
// has drawn.
class Stage {
public:
    Stage(const Scene& scene_, std::string part_, double tickLength_, bool hasWindow_)
        : scene(scene_), part(std::move(part_)), tickLength(tickLength_), hasWindow(hasWindow_)
    {}

    // Plays the part and runs the program's frames until the part has ended.
    void Play();
    // A program that ends before its part is a fault, unless the part has said this.
    void AllowEnd() { mayEnd = true; }
    // Objects that nobody owns are faults too: saved references to them, and what is left of them at the end. A part
    // that makes such objects on purpose says this.
    void AllowOrphans() { mayLeaveOrphans = true; }
    bool HasWindow() const { return hasWindow; } // does the game have one?

    // Writes a line of the scene's log, in other parts than "play" with the part's name in front.
    void Log(const std::string& line) const;
    // Whether any process of the scenario has logged this line. Parts use it to wait for each other.
    bool HasLogged(const std::string& line) const { return scene.HasLogged(line); }

    // -- Time ---------------------------------------------------------------------------------------------------------

    int GetTick() const { return tick; } // 0 in the first one
    // The next tick begins later by this many seconds, as after a hitch.
    void LengthenTick(double seconds) { hitch += seconds; }

    // -- Input, injected at the devices: several records in one tick arrive in order ----------------------------------

    void Key(std::uint8_t key, bool down) { Keyboard::Get().Push({key, down}); }
    void MoveMouse(int right, int down) { Mouse::Get().PushMove(right, down); } // counts
    // Moves the pointer to a point of the object, given in fractions of its size. At most once in a tick.
    void PointAt(const RKUIObject& object, float across, float down);
    void Button(std::uint8_t button, bool down) { Mouse::Get().PushButton(button, down); }
    void Wheel(int away) { Mouse::Get().PushWheel(away); }

    // -- Screen -------------------------------------------------------------------------------------------------------

    // Changes the resolution as the graphics menu does, without its questions.
    void ChangeScreen(int width, int height);
    // From now on no renderer of this width can be made; 0 allows all again.
    void RefuseScreenWidth(int width) { NiRenderer::RefuseWidth(width); }

    // -- Saved games, among the results: another program of the scene can load them -----------------------------------

    // Requests, as scripts make them, which this tick's frame carries out. Both return the ticks to wait for that:
    //   yield stage.SaveGame('fight.sav')
    // A failure is a line in the log, and so is everything that SaveCheck finds. The random numbers are not saved, so
    // the stage seeds them after each save and each load.
    int SaveGame(const std::string& name);
    int LoadGame(const std::string& name);
    // For a file that a part has made or changed, and that ends before the checksum: adds that and this program's seal.
    // Without them the player would be asked whether he trusts the file.
    static void SealGame(const std::string& path);
    // Loads a game and saves it again before any clock, set or AI has run. Only the load's own events are delivered.
    int ResaveGame(const std::string& name, const std::string& newName);
    const std::vector<SaveCheck::Section>& GetSavedSections() const { return savedSections; } // of the last save

    // From now on no file grows beyond so many bytes, as on a full disk. 0 lifts the limit.
    void LimitFileSize(int bytes);

    // -- Screenshots --------------------------------------------------------------------------------------------------

    Picture TakePicture() const; // throws when there is no renderer
    // Saves a screenshot among the results, where later processes of the scenario can find it.
    void Keep(const Picture& picture, const std::string& name) const;
    Picture GetKept(const std::string& name) const;
    // The screenshot must equal the reference PNG of that name in the scenario's folder, but for one pixel in 20,000:
    // drivers do not agree on every edge. If it does not, the log says so, and the screenshot and a difference image
    // are saved among the results.
    bool Expect(const Picture& picture, const std::string& name, int tolerance = 2) const;

    // Hangs a model before the game's default camera, in plain light, and keeps it up to the game's time. Null: as
    // before.
    void ShowModel(NiNode* model, const NiPoint3& eye, const NiPoint3& target);

    // -- Sound: the program has the silent device ---------------------------------------------------------------------

    const SoundTrack& GetSound() const { return sound; } // up to the tick before

    // -- Counts -------------------------------------------------------------------------------------------------------

    static int CountEngineObjects();
    static std::size_t GetMemory(); // bytes that the process holds
    // What lives in the program, by name: objects, and of these events, timers, actions and placements; broadcast
    // handlers.
    static std::map<std::string, std::size_t> CountLiving();

    // -- Scripts ------------------------------------------------------------------------------------------------------

    // The functions that the program has called by name since the last question, each with its tick: "12
    // MissionLib.FadeOut".
    std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }

private:
    void RunTicks();
    bool RunFrame();
    void NoteCall(const char* module, const char* function);
    void FinishRequests();
    void FinishSaveCheck();
    void Resave();

    const Scene& scene;
    std::string part;
    double tickLength; // seconds
    bool hasWindow;
    int tick = 0;
    bool mayEnd = false;
    bool mayLeaveOrphans = false;
    double hitch = 0;
    SoundTrack sound;
    std::vector<std::string> calls;
    std::optional<std::string> savingTo, loadingFrom; // requested in this tick, and not known to have worked
    std::optional<std::string> resavingTo;
    std::optional<SaveCheck> saveCheck; // while a game is saved
    std::vector<SaveCheck::Section> savedSections;
    std::optional<FullDisk> fullDisk;
    NiPointer<NiNode> shown; // the scene of the default camera
};
