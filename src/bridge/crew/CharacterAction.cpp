/*
 * Carries out one order to a character as a step of a sequence. Play sorts the orders into spoken
 * lines, orders that report back through a completion event, and instant ones. A result of true
 * means that the event will arrive later; on false, Play completes the action itself, so exactly
 * one side must do it. Since an order can run scripts that delete this action, Play and Skip check
 * a reference to themselves before going on. The class also converts folders of lip-sync markers
 * and saves its orders.
 */
#include "bridge/crew/CharacterAction.h"

#include "app/VeldanApp.h"
#include "bridge/crew/CharacterClass.h"
#include "bridge/crew/SpokenLine.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/events/RKTimerManager.h"
#include "framework/objects/Record.h"
#include "platform/Format.h"
#include "platform/files/Folder.h"
#include "world/sets/SetManager.h"

#include <algorithm>

CharacterAction::CharacterAction(CharacterClass* character_, CharacterActionType type_, const char* detail_,
                                 const char* secondText_, std::int32_t value_, RKLocalizationDatabase* texts,
                                 std::int32_t priority_, std::int32_t subPriority_)
    : character(character_), type(type_), detail(detail_), secondText(secondText_), value(value_), priority(priority_),
      subPriority(subPriority_)
{
    // With neither a database nor a character this stays empty, and FindCharacterByName may fill
    // it when the action plays.
    database.Share(texts || !character ? texts : character->GetDatabase());
}

void CharacterAction::UseNameAndSetInsteadOfObject(const char* objectName, const char* inSet)
{
    if (!objectName || !inSet)
        return;
    characterName = objectName;
    setName = inSet;
}

void CharacterAction::FindCharacterByName()
{
    const SetClass* set = characterName && setName ? g_kSetManager.GetSet(*setName) : nullptr;
    CharacterClass* const found = set ? CharacterClass::GetObject(set, characterName.Get()) : nullptr;
    // A failed lookup keeps the character that was set before, if there is one.
    if (!found)
        return;
    character = found;
    // A database given explicitly wins over that of the character found.
    if (!database.Get())
        database.Share(found->GetDatabase());
}

// -- Playing ----------------------------------------------------------------------------------------------------------

void CharacterAction::Play()
{
    RKAction::Play();
    if (const VeldanApp* app = VeldanApp::GetApp(); app && app->IsPaused()) {
        // The action has neither started its order nor completed; it asks to be played again just
        // after the present game time.
        g_kTimerManager.SendAt(gameClock.gameTime + 0.001f, NewCommand(ET_SEQUENCE_PLAY_ACTION));
        return;
    }
    FindCharacterByName();
    const ObjRef<CharacterAction> self = this; // orders run scripts, which may end this action
    const ObjectInUse inUse(character);
    const EventRef done = NewCommand(ET_ACTION_COMPLETED);
    const bool isLine = type == AT_SPEAK_LINE || type == AT_SPEAK_LINE_NO_FLAP_LIPS;
    // Lines go first because they need no character. Any other order without one counts as
    // complete, so the sequence isn't held up.
    const bool waits = isLine ? Speak(done) : character && GiveOrder(*character, done);
    if (self && !waits)
        Completed();
}

void CharacterAction::Skip()
{
    // Skipping the line may send its completion event and so end this action; the reference is
    // tested before the base class is called.
    const ObjRef<CharacterAction> self = this;
    if (spokenLine)
        spokenLine->Skip();
    if (self)
        RKAction::Skip();
}

bool CharacterAction::GiveOrder(CharacterClass& actor, RKEvent* done)
{
    // The order may delete this action along with its texts, so the character gets pointers into
    // local copies that last until the call returns.
    const OptionalText ownCopy = detail, turnTo = secondText;
    const char* const what = ownCopy.Get();
    switch (type) {
    case AT_MOVE: return actor.MoveTo(what, done);
    case AT_TURN: return actor.TurnTowards(what, done);
    case AT_GLANCE_AT: return actor.GlanceAt(what, done);
    case AT_GLANCE_AWAY: return actor.GlanceAway(done);
    case AT_DEFAULT:
    case AT_BREATHE: return actor.Breathe(done);
    case AT_PLAY_ANIMATION: return actor.PlayAnimation(what, value == 0 ? 1 : 0, done);
    case AT_PLAY_ANIMATION_FILE: return actor.PlayAnimationFile(what, value == 0, done);
    case AT_SAY_LINE:
    case AT_SAY_LINE_AFTER_TURN:
        return actor.SayLine(database.Get(), what, turnTo.Get(), value != 0, priority, subPriority,
                             type == AT_SAY_LINE_AFTER_TURN, done);
    // No completion event is passed on here, so the caller has to complete the action.
    default: GiveInstantOrder(actor, what); return false;
    }
}

void CharacterAction::GiveInstantOrder(CharacterClass& actor, const char* what)
{
    switch (type) {
    case AT_SET_LOCATION: actor.SetLocation(what); break;
    case AT_SET_LOCATION_NAME: actor.SetLocationName(what); break;
    // This is the same turn as AT_TURN but without the event: the sequence goes on while the
    // character may still be turning.
    case AT_TURN_NOW: actor.TurnTowards(what); break;
    case AT_TURN_BACK:
    case AT_TURN_BACK_NOW: actor.TurnBack(); break;
    case AT_FORCE_BREATHE: actor.ForceBreathe(); break;
    case AT_LOOK_AT_ME: {
        // The delay belongs to a separate sequence. This action completes at once, so the steps
        // after it don't wait for the half second.
        auto* later = new RKSequence;
        later->AddAction(new CharacterAction(&actor, AT_LOOK_AT_ME_NOW), nullptr, 0.5f);
        later->Play();
        break;
    }
    case AT_LOOK_AT_ME_NOW: actor.LookAtMe(); break;
    case AT_WATCH_ME: actor.StartCameraWatch(); break;
    case AT_STOP_WATCHING_ME: actor.StopCameraWatch(); break;
    case AT_MENU_UP:
    case AT_MENU_DOWN:
        // Asking for the state that the menu is already in does nothing.
        if (actor.IsMenuUp() != (type == AT_MENU_UP))
            type == AT_MENU_UP ? actor.MenuUp() : actor.MenuDown();
        break;
    case AT_SET_AUDIO_MODE: actor.SetAudioMode(priority); break;
    case AT_ENABLE_RANDOM_ANIMATIONS: actor.SetRandomAnimationEnabled(true); break;
    case AT_DISABLE_RANDOM_ANIMATIONS: actor.SetRandomAnimationEnabled(false); break;
    case AT_BECOME_ACTIVE: actor.SetActive(true); break;
    case AT_BECOME_INACTIVE: actor.SetActive(false); break;
    case AT_ENABLE_MENU: actor.SetMenuEnabled(true); break;
    case AT_DISABLE_MENU: actor.SetMenuEnabled(false); break;
    case AT_ENABLE_INITIATIVE: actor.SetInitiative(true); break;
    case AT_DISABLE_INITIATIVE: actor.SetInitiative(false); break;
    case AT_SET_STATUS:
        // The detail is a key here, not the status text itself. Without a database or a key the
        // status stays as it was.
        if (const RKLocalizationDatabase* texts = database.Get(); texts && what)
            actor.SetStatus(texts->GetString(what));
        break;
    default: break;
    }
}

bool CharacterAction::Speak(RKEvent* done)
{
    const RKLocalizationDatabase* texts = database.Get();
    const char* soundFile = texts && detail ? texts->GetFilename(*detail) : nullptr;
    const float volume = CharacterClass::GetVolumeForLineType(priority);
    // A line without a sound file or with no volume is complete at once, and doesn't reach the
    // mission log either.
    if (!soundFile || !*soundFile || !(volume > 0))
        return false;

    const SpokenLine::Request request{.texts = *texts,
                                      .key = detail.Get(),
                                      .speaker = character,
                                      .speakerKey = character ? character->GetCharacterName() : secondText.Get(),
                                      .movesLips = type == AT_SPEAK_LINE,
                                      .volume = volume};
    // This must come before the test for skipped lines and muted characters, or critical lines
    // dropped there would be missing from the log.
    if (priority == CSP_MISSION_CRITICAL)
        SpokenLine::AddToMissionLog(request);
    if (skipAllLines || (character && character->GetAudioMode() == CharacterClass::CAM_MUTE))
        return false;
    SpokenLine* const line = SpokenLine::Create(request);
    if (!line)
        return false;
    // The event and the reference are set before the line is queued or played, so its end can't be
    // missed and Skip can reach it while it waits its turn.
    line->AddCompletedEvent(done);
    spokenLine = line;
    // A character's lines go through its queue, ordered by the two priorities; a line without a
    // character plays immediately.
    character ? character->AddSoundToQueue(line, priority, subPriority) : line->Play();
    return true;
}

// -- Lip-sync files ---------------------------------------------------------------------------------------------------

void CharacterAction::ConvertFolderLWVs(const char* folder)
{
    if (!folder)
        return;
    // Whole names come before their parts, and "part2" before "part10".
    std::vector<std::string> files = ListFolder(folder, "*.lwv").files;
    std::ranges::stable_sort(files, {}, &std::string::size);
    for (const std::string& file : files) {
        const std::string name = file.substr(0, file.rfind('.'));
        // Everything after the last blank is taken as a part label, whatever it says. "Hail
        // part2.lwv" continues "Hail.LIP", while "Hail.lwv" has no blank, keeps its whole name and
        // starts that file. The name of a whole line must therefore contain no blank.
        const std::size_t blank = name.rfind(' ');
        const std::string from = Format("%s/%s", folder, file.c_str());
        const std::string to = Format("%s/%s.LIP", folder, name.substr(0, blank).c_str());
        RKPhonemeGenerator::ConvertMarkerFile(from.c_str(), to.c_str(), phonemeTable, blank != std::string::npos);
    }
}

// -- Saved games ------------------------------------------------------------------------------------------------------

const char* CharacterAction::GetDescription() const
{
#define DESCRIPTION(name, description) description,
    // The enum is built from the same list, so the numbers match the positions: AT_MOVE is 2, and
    // entry 2 is "Move".
    static constexpr const char* descriptions[] = {CHARACTER_ACTION_TYPES(DESCRIPTION)};
#undef DESCRIPTION
    // The type may come unchecked from a saved game. The cast makes a negative number huge, so
    // this one test catches both ends.
    return static_cast<std::size_t>(type) < std::size(descriptions) ? descriptions[type] : "";
}

void CharacterAction::Fields(Record& record)
{
    // Saving and loading share this sequence of calls, so reordering them or inserting a field
    // changes the format of saved games.
    RKAction::Fields(record);
    record.Ref(character);
    record.Values(type);
    database.Fields(record);
    record.TextOrNull(detail);
    record.TextOrNull(secondText);
    record.Values(value, priority, subPriority);
    record.TextOrNull(characterName);
    record.TextOrNull(setName);
    // Saving the reference lets Skip still reach a line that was playing or waiting when the game
    // was saved.
    record.Ref(spokenLine);

    const auto started = static_cast<double>(startTime);
    if (record.IsSaving())
        DebugLog(Format("Saving CharacterAction %s on %s ID %d with start time %f\n", GetDescription(),
                        character && character->GetName() ? character->GetName() : "Unknown", GetObjID(), started));
    if (record.IsLoading())
        DebugLog(
            Format("Loaded CharacterAction %s on ID %d with start time %f\n", GetDescription(), GetObjID(), started));
}
