/*
 * Drives the program tick by tick while a part plays: the part acts, a frame runs, the sound is
 * recorded, and a sleep fills up the tick. Saving and loading are spread over several methods. A
 * request goes to the module and its file name is remembered, NoteCall follows the progress by the
 * script functions that are called, and FinishRequests logs after the frame what has not worked.
 * The other methods inject input, set up a model to look at, compare pictures and count what
 * lives.
 */
#include "tests/stage/Stage.h"

#include "app/VeldanApp.h"
#include "app/VeldanModule.h"
#include "app/saves/SavedGameFile.h"
#include "app/settings/GraphicsModeInfo.h"
#include "engine/images/NiRawImageData.h"
#include "engine/objects/NiObject.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiLight.h"
#include "framework/GameClock.h"
#include "framework/RKModule.h"
#include "framework/actions/RKActionManager.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimer.h"
#include "framework/input/RKInputManager.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/Random.h"
#include "platform/WindowMessage.h"
#include "platform/audio/AudioDevice.h"
#include "platform/debug/DebugOutput.h"
#include "platform/files/File.h"
#include "platform/files/Seal.h"
#include "screens/GraphicsMenu.h"
#include "script/PyEmbed.h"
#include "world/placements/PlacementObject.h"
#include "world/sets/SetManager.h"

#include <malloc.h>
#include <stdexcept>
#include <zlib.h>

void Stage::Play()
{
    try {
        RunTicks();
    } catch (const std::exception& error) {
        // The tick is a member, so it still tells where the part stopped.
        Log(Format("tick %d: %s", tick, error.what()));
    }
    // The performance is local to RunTicks and gone by now, so what it alone held is not counted.
    if (const int living = CountEngineObjects(); living && !mayLeaveOrphans) {
        Log(Format("engine objects left: %d", living));
        SetDebugOutput(true);
        NiObject::ReportLiving();
    }
}

void Stage::RunTicks()
{
    AudioDevice::SetSilent(true);
    // The lambda captures nothing and reaches the stage through this static, which is set anew for
    // each run.
    static Stage* listening;
    listening = this;
    pyEmbedCallHook = [](const char* module, const char* function) { listening->NoteCall(module, function); };
    auto story = FindPart(scene, part, *this);
    if (!story)
        throw std::runtime_error("the scene has no such part");
    Performance performance(std::move(story));
    AudioDevice::TakeMix(); // from here on it is kept
    for (;; ++tick) {
        const double begin = Clock::Seconds();
        // When the part has ended, no further frame runs.
        if (!performance.Tick())
            return;
        if (!RunFrame()) {
            if (mayEnd)
                return;
            throw std::runtime_error("the program ended before its part");
        }
        if (AudioDevice::IsOpen())
            sound.Add(AudioDevice::TakeMix(), AudioDevice::GetRate(), Clock::Seconds());
        // The time that the tick has used is taken off, and a hitch counts once: with ticks of
        // 0.05 s, 0.02 s used and a hitch of 0.5 s, this sleeps 0.53 s, and 0.03 s after an equal
        // tick without one.
        Clock::Sleep(begin + tickLength + std::exchange(hitch, 0) - Clock::Seconds());
    }
}

// Without the game, parts in C++ build the scene that they need and draw it; the platform's share of a frame is left.
bool Stage::RunFrame()
{
    if (VeldanApp* game = VeldanApp::GetApp()) {
        const bool goesOn = game->RunPass();
        // Only after the pass can a request that is still open be told from one that was carried
        // out.
        FinishRequests();
        if (shown)
            shown->Update(gameClock.gameTime);
        return goesOn;
    }
    WindowMessage message;
    // Empties the queue; all messages but QUIT are dropped.
    while (NextMessage(message)) {
        if (message.kind == WindowMessage::QUIT)
            return false;
    }
    AudioDevice::Update();
    return true;
}

void Stage::Log(const std::string& line) const { scene.Log(part == "play" ? line : part + ": " + line); }

void Stage::PointAt(const RKUIObject& object, float across, float down)
{
    const NiPoint2 target = object.GetScreenOffset() + NiPoint2{across * object.GetWidth(), down * object.GetHeight()};
    // Measured from where the pointer is now. A move that is queued but not yet read is not in it,
    // so a second call in the same tick would add its way to the first one's.
    const NiPoint2 way = target - g_kInputManager.GetMousePos();
    // Offsets are fractions of the screen, and the mouse takes counts on a screen of 640 by 480: a
    // way of 0.25 to the right is 160 counts.
    MoveMouse(static_cast<int>(std::lround(way.x * 640)), static_cast<int>(std::lround(way.y * 480)));
}

void Stage::ChangeScreen(int width, int height)
{
    GraphicsModeInfo& mode = *GraphicsModeInfo::GetCurrentMode();
    mode.width = width, mode.height = height;
    if (!GraphicsMenu::ChangeDisplayMode())
        throw std::runtime_error(NiRenderer::GetLastError());
}

static std::string InSavesFolder(const std::string& name) { return "Saves/" + name; }

int Stage::SaveGame(const std::string& name)
{
    // An older file of this name would be copied to the results as if the new save had worked.
    std::filesystem::remove(InSavesFolder(name));
    g_kVeldanModule.SaveToFile(InSavesFolder(name).c_str());
    savingTo = name;
    return 1;
}

void Stage::SealGame(const std::string& path)
{
    std::string bytes = ReadFile(path).value_or("");
    // The checksum covers the content alone, the seal both content and checksum, so they must be
    // made and appended in this order.
    const auto checksum =
        static_cast<std::uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
    bytes.append(reinterpret_cast<const char*>(&checksum), sizeof checksum);
    if (!ReplaceFile(path, bytes + MakeSeal(bytes)))
        throw std::runtime_error(path + " cannot be written");
}

// Another program of the scene may have saved it, which has another seal.
int Stage::LoadGame(const std::string& name)
{
    // What SealGame appends: four bytes of checksum and the seal. Both are cut off the copy and
    // made anew, while the file in the results stays as it is.
    constexpr std::uintmax_t end = sizeof(std::uint32_t) + SEAL_SIZE;
    const std::string copy = InSavesFolder(name);
    std::filesystem::copy_file(scene.results / name, copy, std::filesystem::copy_options::overwrite_existing);
    std::filesystem::resize_file(copy, std::filesystem::file_size(copy) - end);
    SealGame(copy);
    g_kVeldanModule.SetLoadFromFileName(InSavesFolder(name).c_str());
    // Stays set until the PostLoad hook clears it.
    loadingFrom = name;
    return 1;
}

int Stage::ResaveGame(const std::string& name, const std::string& newName)
{
    std::filesystem::remove(InSavesFolder(newName));
    // Picked up by NoteCall as soon as the load has worked.
    resavingTo = newName;
    return LoadGame(name);
}

// The menu's hooks tell when a save begins and ends, and that a load has worked.
void Stage::NoteCall(const char* module, const char* function)
{
    // Every call is kept for TakeCalls, also those that the lines below do not look at.
    calls.push_back(Format("%d %s.%s", tick, module, function));
    if (std::string_view(module) != "MainMenu.mainmenu")
        return;
    const std::string_view hook = function;
    // The check registers itself in its constructor, so it is built in place, before the save has
    // written anything.
    if (hook == "PreSave")
        saveCheck.emplace();
    if (hook == "PostLoad")
        loadingFrom.reset();
    // The same seed for both, so a program that has saved and one that has loaded go on with the
    // same random numbers.
    if (hook == "PostSave" || hook == "PostLoad")
        Random::Seed(1);
    if (hook == "PostSave" && saveCheck)
        FinishSaveCheck();
    if (hook == "PostLoad" && resavingTo)
        Resave();
}

void Stage::FinishSaveCheck()
{
    // AllowOrphans silences all faults of the check, also those about classes that cannot be
    // created.
    for (const std::string& fault : saveCheck->GetFaults())
        if (!mayLeaveOrphans)
            Log("save check: " + fault);
    // Copied before the reset destroys the check that owns them. The reset also ends the watching.
    savedSections = saveCheck->GetSections();
    saveCheck.reset();
}

void Stage::Resave()
{
    // From here on it is a save like any other: FinishRequests copies the file to the results or
    // logs the failure.
    savingTo = std::exchange(resavingTo, std::nullopt);
    g_kEventManager.ProcessEvents();
    // The file is written directly and not through the module's SaveToFile, so the check is begun
    // and finished here.
    saveCheck.emplace();
    SavedGameFile::Write(InSavesFolder(*savingTo));
    FinishSaveCheck();
}

void Stage::FinishRequests()
{
    // The names stay remembered, and a later frame comes back to them.
    if (g_kVeldanModule.GetSaveFilename() || g_kVeldanModule.GetLoadFilename())
        return; // they wait until a mission has ended
    if (const auto name = std::exchange(loadingFrom, std::nullopt))
        Log(*name + " could not be loaded");
    const auto name = std::exchange(savingTo, std::nullopt);
    // With an error code copy_file returns false instead of throwing, so a missing file becomes a
    // line in the log.
    std::error_code missing;
    if (name && !std::filesystem::copy_file(InSavesFolder(*name), scene.results / *name,
                                            std::filesystem::copy_options::overwrite_existing, missing))
        Log(*name + " could not be saved");
}

void Stage::LimitFileSize(int bytes)
{
    fullDisk.reset();
    if (bytes > 0)
        fullDisk.emplace(static_cast<rlim_t>(bytes));
}

void Stage::ShowModel(NiNode* model, const NiPoint3& eye, const NiPoint3& target)
{
    g_kSetManager.ClearRenderedSet();
    NiCamera& camera = *g_kVeldanModule.GetCamera();
    // The camera lets go of the earlier scene before the stage gives up its own hold on it.
    camera.SetScene(nullptr);
    shown = nullptr;
    if (!model)
        return;
    shown = new NiNode;
    shown->AttachChild(model);
    const NiPointer<NiDirectionalLight> light = new NiDirectionalLight;
    light->SetRotation(NiMatrix3((target - eye).Unitized(), NiPoint3::UNIT_X, NiPoint3::UNIT_Z));
    light->SetAmbient({0.3f, 0.3f, 0.3f});
    light->AttachAffectedNode(shown);
    shown->AttachChild(light);
    shown->UpdateProperties();
    // Twice 0.5 wide and twice 0.375 high is 4 to 3, the shape of 640 by 480.
    camera.SetFrustum({-0.5f, 0.5f, 0.375f, -0.375f, 1, 10000});
    camera.SetTranslation(eye);
    camera.LookAt(target, NiPoint3::UNIT_Z);
    camera.SetScene(shown);
    camera.Update(0);
}

Picture Stage::TakePicture() const
{
    NiRenderer* renderer = NiRenderer::GetCurrent();
    if (!renderer)
        throw std::runtime_error("no renderer to take a picture of");
    return Picture(*renderer->TakePicture());
}

void Stage::Keep(const Picture& picture, const std::string& name) const
{
    picture.Save((scene.results / (name + ".png")).string());
}

Picture Stage::GetKept(const std::string& name) const
{
    return Picture::Load((scene.results / (name + ".png")).string());
}

bool Stage::Expect(const Picture& picture, const std::string& name, int tolerance) const
{
    const Picture expected = Picture::Load((scene.folder / (name + ".png")).string());
    const int differences = picture.CountDifferences(expected, tolerance);
    // At 640 by 480 up to 307200 / 20000 = 15 pixels may differ. The division rounds down, so a
    // picture of fewer than 20000 pixels must match fully.
    if (differences <= picture.GetWidth() * picture.GetHeight() / 20000)
        return true;
    Keep(picture, name);
    Keep(picture.ShowDifferences(expected, tolerance), name + ".differences");
    Log(Format("%s.png differs in %d pixels", name.c_str(), differences));
    return false;
}

int Stage::CountEngineObjects() { return NiObject::GetLivingCount(); }

std::map<std::string, std::size_t> Stage::CountLiving()
{
    return {
        {"objects", RKObject::GetObjectCount()},
        {"events", RKObject::GetAllObjects<RKEvent>().size()},
        {"timers", RKObject::GetAllObjects<RKTimer>().size()},
        {"actions", RKObject::GetAllObjects<RKAction>().size()},
        {"placements", RKObject::GetAllObjects<PlacementObject>().size()},
        {"broadcast handlers", g_kEventManager.GetNumBroadcastHandlers()},
    };
}

#ifdef __SANITIZE_ADDRESS__ // the sanitizer keeps freed blocks for a while
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
std::size_t Stage::GetMemory() { return __sanitizer_get_current_allocated_bytes(); }
#else
// Blocks in use. Large ones that malloc maps on their own are not in this number.
std::size_t Stage::GetMemory() { return mallinfo2().uordblks; }
#endif
