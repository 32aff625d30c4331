/*
 * Builds a spoken line as a sequence of sound, lip sync and subtitle, and looks after a sound that
 * was loaded just for it. Create loads the sound if necessary and notes its name in onDemandSound;
 * Completed deletes it once no other SpokenLine notes the same name. The live lines themselves
 * thus serve as the count of users.
 */
#include "bridge/crew/SpokenLine.h"

#include "app/campaign/Episode.h"
#include "app/campaign/Game.h"
#include "app/campaign/Mission.h"
#include "bridge/crew/CharacterClass.h"
#include "framework/CharacterCodes.h"
#include "framework/EventTypes.h"
#include "framework/actions/RKSoundAction.h"
#include "framework/objects/Record.h"
#include "framework/texts/RKConfigMapping.h"
#include "screens/SubtitleAction.h"
#include "screens/dialogs/HXMissionLog.h"
#include "sound/RKSoundManager.h"
#include "ui/text/RKParagraph.h"

#include <algorithm>

// The text of the line behind the speaker's name, if that is known. The window that shows it sets its wrap width.
static RKParagraph* NewLineParagraph(const SpokenLine::Request& request)
{
    constexpr std::uint32_t flags = RKParagraph::RKPF_READ_ONLY | RKParagraph::RKPF_WORD_WRAP;
    auto* paragraph = new RKParagraph(request.texts.GetString(request.key), 1, nullptr, nullptr, 0, flags);
    DatabaseRef holder;
    const RKLocalizationDatabase* names = holder.Load("data/RKL/Names.RKL");
    // Without a known name the text stands alone.
    if (!names || !request.speakerKey || !names->HasString(request.speakerKey))
        return paragraph;

    constexpr NiColorA nameColor{0.9f, 0.9f, 0, 1};
    auto* name = new RKParagraph(names->GetString(request.speakerKey), 1, &nameColor);
    name->AppendString(": ");
    // The name goes in at the start, so that it reads as name, colon, text.
    paragraph->MoveCursorToStart();
    paragraph->InsertChar(WC_CURSOR);
    paragraph->AddChild(name);
    return paragraph;
}

void SpokenLine::AddToMissionLog(const Request& request)
{
    if (HXMissionLog* log = HXMissionLog::GetMissionLog())
        log->AddLineObject(NewLineParagraph(request));
}

SpokenLine* SpokenLine::Create(const Request& request)
{
    // Asked before loading, because the answer decides below who has to delete the sound.
    const bool isLoaded = g_kSoundManager.GetSound(request.key);
    if (!isLoaded && !LoadSound(request))
        return nullptr;
    auto* line = new SpokenLine;
    // A sound that was already there is noted only if another line loaded it on demand. Otherwise
    // it belongs to somebody else and must survive this line.
    if (!isLoaded || IsNeeded(request.key))
        line->onDemandSound = request.key;

    constexpr std::int32_t flags = RKSAF_RESTART | RKSAF_VOICE | RKSAF_ALLOW_SOUND_TO_CONTINUE_PLAYING_WHEN_STOPPED;
    auto* sound = new RKSoundAction(request.key, flags, "bridge", request.volume);
    sound->SetPriority(1); // never evicted
    sound->SetSkippable(true);
    line->AddAction(sound);

    // Adds an action that ends with the sound: the sound's completion sends it
    // ET_ACTION_COMPLETED. Null is allowed, since a speaker without a face gives no lip sync.
    const auto accompany = [&](RKAction* action) {
        if (!action)
            return;
        sound->AddCompletedEvent(action->NewCommand(ET_ACTION_COMPLETED));
        line->AddAction(action);
    };
    if (request.speaker && request.movesLips)
        accompany(request.speaker->GetFace().NewLipSync(request.texts.GetFilename(request.key)));
    accompany(new SubtitleAction(NewLineParagraph(request), SubtitleAction::TIME_TO_READ));
    return line;
}

// The sound goes to whichever of game, episode and mission has the line's database, so it never outlives that.
bool SpokenLine::LoadSound(const Request& request)
{
    const Game* game = Game::GetCurrentGame();
    Episode* const episode = game ? game->GetCurrentEpisode() : nullptr;
    Mission* const mission = episode ? episode->GetCurrentMission() : nullptr;
    // Without a current mission nothing is loaded, not even a sound that would go to the game or
    // episode.
    if (!mission)
        return false;
    const RKLocalizationDatabase* texts = &request.texts;
    const std::int32_t flags = g_kConfigMapping.GetIntValue("Sound", "StreamVoices") ? RKSound::LS_STREAMED : 0;
    if (request.speaker && (texts == game->GetDatabase() || texts == request.speaker->GetDatabase()))
        game->LoadDatabaseSoundInGroup(texts, request.key, "LoadedOnDemand", flags);
    else if (texts == episode->GetDatabase())
        episode->LoadDatabaseSound(texts, request.key, flags);
    else
        mission->LoadDatabaseSound(texts, request.key, flags);
    // Success is judged by whether the sound manager now knows the sound.
    return g_kSoundManager.GetSound(request.key);
}

bool SpokenLine::IsNeeded(std::string_view sound)
{
    // Lines that have not started count too, so a sound stays loaded for one that still waits.
    return std::ranges::any_of(GetAllObjects<SpokenLine>(),
                               [sound](const SpokenLine* line) { return line->onDemandSound == sound; });
}

void SpokenLine::Completed()
{
    // The name is moved out first for two reasons: the member is gone after the base call, and
    // this line must not count as a user. If two lines share a sound, the first to end leaves it
    // and the second deletes it.
    const std::string sound = std::exchange(onDemandSound, {});
    RKSequence::Completed(); // deletes this
    if (!sound.empty() && !IsNeeded(sound))
        g_kSoundManager.DeleteSound(sound.c_str());
}

void SpokenLine::Fields(Record& record)
{
    RKSequence::Fields(record);
    // Saved so that a restored line still knows which sound to delete at its end.
    record.Text(onDemandSound);
}
