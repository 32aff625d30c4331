/*
 * Keeps a character's lines in three lists, one per rank, and plays them one at a time. AddLine
 * only files a line; Update starts it once nothing else plays. StartNextLine attaches a done event
 * that leads back to Update, so a finished line brings on the next.
 */
#include "bridge/crew/CharacterSpeakingQueue.h"

#include "bridge/crew/CharacterClass.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/objects/Record.h"

#include <algorithm>

ClassHandlers CharacterSpeakingQueue::Handlers()
{
    return {On<&CharacterSpeakingQueue::SoundDoneHandler>(ET_CHARACTER_SOUND_DONE,
                                                          "CharacterSpeakingQueue::SoundDoneHandler")};
}

// The other constructor delegates here, so each queue is listed once. The destructor must take it
// out again, or IsAnySpeaking would follow a dangling pointer.
CharacterSpeakingQueue::CharacterSpeakingQueue(std::int32_t id) : RKEventHandlerObject(id) { all.push_back(this); }
CharacterSpeakingQueue::CharacterSpeakingQueue(CharacterClass* speaker_) : CharacterSpeakingQueue()
{
    speaker = speaker_;
}

CharacterSpeakingQueue::~CharacterSpeakingQueue()
{
    Clear();
    std::erase(all, this);
}

std::size_t CharacterSpeakingQueue::RankOf(std::int32_t priority)
{
    return static_cast<std::size_t>(priority == CSP_MISSION_CRITICAL || priority == CSP_NORMAL ? priority
                                                                                               : CSP_SPONTANEOUS);
}

bool CharacterSpeakingQueue::IsReadyToSpeak() const
{
    return !currentLine && !std::ranges::all_of(waiting, &std::vector<Line>::empty);
}

bool CharacterSpeakingQueue::IsAnySpeaking() { return std::ranges::any_of(all, &CharacterSpeakingQueue::IsSpeaking); }

void CharacterSpeakingQueue::AddLine(RKAction& line, std::int32_t priority, std::int32_t subPriority)
{
    const std::size_t rank = RankOf(priority);
    if (rank == CSP_SPONTANEOUS && (IsSpeaking() || IsReadyToSpeak()))
        return line.Completed();
    // A spontaneous line gets this far only when nothing waits, so the remarks taken out here are
    // always older ones that a more urgent line displaces.
    std::vector<Line> remarks = std::exchange(waiting[CSP_SPONTANEOUS], {});
    waiting[rank].push_back({&line, subPriority});
    Skip(remarks); // last, for a scene that goes on may delete the speaker
}

// The queue looks at its line and does not rely on the done event: a line that is aborted sends none, and the event of
// an earlier line may arrive while the next one plays.
void CharacterSpeakingQueue::Update()
{
    if (currentLine.IsGone()) {
        currentLine = nullptr;
        if (speaker)
            speaker->GetFace().CloseMouth();
    }
    if (IsReadyToSpeak())
        StartNextLine();
}

void CharacterSpeakingQueue::StartNextLine()
{
    // Needs at least one waiting line, which Update checks through IsReadyToSpeak. Within a rank
    // the oldest line goes first; subPriority has no say.
    std::vector<Line>& lines = *std::ranges::find_if_not(waiting, &std::vector<Line>::empty);
    RKAction* const line = lines.front().action;
    lines.erase(lines.begin());
    // A reference that no longer yields an action uses up this call, and the next line waits for
    // another Update.
    if (!line)
        return;
    currentLine = line;
    lastStartTime = gameClock.gameTime;
    line->AddCompletedEvent(NewEvent(ET_CHARACTER_SOUND_DONE, nullptr, this));
    line->Play();
}

void CharacterSpeakingQueue::Skip(std::vector<Line>& lines)
{
    // The list is emptied before the first skip, so code that a skip sets off cannot find the same
    // lines again.
    for (const Line& line : std::exchange(lines, {}))
        if (line.action)
            line.action->Skip();
}

void CharacterSpeakingQueue::Clear()
{
    // Waiting lines go first, so that the end of the current one finds none of them left to start.
    for (std::vector<Line>& lines : waiting)
        Skip(lines);
    if (currentLine)
        currentLine->Skip();
}

void CharacterSpeakingQueue::Fields(Record& record)
{
    RKEventHandlerObject::Fields(record);
    record.RefOrGone(currentLine);
    for (std::vector<Line>& lines : waiting)
        record.List(lines, [&record](Line& line) { record.Values(line.subPriority), record.Ref(line.action); }, 8);
    record.Ref(speaker);
    record.Values(lastStartTime);
}
