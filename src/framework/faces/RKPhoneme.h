#pragma once

#include "engine/objects/NiRTTI.h"

#include <string>
#include <vector>

class Record;

// What a face does for one sound of speech, or for one stage of a blink: an image on one target, an animation on
// another.
class RKPhoneme {
public:
    static constexpr NiRTTI ms_RTTI{"RKPhoneme"};

    struct Part {
        std::string target; // of the face
        std::string value;  // the image or animation
        float start = 0;    // seconds after the phoneme's
        float duration = -1;
    };

    // Nothing for null. The phoneme lasts at least until its last part starts.
    void AddPart(const char* target, const char* value, float start = 0, float partDuration = -1);
    const std::vector<Part>& GetParts() const { return parts; }

    RKPhoneme Clone() const; // without a duration that was set

    void Fields(Record& record);

    float duration = 0; // seconds

private:
    std::vector<Part> parts;
};
