#pragma once

#include "framework/actions/RKSequence.h"

#include <string>

class CharacterClass;
class RKLocalizationDatabase;
class RKString;

// One line of speech: its sound, its lip sync and its subtitle, which start together and end with the sound.
//
// A sound that is not loaded yet is loaded on demand, and deleted when the last line that needs it has ended, whether
// that was spoken or skipped.
class SpokenLine : public RKSequence {
    RK_CLASS(SpokenLine, RKSequence, 33200, Creatable{})
    using RKSequence::RKSequence;

    struct Request {
        const RKLocalizationDatabase& texts;
        const char* key;         // of text and sound file, and the name of the sound
        CharacterClass* speaker; // null for a voice from outside
        const char* speakerKey;  // in the database of names; may be null
        bool movesLips;
        float volume;
    };
    static SpokenLine* Create(const Request& request); // null if the sound cannot be loaded
    static void AddToMissionLog(const Request& request);

    void Completed() override;
    void Fields(Record& record) override;

private:
    static bool LoadSound(const Request& request);
    static bool IsNeeded(std::string_view sound);

    std::string onDemandSound; // empty if the sound belongs to somebody else
};
