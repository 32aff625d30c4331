/*
 * Steps and draws the movies of actions once a frame, plays a loading movie on its own, and
 * changes the screen for movie mode. DrawNextFrame notes each new frame in `steps`, and
 * TellActions passes the notes on afterwards. Actions that are told or skipped may call back and
 * change the lists, so the lists are moved out before such calls. A change of screen replaces the
 * renderer. After Load the entries hold only stored IDs, until ResolveReferences is called.
 */
#include "movies/RKMovieManager.h"

#include "app/VeldanApp.h"
#include "engine/renderer/NiRenderer.h"
#include "framework/RKModule.h"
#include "framework/streams/RKFileStream.h"
#include "movies/MovieTexture.h"
#include "movies/RKMovieAction.h"
#include "platform/audio/AudioDevice.h"

#include <algorithm>
#include <cstdio>

RKMovieManager g_kMovieManager;

RKMovieManager::RKMovieManager() = default;
RKMovieManager::~RKMovieManager() = default;

static void ApplyVolume(MovieTexture& texture, float volume)
{
    // The volume is passed on as a whole number: 0.5 becomes 16384.
    constexpr float fullVolume = 32768;
    texture.GetMovie().SetVolume(static_cast<int>(volume * fullVolume));
}

std::unique_ptr<MovieTexture> RKMovieManager::Open(const char* fileName) const
{
    std::unique_ptr<MovieTexture> texture = fileName ? MovieTexture::Open(fileName) : nullptr;
    // SetMovieVolume reaches only the movies in `movies`, so the forced one keeps the volume it
    // gets here.
    if (texture)
        ApplyVolume(*texture, volume);
    return texture;
}

void RKMovieManager::SetMovieVolume(float newVolume)
{
    // The clamped value is also kept for movies that are opened later.
    volume = std::clamp(newVolume, 0.0f, 1.0f);
    for (const Entry& entry : movies)
        ApplyVolume(*entry.texture, volume);
}

void RKMovieManager::SetActive(bool on)
{
    // The flag is needed beside the pausing: OpenMovie reads it for new movies, and DrawNextFrame
    // does not advance any while it is false.
    isActive = on;
    for (const Entry& entry : movies)
        entry.texture->GetMovie().SetPaused(!on);
}

// -- Movies of actions ------------------------------------------------------------------------------------------------

bool RKMovieManager::OpenMovie(const char* fileName, RKMovieAction& action)
{
    // This comes first, so that no file is opened when there is no place for it.
    if (movies.size() >= MAX_MOVIES_AT_ONCE)
        return false;
    std::unique_ptr<MovieTexture> texture = Open(fileName);
    if (!texture)
        return false;
    // A movie opened while the game is inactive starts paused, and SetActive(true) sets it going.
    texture->GetMovie().SetPaused(!isActive);
    movies.push_back({&action, std::move(texture)});
    return true;
}

void RKMovieManager::CloseMovieOfAction(const RKMovieAction* action)
{
    // Entries with an empty reference go too, whichever action is passed, so they cannot keep
    // holding one of the five places.
    std::erase_if(movies, [action](const Entry& entry) { return !entry.action || entry.action == action; });
}

bool RKMovieManager::IsPlaying(const RKMovieAction* action) const
{
    return std::ranges::any_of(movies, [action](const Entry& entry) { return entry.action == action; });
}

// A skipped action closes its movie itself, and may start another one.
void RKMovieManager::CloseAllMovies()
{
    // With the list moved out, nothing that Skip does to `movies` disturbs the loop. A movie that
    // it opens goes into the new list and stays open.
    std::vector<Entry> closed = std::exchange(movies, {});
    while (!closed.empty()) {
        // The reference is copied because pop_back destroys the entry. The texture is thus gone
        // before the action hears of it.
        const ObjRef<RKMovieAction> action = closed.back().action;
        closed.pop_back();
        if (action)
            action->Skip();
    }
}

void RKMovieManager::DrawNextFrame()
{
    for (const Entry& entry : movies) {
        Movie& movie = entry.texture->GetMovie();
        if (!isActive || !movie.IsFrameDue())
            continue;
        movie.DecodeFrame();
        entry.texture->TakeFrame();
        // The last frame is not advanced. The movie stays on it until TellActions closes it.
        const bool isLast = movie.GetFrame() == movie.GetFrameCount();
        steps.push_back({entry.action, movie.GetFrame(), isLast});
        if (!isLast)
            movie.NextFrame();
    }
    // Movies without a new frame are drawn as well, with the picture they took last. One without
    // an action is centred by the offset of -1.
    if (NiRenderer* renderer = NiRenderer::GetCurrent())
        for (const Entry& entry : movies)
            entry.texture->Draw(*renderer, entry.action ? entry.action->GetOffsetX() : -1,
                                entry.action ? entry.action->GetOffsetY() : -1);
}

void RKMovieManager::TellActions()
{
    const std::vector<Step> told = std::exchange(steps, {});
    // Finished movies are closed before any action is told, so their places are free for movies
    // that the actions open.
    for (const Step& step : told)
        if (step.isLast)
            CloseMovieOfAction(step.action);
    // In a movie of 100 frames the last step fires frame 99: an action still waiting at 98 starts,
    // one at 100 does not.
    for (const Step& step : told)
        if (step.action) // after a slow frame, those of the frames before the last may still be waiting
            step.action->FireFrameActions(step.isLast ? step.frame - 1 : step.frame);
    // Completion comes in a pass of its own, after the frame actions of all movies in this round.
    for (const Step& step : told)
        if (step.action && step.isLast)
            step.action->Completed();
}

// -- The forced movie -------------------------------------------------------------------------------------------------

bool RKMovieManager::LoadForcedMovie(const char* fileName)
{
    forced = Open(fileName);
    if (NiRenderer* renderer = NiRenderer::GetCurrent(); forced && renderer) {
        // The black screen is presented at once, because the first picture appears only when
        // PlayForcedMovie finds a frame due.
        renderer->SetBackgroundColor({0, 0, 0});
        renderer->Clear(NiRenderer::CLEAR_ALL);
        renderer->SetVerticalSync(false); // it must not slow down the loading that it hides
        renderer->Present();
    }
    return forced != nullptr;
}

void RKMovieManager::PlayForcedMovie()
{
    // This stands before the early return, so the sound is supplied even when no frame is due or
    // no movie is open.
    AudioDevice::Update();
    if (!forced || !forced->GetMovie().IsFrameDue())
        return;
    Movie& movie = forced->GetMovie();
    movie.DecodeFrame();
    forced->TakeFrame();
    // Of 100 frames, 99 is followed by 1. A movie with a single frame also goes back to 1 instead
    // of stepping past its end.
    if (movie.GetFrame() >= movie.GetFrameCount() - 1)
        movie.GoToFrame(1);
    else
        movie.NextFrame();
    NiRenderer* renderer = NiRenderer::GetCurrent();
    if (!renderer)
        return;
    // The whole frame is made and presented here, since the caller draws nothing else meanwhile.
    renderer->Clear(NiRenderer::CLEAR_ALL);
    renderer->BeginFrame();
    forced->Draw(*renderer);
    renderer->EndFrame();
    renderer->Present();
}

void RKMovieManager::CloseForcedMovie()
{
    if (!forced)
        return;
    forced = nullptr;
    if (NiRenderer* renderer = NiRenderer::GetCurrent())
        renderer->SetVerticalSync(true);
    // Load puts the switch off while this movie is open. Clearing the flag makes it happen only
    // once.
    if (std::exchange(entersAfterForced, false))
        SwitchToMovieMode();
}

// -- Movie mode -------------------------------------------------------------------------------------------------------

// All modules let go of the renderer and get the new one.
bool RKMovieManager::ChangeScreen(const Screen& wanted, const Screen* otherwise)
{
    VeldanApp& app = *VeldanApp::GetApp();
    const auto create = [](const Screen& screen) {
        constexpr int trueColor = 16, highColor = 8;
        return NiRenderer::Create(screen.isFullScreen, screen.width, screen.height,
                                  screen.isTrueColor ? trueColor : highColor, nullptr, true);
    };
    // The order matters: modules let go first, then the app, and only then is a renderer created,
    // so their references do not keep the old one alive beside it.
    RKModule::BeforeMovieModeAll();
    app.SetRenderer(nullptr);
    NiPointer<NiRenderer> renderer = create(wanted);
    // Taken before the fallback is tried: the result tells whether the wanted screen came, not
    // whether there is a renderer.
    const bool isChanged = renderer;
    if (!isChanged && otherwise)
        renderer = create(*otherwise);
    // If no renderer could be created, the app and the modules are given null.
    app.SetRenderer(renderer);
    RKModule::AfterMovieModeAll(renderer);
    if (renderer) {
        renderer->Clear(NiRenderer::CLEAR_ALL);
        renderer->Present();
    }
    return isChanged;
}

bool RKMovieManager::SwitchToMovieMode()
{
    // A call made from within a switch changes nothing and gets the mode as it stands.
    if (isMovieMode || isSwitching)
        return isMovieMode;
    const VeldanApp* app = VeldanApp::GetApp();
    const NiRenderer* renderer = app ? app->GetRenderer() : nullptr;
    if (!renderer)
        return false;
    screenBefore = {renderer->GetScreenWidth(), renderer->GetScreenHeight(), renderer->GetTargetBits() == 32,
                    renderer->IsFullScreen()};
    // Only the size changes: a true colour window of 1024 x 768 becomes a true colour window of
    // 640 x 480.
    Screen screen = screenBefore;
    screen.width = 640;
    screen.height = 480;
    isSwitching = true;
    isMovieMode = ChangeScreen(screen, &screenBefore);
    isSwitching = false;
    return isMovieMode;
}

void RKMovieManager::SwitchOutOfMovieMode()
{
    if (!isMovieMode || isSwitching)
        return;
    // Set before the movies are closed, because a skipped action may ask for a switch itself. That
    // call then returns at once.
    isSwitching = true;
    CloseAllMovies();
    // There is no second screen to fall back on here, so a failure ends the program.
    if (!ChangeScreen(screenBefore, nullptr)) {
        std::fprintf(stderr, "The game ends because its display mode cannot be restored: %s\n",
                     NiRenderer::GetLastError().c_str());
        VeldanApp::GetApp()->Quit();
    }
    isMovieMode = isSwitching = false;
}

// -- Saved games ------------------------------------------------------------------------------------------------------

bool RKMovieManager::Save(RKFileStream& stream) const
{
    stream.WriteInt(static_cast<std::int32_t>(movies.size()));
    for (const Entry& entry : movies) {
        stream.WriteID(entry.action.GetID());
        // Load reads nothing more after an ID of 0, so nothing may be written here either.
        if (!entry.action)
            continue;
        stream.WriteSizedString(entry.action->GetMovieName());
        stream.WriteInt(entry.texture->GetMovie().GetFrame());
    }
    stream.WriteBool(isMovieMode);
    return !stream.GetError();
}

// If the movie file is gone, its action completes by itself.
bool RKMovieManager::Load(RKFileStream& stream)
{
    CloseAllMovies();
    const std::int32_t count = stream.ReadCount(4);
    if (count > MAX_MOVIES_AT_ONCE)
        return false;
    for (std::int32_t i = 0; i < count; ++i) {
        const std::int32_t id = stream.ReadID();
        if (!id)
            continue;
        const std::optional<std::string> name = stream.ReadSizedString();
        const std::int32_t frame = stream.ReadInt();
        // Name and frame have been read by now, so a movie that does not open leaves the stream at
        // the next entry.
        if (std::unique_ptr<MovieTexture> texture = name && !stream.GetError() ? Open(name->c_str()) : nullptr) {
            texture->GetMovie().GoToFrame(frame);
            movies.push_back({{}, std::move(texture)});
            // Only the ID is kept for now, since the action itself may not have been loaded yet.
            movies.back().action.SetStoredID(id);
        }
    }
    const bool wasMovieMode = stream.ReadBool();
    if (stream.GetError())
        return false;
    // The loading movie is still using the renderer, so CloseForcedMovie makes the switch later.
    if (wasMovieMode && forced)
        entersAfterForced = true;
    else if (wasMovieMode)
        SwitchToMovieMode();
    return true;
}

bool RKMovieManager::CheckReferences() const
{
    // Entries that hold no stored ID pass. One whose ID finds no movie action makes the check
    // fail.
    return std::ranges::all_of(movies, [](const Entry& entry) {
        return !entry.action.IsStored() || RKObject::GetObjectByID<RKMovieAction>(entry.action.GetStoredID());
    });
}

void RKMovieManager::ResolveReferences()
{
    for (Entry& entry : movies)
        entry.action.Resolve();
}
