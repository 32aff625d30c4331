#pragma once

#include "engine/objects/NiExtraData.h"

#include <string>
#include <string_view>
#include <vector>

class NiTimeController;

// What scene objects and render properties have in common: a name, a chain of controllers and a list of extra data.
//
// The chain owns its controllers. They enter and leave it by `NiTimeController::SetTarget`, even during a traversal, so
// a loop that may change it iterates over a copy.
class NiAnimatable : public NiObject {
    NI_CLASS(NiAnimatable, NiObject)

    NiAnimatable();
    ~NiAnimatable() override;

    const std::string& GetName() const { return name; }
    void SetName(std::string_view name_) { name = name_; }

    const std::vector<NiPointer<NiTimeController>>& GetControllers() const { return controllers; }
    // The first controller of the chain that is a T, or null.
    template <class T> T* FindController() const { return static_cast<T*>(FindController(T::ms_RTTI)); }
    NiTimeController* FindController(const NiRTTI& type) const;
    void MoveToFront(NiTimeController& controller); // nothing when it is not in this chain

    // Extra data is searched by its exact type; what was added last is found first.
    void AddExtraData(NiExtraData* data);
    void RemoveExtraData(NiExtraData* data);
    template <class T> T* FindExtraData() const { return static_cast<T*>(FindExtraData(T::ms_RTTI)); }
    NiExtraData* FindExtraData(const NiRTTI& type) const;
    const std::vector<NiPointer<NiExtraData>>& GetExtraData() const { return extraData; } // in the order of adding

    // A controller has started: updates must no longer skip this object.
    virtual void WakeUp() = 0;

    void Fields(NiStream& stream) override;

protected:
    // Runs the active controllers in the chain's order, each once for each time; true when one is active.
    bool RunControllers(float time);

    void CopyMembers(const NiAnimatable& original, NiCloneMap& copies);

private:
    friend class NiTimeController;
    void Own(NiTimeController& controller);

    std::string name;
    std::vector<NiPointer<NiTimeController>> controllers;
    std::vector<NiPointer<NiExtraData>> extraData;
};
