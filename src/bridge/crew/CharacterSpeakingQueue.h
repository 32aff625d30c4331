#pragma once

#include "framework/actions/RKAction.h"
#include "framework/events/RKEventHandlerObject.h"

#include <array>

class CharacterClass;

// The lines that one character has to speak. They play one at a time, the most urgent first: CSP_MISSION_CRITICAL, then
// CSP_NORMAL, then CSP_SPONTANEOUS.
//
// A spontaneous line is not worth waiting for: it is completed unspoken if the character is busy, and skipped if
// another line arrives before it has started.
class CharacterSpeakingQueue : public RKEventHandlerObject {
    RK_CLASS(CharacterSpeakingQueue, RKEventHandlerObject, CT_CHARACTER_SPEAKING_QUEUE, Creatable{}, OwnHandlers{})

    explicit CharacterSpeakingQueue(std::int32_t id = 0);
    explicit CharacterSpeakingQueue(CharacterClass* speaker_);
    ~CharacterSpeakingQueue() override;

    // A priority as an index from 0 to 2. One that does not exist counts as spontaneous.
    static std::size_t RankOf(std::int32_t priority);

    void AddLine(RKAction& line, std::int32_t priority, std::int32_t subPriority);
    void Update(); // starts the next line if none plays
    void Clear();  // skips them all

    bool IsSpeaking() const { return currentLine; }
    bool IsReadyToSpeak() const;
    static bool IsAnySpeaking();
    float GetLastStartTime() const { return lastStartTime; }

    void Fields(Record& record) override;
    static ClassHandlers Handlers();

private:
    struct Line {
        ObjRef<RKAction> action;
        std::int32_t subPriority = 0; // only stored
    };

    static void Skip(std::vector<Line>& lines);
    void StartNextLine();
    void SoundDoneHandler(RKEvent*) { Update(); }

    static inline std::vector<const CharacterSpeakingQueue*> all;

    ObjRef<CharacterClass> speaker;
    std::array<std::vector<Line>, 3> waiting; // by rank
    ObjRef<RKAction> currentLine;             // gone, not none, from its end until the next update
    float lastStartTime = 0;                  // game time
};
