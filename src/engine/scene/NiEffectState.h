#pragma once

#include <vector>

class NiLight;

// The lights that reach an object, as `NiAVObject::UpdateEffects` found them: those attached nearest to it first, each
// once. Shared by everything that the same lights reach. A light that is destroyed leaves the list by itself.
class NiEffectState {
public:
    explicit NiEffectState(std::vector<NiLight*> lights_);
    ~NiEffectState();
    NiEffectState(const NiEffectState&) = delete;
    NiEffectState& operator=(const NiEffectState&) = delete;

    const std::vector<NiLight*>& GetLights() const { return lights; }

    void IncRefCount() { ++refCount; }
    void DecRefCount()
    {
        if (--refCount == 0)
            delete this;
    }

private:
    friend class NiLight;
    std::vector<NiLight*> lights;
    int refCount = 0;
};
