/*
 * Turns requests for music into timed fades. StartMusic and PlayFanfare schedule a fade-out and a
 * fade-in as events for the same moment; HandleFadeEvent hands them to BeginFade, which finds or
 * starts the copy that plays, and Update then moves its volume frame by frame. `changes` holds the
 * fades that still wait, `fades` those under way, and `current` with `currentID` the piece that
 * has taken over. When a copy ends, ET_MUSIC_DONE comes back to MusicDone, which starts the
 * resumed piece if the fanfare is over.
 */
#include "sound/RKMusic.h"

#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "framework/texts/RKConfigMapping.h"
#include "sound/RKSoundManager.h"

#include <algorithm>
#include <cmath>

RKMusic& g_kMusicManager = *new RKMusic(RKObject::ID_MUSIC);

constexpr const char* GROUP = "Music";

// -- Pieces -----------------------------------------------------------------------------------------------------------

bool RKMusic::LoadMusic(const char* fileName, const char* piece, float phrase)
{
    if (!fileName || !piece)
        return false;
    const bool isStreamed = g_kConfigMapping.GetIntValue("Sound", "StreamMusic");
    RKSound* sound = RKSound::CreateIfReadable(fileName, piece, isStreamed ? RKSound::LS_STREAMED : 0);
    if (!sound)
        return false;
    sound->SetGroup(GROUP);
    sound->SetSFX(false);
    sound->SetPriority(1);
    // The map is also the list of loaded pieces: UnloadMusic and StopPieces touch no sound by name
    // that is not in it.
    phrases[std::string(piece)] = phrase;
    return true;
}

bool RKMusic::UnloadMusic(const char* piece)
{
    if (!piece) {
        g_kSoundManager.DeleteAllSoundsInGroup(GROUP);
        phrases.Clear();
    } else if (phrases.Remove(std::string_view(piece))) {
        g_kSoundManager.DeleteSound(piece);
    }
    return true;
}

RKSound* RKMusic::GetCurrentSound() const { return current ? g_kSoundManager.GetPlayingSound(currentID) : nullptr; }

// A sound at 0.3 under a music volume of 0.6 has level 0.5. With the music volume at 0 the level
// cannot be recovered, so it counts as full.
float RKMusic::GetLevel(const RKSound& sound) const { return volume > 0 ? sound.GetSettings().volume / volume : 1; }

// -- Changes ----------------------------------------------------------------------------------------------------------

// The end of the phrase that is heard. Without phrases the change comes at once and takes `otherwise` seconds.
RKMusic::Change RKMusic::GetNextChange(const RKSound& sound, float otherwise) const
{
    const float* phrase = phrases.Find(std::string_view(sound.GetSoundName()));
    if (!phrase || *phrase < 0)
        return {gameClock.gameTime, otherwise};
    if (*phrase == 0)
        return {gameClock.gameTime, 0};
    // With phrases of 8 seconds and 19 seconds played, the third phrase ends at 24: the change is
    // due in 5 seconds and lasts 8. At exactly 16 seconds it waits a whole phrase, as the end is
    // again 24.
    const float place = sound.GetPlayPositionSeconds();
    return {gameClock.gameTime + (std::floor(place / *phrase) + 1) * *phrase - place, *phrase};
}

void RKMusic::Schedule(float due, const Fade& fade)
{
    auto* event = NewEvent<RKMusicFadeEvent>(ET_MUSIC_FADE, nullptr, this, fade);
    changes.emplace_back(event);
    g_kTimerManager.SendAt(due, event);
}

// The result points into an event that `changes` holds, so copy what is needed before
// CancelChanges.
const RKMusic::Fade* RKMusic::FindComingPiece() const
{
    for (const RKMusicFadeEvent* change : changes)
        if (change && change->GetValue().targetVolume > 0)
            return &change->GetValue();
    return nullptr;
}

OptionalText RKMusic::GetWantedPiece() const
{
    if (isFanfare)
        return resumed.piece;
    if (const Fade* coming = FindComingPiece())
        return coming->piece;
    // A fade-out that waits with no fade-in beside it means silence is to come, as when StartMusic
    // got a piece that is not loaded.
    const bool isFadingOut = std::ranges::any_of(changes, [](const RKMusicFadeEvent* change) { return change; });
    return isFadingOut ? OptionalText() : current;
}

// The events stay with the timer manager; the invalid destination keeps them from reaching
// HandleFadeEvent when they come due.
void RKMusic::CancelChanges()
{
    for (const ObjRef<RKMusicFadeEvent>& change : changes)
        if (change)
            change->SetDestination(INVALID_DESTINATION);
    changes.clear();
}

bool RKMusic::StartMusic(const char* piece, bool looping)
{
    const bool isKnown = g_kSoundManager.GetSoundToPlay(piece);
    // A fanfare is not cut short: the request only replaces what follows it, to be played from the
    // beginning.
    if (isFanfare) {
        resumed.piece = piece;
        resumed.isLooping = looping;
        resumed.startPosition = 0;
        return isKnown;
    }
    // Comes before the test for the same piece, so that asking for the piece still heard also
    // calls off a switch away from it.
    CancelChanges();
    RKSound* sound = GetCurrentSound();
    if (sound && piece && current == piece) {
        sound->SetLooping(looping);
        return true;
    }
    Change change = {gameClock.gameTime, 0};
    if (sound) {
        constexpr float fade_without_phrase = 2; // seconds
        change = GetNextChange(*sound, fade_without_phrase);
        Schedule(change.due, {current, Fade().startVolume, 0, change.duration, 0, sound->GetSettings().isLooping});
    }
    // Both fades share due time and duration, so the levels add up to 1 throughout if the old
    // piece was at full level. With nothing to fade out, the new piece starts at full level.
    if (isKnown)
        Schedule(change.due, {piece, sound ? 0.0f : 1.0f, 1, change.duration, 0, looping});
    return isKnown;
}

void RKMusic::StopMusic()
{
    // Must come first: GetWantedPiece reads the waiting changes and the fanfare, which the next
    // two calls clear.
    current = GetWantedPiece(); // switching the music on again starts this one
    CancelChanges();
    EndFanfare();
    fades.clear();
    StopPieces();
    currentID = 0;
}

void RKMusic::StopPieces(const char* except)
{
    for (auto& [piece, phrase] : phrases)
        if (!except || piece != except)
            g_kSoundManager.StopSound(piece.c_str());
}

// -- Fanfares ---------------------------------------------------------------------------------------------------------

void RKMusic::PlayFanfare(const char* piece)
{
    if (!isEnabled || isFanfare || !g_kSoundManager.GetSoundToPlay(piece))
        return;
    // A piece that was about to come does so after the fanfare.
    const Fade* coming = FindComingPiece();
    const RKSound* sound = GetCurrentSound();
    // Full level from the start and no duration: the piece comes back with a cut.
    resumed = {nullptr, 1, 1, 0, 0, false};
    if (coming) {
        resumed.piece = coming->piece;
        resumed.isLooping = coming->isLooping;
    } else if (sound) {
        resumed.piece = current;
        resumed.isLooping = sound->GetSettings().isLooping;
        resumed.startPosition = sound->GetPlayPositionSeconds();
    }
    // Only now, since `coming` points into one of these events.
    CancelChanges();

    Change change = {gameClock.gameTime, 0};
    if (sound) {
        change = GetNextChange(*sound, 0);
        Schedule(change.due, {current, Fade().startVolume, 0, change.duration, 0, sound->GetSettings().isLooping});
    }
    Schedule(change.due, {piece, 0, 1, change.duration, 0, false});
    isFanfare = true;
    fanfare = piece;
}

void RKMusic::EndFanfare()
{
    isFanfare = false;
    fanfare = nullptr;
    resumed = {};
}

void RKMusic::MusicDone(RKEvent* event)
{
    const auto* naming = Cast<RKStringEvent>(event);
    // While the fanfare is still to come or sounds, the event belongs to an earlier one of the same name.
    const bool isOver = isFanfare && !FindComingPiece() && !GetCurrentSound();
    if (isOver && naming && fanfare && naming->GetValue().GetCString() == *fanfare) {
        const Fade next = resumed;
        EndFanfare();
        current = nullptr;
        if (next.piece)
            BeginFade(next);
    }
    CallNextHandler(event);
}

// -- Fades ------------------------------------------------------------------------------------------------------------

void RKMusic::HandleFadeEvent(RKEvent* event)
{
    auto* change = Cast<RKMusicFadeEvent>(event);
    if (!change)
        return;
    // Otherwise FindComingPiece would go on reporting a fade that has begun.
    std::erase(changes, ObjRef<RKMusicFadeEvent>(change));
    BeginFade(change->GetValue());
}

void RKMusic::BeginFade(const Fade& fade)
{
    const bool isComing = fade.targetVolume > 0;
    // A piece asked for again while it fades out still has its copy; that copy is taken up at its
    // present level, without a jump or a restart.
    RKSound* sound = fade.piece ? g_kSoundManager.GetPlayingSoundByName(fade.piece.Get()) : nullptr;
    float start = fade.startVolume;
    std::int32_t id = 0;
    if (sound) {
        start = GetLevel(*sound);
        sound->SetLooping(fade.isLooping);
        id = sound->GetPlayingID();
    } else if (isComing) {
        id = StartPiece(fade);
    }
    if (isComing) {
        current = fade.piece;
        currentID = id;
    } else if (id == currentID) {
        // Reached only if the fading piece is still the current one. A piece that has taken over
        // keeps its place, whichever of the two events came first.
        current = nullptr;
        currentID = 0;
    }
    if (!id)
        return;
    // One fade for a copy: two would set its volume against each other.
    std::erase_if(fades, [id](const RunningFade& other) { return other.id == id; });
    fades.push_back({id, fade.duration, fade.duration, start, fade.targetVolume});
}

std::int32_t RKMusic::StartPiece(const Fade& fade)
{
    RKSound* piece = g_kSoundManager.GetSound(fade.piece.Get());
    // Created before the checks, so that a failure is reported like an end. PlayAndNotify does the
    // same when no copy starts.
    auto* done = NewEvent<RKStringEvent>(ET_MUSIC_DONE, nullptr, this, RKString(fade.piece.Get()));
    if (!piece || !isEnabled) {
        g_kEventManager.AddEvent(done); // a fanfare that cannot play is over
        return 0;
    }
    piece->SetLooping(fade.isLooping);
    piece->SetVolume(fade.startVolume * volume);
    // The manager's sound has no source of its own and keeps this position for the copy; the
    // `false` below stops the copy from rewinding to the beginning.
    piece->SetPlayPositionSeconds(fade.startPosition);
    return piece->PlayAndNotify(done, false);
}

void RKMusic::Update()
{
    const float step = std::max(gameClock.gameTime - lastTime, 0.0f); // joining a match can set the clock back
    lastTime = gameClock.gameTime;
    for (RunningFade& fade : fades) {
        fade.left = std::max(fade.left - step, 0.0f);
        RKSound* sound = g_kSoundManager.GetPlayingSound(fade.id);
        if (!sound)
            continue;
        // With 2 of 8 seconds left the share is 0.25, so a fade from 0 to 1 stands at 0.75. A
        // duration of 0 gives the target at once.
        const float share = fade.duration > 0 ? fade.left / fade.duration : 0;
        sound->SetVolume(((1 - share) * fade.target + share * fade.start) * volume);
        if (fade.left <= 0 && fade.target <= 0)
            sound->Stop();
    }
    std::erase_if(fades, [](const RunningFade& fade) { return fade.left <= 0; });
    if (fades.empty() && current && !isFanfare)
        StopPieces(current.Get());
}

void RKMusic::SetVolume(float newVolume)
{
    RKSound* sound = GetCurrentSound();
    // Taken before the volume changes: 0.4 under 0.8 is level 0.5, which under a new volume of 0.6
    // becomes 0.3.
    const float level = sound ? GetLevel(*sound) : 1;
    volume = newVolume;
    if (sound)
        sound->SetVolume(level * volume);
}

void RKMusic::SetEnabled(bool on)
{
    if (isEnabled == on)
        return;
    // Set before StartMusic, as StartPiece refuses while it is false. A piece whose turn came
    // while the music was off has still become `current`, so it is the one that starts now.
    isEnabled = on;
    if (!on)
        StopMusic();
    else if (const OptionalText wanted = GetWantedPiece())
        StartMusic(wanted.Get());
}

// -- Events and saved games -------------------------------------------------------------------------------------------

ClassHandlers RKMusic::Handlers()
{
    return {
        On<&RKMusic::HandleFadeEvent>(ET_MUSIC_FADE, "RKMusic::HandleFadeEvent"),
        On<&RKMusic::MusicDone>(ET_MUSIC_DONE, "RKMusic::MusicDone"),
    };
}

// Unlike StopMusic, silences nothing and remembers no piece; the loaded pieces and the volume
// stay.
void RKMusic::Forget()
{
    CancelChanges();
    EndFanfare();
    fades.clear();
    current = nullptr;
    currentID = 0;
}

void RKMusic::Fields(Record& record)
{
    RKEventHandlerObject::Fields(record);
    record.TextOrNull(current);
    record.Values(currentID, volume, lastTime, isEnabled);
    record.List(
        fades, [&](RunningFade& fade) { record.Values(fade.id, fade.duration, fade.left, fade.start, fade.target); },
        20);
    record.Map(phrases, [&](float& phrase) { record.Values(phrase); });
    record.List(changes, [&](ObjRef<RKMusicFadeEvent>& change) { record.Ref(change); }, 4);
    record.Values(isFanfare);
    record.TextOrNull(fanfare);
    record.TextOrNull(resumed.piece);
    record.Values(resumed.startVolume, resumed.targetVolume, resumed.startPosition, resumed.isLooping);
}
