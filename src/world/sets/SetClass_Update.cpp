#include "framework/GameClock.h"
#include "framework/objects/Ownership.h"
#include "platform/Random.h"
#include "sound/RKSoundManager.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/collision/ProximityManager.h"
#include "world/objects/LightObjectClass.h"
#include "world/objects/ObjectClass.h"
#include "world/sets/SetManager.h"
#include "world/sets/SetSounds.h"

#include <algorithm>
#include <cmath>

// The update of a set.

void SetClass::CalcIsRendered()
{
    const SetClass* shown = g_kSetManager.GetRenderedSet();
    const CameraObjectClass* camera = shown ? shown->GetShownCamera() : nullptr;
    rendered = shown == this || (camera && camera->GetContainingSet() == this);
}

void SetClass::Update(float time)
{
    constexpr float longestStep = 0.25f;

    CalcIsRendered(); // also when no update is due, because the view screen relies on it
    if (!updateEnabled || time - lastUpdateTime < updateInterval)
        return;
    const float passed = std::min(time - lastUpdateTime, longestStep);
    lastUpdateTime = time - std::fmod(time - lastUpdateTime, updateInterval);
    if (time - lastUpdateTime >= updateInterval) // by rounding
        lastUpdateTime = time;
    // A set that nobody sees waits several frames for its turn, and its beams must not lose that time. A little more
    // than one frame is still one: the rest of the last interval is counted in.
    const float dt = std::max(passed > 1.75f * gameClock.gameStep ? passed : gameClock.gameStep, 0.001f);
    const ObjectInUse inUse(this);

    for (const MemberList& list : lists)
        for (BaseObjectClass* member : list)
            member->isUpdated = false;
    UpdateObjects(time);
    if (proximityManager)
        proximityManager->SetAtRest(true);
    for (MemberList::Walk ships(classObjects.FindClassEntry(CT_SHIP)); BaseObjectClass* ship = ships.Next();)
        static_cast<ObjectClass*>(ship)->UpdateBeams(dt);
    if (proximityManager) {
        proximityManager->SetAtRest(false);
        proximityManager->Update();
    }
    UpdateOthers(CAMERA, time);
    UpdateOthers(LIGHT, time);

    UpdateEngineSounds();
    if (const CameraObjectClass* ear = GetActiveCamera(); ear && ownName)
        SetSounds::PlaceListener(GetName(), ear->GetWorldLocation(), ear->GetWorldForward(), ear->GetWorldUp());
}

// Objects added meanwhile are updated after all others.
void SetClass::UpdateObjects(float time)
{
    do {
        MergePendingObjects();
        defersAdds = true;
        for (MemberList::Walk walk(lists[OBJECT]); BaseObjectClass* object = walk.Next();) {
            const ObjectInUse inUse(object);
            if (!object->isUpdated) {
                object->isUpdated = true;
                object->Update(time);
            }
            if (object->deleteMe)
                DeleteObjectByID(object->GetObjID());
        }
    } while (lists[PENDING].GetCount() > 0);
    defersAdds = false;
}

// Cameras and lights get no exit events, so they are deleted at once.
void SetClass::UpdateOthers(Membership kind, float time)
{
    for (MemberList::Walk walk(lists[kind]); BaseObjectClass* member = walk.Next();) {
        const ObjectInUse inUse(member); // a camera may call a script for a fallback mode
        member->isUpdated = true;
        member->Update(time);
        if (member->deleteMe && kind == CAMERA)
            delete TakeOut(static_cast<CameraObjectClass*>(member));
        else if (member->deleteMe)
            delete member;
    }
}

void SetClass::SetUpdateTimes(float time)
{
    const auto within = [time] { return time - static_cast<float>(Random::Below(100)) * 0.01f; };
    lastUpdateTime = within();
    for (const Membership kind : {OBJECT, LIGHT, CAMERA})
        for (BaseObjectClass* member : lists[kind])
            member->SetLastUpdateTime(within());
}

// -- Engine sounds ----------------------------------------------------------------------------------------------------

void SetClass::StopEngineSounds()
{
    for (const EngineSound& sound : engineSounds)
        g_kSoundManager.StopPlayingSound(sound.handle);
    engineSounds.clear();
}

// The ships nearest to the camera are heard.
void SetClass::UpdateEngineSounds()
{
    constexpr float nearest = 4.375f, farthest = 35;

    const CameraObjectClass* camera = GetActiveCamera();
    if (g_kSetManager.GetRenderedSet() != this || !proximityManager || !camera)
        return StopEngineSounds();

    static std::vector<ObjectClass*> ships; // keeps its memory
    const NiPoint3 here = camera->GetWorldLocation();
    proximityManager->GetNearObjects(here, farthest, ships);
    std::erase_if(ships,
                  [](const ObjectClass* object) { return !object->IsTypeOf(CT_SHIP) || !object->GetEngineSound(); });
    std::stable_sort(ships.begin(), ships.end(), [&here](const ObjectClass* a, const ObjectClass* b) {
        return (a->GetWorldLocation() - here).SqrLength() < (b->GetWorldLocation() - here).SqrLength();
    });
    ships.resize(std::min(ships.size(), MOST_ENGINE_SOUNDS));

    std::erase_if(engineSounds, [](const EngineSound& sound) {
        const auto isHeard = [&sound](const ObjectClass* ship) { return ship->GetObjID() == sound.shipID; };
        if (std::erase_if(ships, isHeard))
            return false;
        g_kSoundManager.StopPlayingSound(sound.handle);
        return true;
    });
    for (ObjectClass* ship : ships) {
        const SetSounds::EngineSound sound{GetName(), ship->GetEngineSound(), ship->GetNode(), nearest, farthest};
        if (const std::int32_t handle = SetSounds::StartEngineSound(sound))
            engineSounds.push_back({ship->GetObjID(), handle});
    }
}
