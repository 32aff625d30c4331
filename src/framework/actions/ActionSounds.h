#pragma once

#include "engine/scene/NiAVObject.h"

#include <cstdint>
#include <optional>

class RKEvent;

// The interface through which sound actions reach the sound manager, which installs itself at start-up. Until then no
// sound exists.
class ActionSounds {
public:
    struct Request {
        const char* name = nullptr;
        const char* region = nullptr; // null: none; one that does not exist is none too
        float volume = 1;
        std::optional<float> priority;
        NiAVObject* node = nullptr; // the sound follows it
        bool isLooping = false;
        bool isVoice = false;
        bool restart = false;    // from its beginning
        bool stopOthers = false; // first those of the same name that play
    };

    virtual ~ActionSounds() = default;

    // For who is about to play the sound: a missing one is named in the debug output.
    virtual bool Has(const char* /*name*/) const { return false; }
    // Sends the event when the sound has ended or was stopped. Returns a handle, or 0 if the sound cannot play; the
    // event is then not sent.
    virtual std::int32_t Play(const Request&, RKEvent* /*endEvent*/) { return 0; }
    // Do nothing for a sound that has ended.
    virtual void Seek(std::int32_t /*handle*/, float /*seconds*/) {}
    virtual void Stop(std::int32_t /*handle*/) {}         // sends the end event
    virtual void DropEndEvent(std::int32_t /*handle*/) {} // nothing is sent any more
    virtual bool IsPlaying(std::int32_t /*handle*/) const { return false; }

    static ActionSounds& Get() { return *current; }
    static void Set(ActionSounds* sounds) { current = sounds ? sounds : &silence; } // null: as at the start

private:
    static ActionSounds silence;
    static ActionSounds* current;
};
