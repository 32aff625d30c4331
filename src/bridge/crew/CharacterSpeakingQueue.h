#pragma once

#include "framework/actions/RKAction.h"
#include "framework/events/RKEventHandlerObject.h"

#include <array>

class CharacterClass;

// The lines that one speaker has to say. Each character has a queue, and the radio has the bridge's.
//
// All queues share one rule, so nobody talks over anybody else. When there is silence, the most urgent of all waiting
// lines begins, and among equals the oldest:
// - CSP_MISSION_CRITICAL, for what the player must hear, waits as long as it takes.
// - CSP_NORMAL, for the answer to an order, is skipped when it has waited for LONGEST_WAIT.
// - CSP_SPONTANEOUS, for remarks, never waits: such a line ends unspoken if anybody speaks or is about to, and is
//   skipped if another line arrives before it has started.
class CharacterSpeakingQueue : public RKEventHandlerObject {
    RK_CLASS(CharacterSpeakingQueue, RKEventHandlerObject, CT_CHARACTER_SPEAKING_QUEUE, Creatable{}, OwnHandlers{})

    static constexpr float LONGEST_WAIT = 6; // seconds of game time

    explicit CharacterSpeakingQueue(std::int32_t id = 0);
    explicit CharacterSpeakingQueue(CharacterClass* speaker_);
    ~CharacterSpeakingQueue() override;

    // A priority as an index from 0 to 2. One that does not exist counts as spontaneous.
    static std::size_t RankOf(std::int32_t priority);

    void AddLine(RKAction& line, std::int32_t priority, std::int32_t subPriority);
    void Update(); // each frame
    void Clear();  // skips all lines

    bool IsSpeaking() const { return currentLine; }
    bool IsReadyToSpeak() const;
    static bool IsAnySpeaking(); // or about to, with the next update
    float GetLastStartTime() const { return lastStartTime; }

    void Fields(Record& record) override;
    static ClassHandlers Handlers();

private:
    struct Line {
        ObjRef<RKAction> action;
        std::int32_t subPriority = 0; // only stored
        float since = 0;              // game time at which it was added
    };

    static void Skip(std::vector<Line>& lines);
    static CharacterSpeakingQueue* FindNextSpeaker(); // null while anybody speaks
    bool GoesBefore(const CharacterSpeakingQueue& other) const;
    void SkipOldAnswers();
    void StartNextLine();
    void SoundDoneHandler(RKEvent*) { Update(); }

    static inline std::vector<CharacterSpeakingQueue*> all;

    ObjRef<CharacterClass> speaker;
    std::array<std::vector<Line>, 3> waiting; // by rank
    ObjRef<RKAction> currentLine;             // gone, not none, from its end until the next update
    float lastStartTime = 0;                  // game time
};
