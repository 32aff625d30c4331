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

bool CharacterSpeakingQueue::IsAnySpeaking()
{
    return std::ranges::any_of(all, [](const auto* queue) { return queue->IsSpeaking() || queue->IsReadyToSpeak(); });
}

void CharacterSpeakingQueue::AddLine(RKAction& line, std::int32_t priority, std::int32_t subPriority)
{
    const std::size_t rank = RankOf(priority);
    if (rank == CSP_SPONTANEOUS && IsAnySpeaking())
        return line.Completed();
    const ObjRef<CharacterSpeakingQueue> self = this; // a skipped line may be a step of a scene that goes on at once
    const Line added{&line, subPriority, gameClock.gameTime};
    const std::vector<ObjRef<CharacterSpeakingQueue>> queues(all.begin(), all.end());
    for (const ObjRef<CharacterSpeakingQueue>& queue : queues)
        if (queue)
            Skip(queue->waiting[CSP_SPONTANEOUS]);
    if (self)
        waiting[rank].push_back(added);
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
    SkipOldAnswers();
    // Any queue starts the next line, so nobody waits for a speaker who is not updated.
    if (CharacterSpeakingQueue* next = FindNextSpeaker())
        next->StartNextLine();
}

CharacterSpeakingQueue* CharacterSpeakingQueue::FindNextSpeaker()
{
    CharacterSpeakingQueue* next = nullptr;
    for (CharacterSpeakingQueue* queue : all) {
        if (queue->IsSpeaking())
            return nullptr;
        if (queue->IsReadyToSpeak() && (!next || queue->GoesBefore(*next)))
            next = queue;
    }
    return next;
}

// For queues with waiting lines.
bool CharacterSpeakingQueue::GoesBefore(const CharacterSpeakingQueue& other) const
{
    const auto order = [](const CharacterSpeakingQueue& queue) {
        const auto first = std::ranges::find_if_not(queue.waiting, &std::vector<Line>::empty);
        return std::pair(first - queue.waiting.begin(), first->front().since);
    };
    return order(*this) < order(other);
}

void CharacterSpeakingQueue::SkipOldAnswers()
{
    std::vector<Line>& answers = waiting[CSP_NORMAL];
    const auto fresh =
        std::ranges::find_if(answers, [](const Line& line) { return line.since + LONGEST_WAIT >= gameClock.gameTime; });
    std::vector<Line> old(answers.begin(), fresh);
    answers.erase(answers.begin(), fresh);
    Skip(old);
}

void CharacterSpeakingQueue::StartNextLine()
{
    std::vector<Line>& lines = *std::ranges::find_if_not(waiting, &std::vector<Line>::empty);
    RKAction* const line = lines.front().action;
    lines.erase(lines.begin());
    if (!line)
        return;
    currentLine = line;
    lastStartTime = gameClock.gameTime;
    line->AddCompletedEvent(NewEvent(ET_CHARACTER_SOUND_DONE, nullptr, this));
    line->Play();
}

void CharacterSpeakingQueue::Skip(std::vector<Line>& lines)
{
    for (const Line& line : std::exchange(lines, {}))
        if (line.action)
            line.action->Skip();
}

void CharacterSpeakingQueue::Clear()
{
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
        record.List(
            lines, [&record](Line& line) { record.Values(line.subPriority, line.since), record.Ref(line.action); }, 12);
    record.Ref(speaker);
    record.Values(lastStartTime);
}
