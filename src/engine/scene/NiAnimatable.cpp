/*
 * Runs the controllers attached to an object and keeps its extra data. Loading and cloning both
 * bring controllers in through `Own`, which sets the target along with the chain entry and wakes
 * the object if the controller is active. `RunControllers` walks the chain by index and starts
 * over when a controller has altered it.
 */
#include "engine/scene/NiAnimatable.h"

#include "engine/animation/NiTimeController.h"
#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"

#include <algorithm>

NiAnimatable::NiAnimatable() = default;

NiAnimatable::~NiAnimatable()
{
    // A controller that is held elsewhere can outlive the chain and must not keep a target that is
    // gone.
    for (const auto& controller : controllers)
        if (controller->target == this)
            controller->target = nullptr;
}

NiTimeController* NiAnimatable::FindController(const NiRTTI& type) const
{
    for (const auto& controller : controllers)
        if (controller->IsKindOf(type))
            return controller;
    return nullptr;
}

void NiAnimatable::MoveToFront(NiTimeController& controller)
{
    const auto it = std::find(controllers.begin(), controllers.end(), &controller);
    // The others keep their order: moving C in A, B, C gives C, A, B.
    if (it != controllers.end())
        std::rotate(controllers.begin(), it, it + 1);
}

void NiAnimatable::Own(NiTimeController& controller)
{
    controllers.emplace_back(&controller);
    controller.target = this;
    if (controller.IsActive())
        WakeUp();
}

void NiAnimatable::AddExtraData(NiExtraData* data)
{
    if (data)
        extraData.emplace_back(data);
}

void NiAnimatable::RemoveExtraData(NiExtraData* data)
{
    const auto it = std::find(extraData.begin(), extraData.end(), data);
    if (it != extraData.end())
        extraData.erase(it);
}

NiExtraData* NiAnimatable::FindExtraData(const NiRTTI& type) const
{
    for (auto it = extraData.rbegin(); it != extraData.rend(); ++it)
        if ((*it)->IsExactKindOf(type))
            return *it;
    return nullptr;
}

bool NiAnimatable::RunControllers(float time)
{
    bool active = false;
    for (std::size_t i = 0; i < controllers.size();) {
        // Holds a reference, since the update may drop the controller from the chain.
        const NiPointer<NiTimeController> controller = controllers[i];
        if (controller->IsActive() && time != 0 && controller->runTime != time) {
            // Stamped before the update, so that a restarted walk does not run it again.
            controller->runTime = time;
            controller->Update(time);
        }
        if (i < controllers.size() && controllers[i] == controller) {
            active |= controller->IsActive();
            ++i;
        } else { // it has changed the chain: begin again, for what has run does not run twice
            // If B of A, B, C removes itself, C now stands at index 1. From 0 again, A is only
            // asked whether it is active, then C runs.
            active = false;
            i = 0;
        }
    }
    return active;
}

void NiAnimatable::Fields(NiStream& stream)
{
    NiObject::Fields(stream);
    stream.Text(name);
    stream.Links(extraData);
    std::vector<NiPointer<NiTimeController>> chain = controllers;
    stream.Links(chain);
    if (!stream.IsLoading())
        return;
    for (const auto& data : extraData)
        stream.Check(data, "extra data is missing");
    for (const auto& controller : chain) {
        // Each is owned before the next is checked, so one that is listed twice fails on the
        // target already set.
        stream.Check(controller && !controller->target && controller->AcceptsTarget(*this),
                     "a controller has a wrong target");
        Own(*controller);
    }
}

void NiAnimatable::CopyMembers(const NiAnimatable& original, NiCloneMap& copies)
{
    name = original.name;
    for (const auto& controller : original.controllers)
        if (const NiPointer<NiObject> copy = controller->CreateClone(copies))
            Own(static_cast<NiTimeController&>(*copy));
    for (const auto& data : original.extraData)
        extraData.push_back(copies.Copy(data));
}
