#pragma once

#include "engine/math/NiPoint3.h"

#include <cstdint>

class NiAVObject;

// What sets ask of the sound manager, which sets itself here at start-up; until then there is silence. Each set has a
// region of sounds under its own name.
class SetSounds {
public:
    enum Filter { FILTER_NONE, FILTER_MUTE, FILTER_MUFFLE }; // as scripts number them

    virtual ~SetSounds() = default;

    virtual void OpenRegion(const char* /*set*/) {}
    virtual void CloseRegion(const char* /*set*/) {}
    virtual void SetFilter(const char* /*set*/, Filter) {}
    virtual void PlaceListener(const char* /*set*/, const NiPoint3& /*place*/, const NiPoint3& /*forward*/,
                               const NiPoint3& /*up*/)
    {
    }

    struct EngineSound {
        const char* set;
        const char* sound;
        NiAVObject* node; // it follows it
        float minimumDistance, maximumDistance;
    };
    virtual std::int32_t StartEngineSound(const EngineSound&) { return 0; } // a handle; 0 when there is no such sound
    virtual void StopEngineSound(std::int32_t /*handle*/) {} // nothing when it plays no more

    static SetSounds& Get() { return *current; }
    static void Set(SetSounds* sounds) { current = sounds ? sounds : &silence; } // null: as at the start

private:
    static SetSounds silence;
    static SetSounds* current;
};
