/*
 * Answers questions about a set without changing who belongs to it: which objects a ray hits, how
 * far something lies from the view direction, whether a place is free and what can be targeted. A
 * pick is a walk spread over several calls: StartPick or SetPickRay stores the ray and resets the
 * index, then GetNextPickCandidate returns one hit per call until pickActive goes false. View
 * questions use the active camera, and IsLocationEmpty the optional proximity manager.
 */
#include "world/sets/SetClass.h"
#include "engine/scene/NiCamera.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/collision/ProximityManager.h"
#include "world/objects/ObjectClass.h"

#include <algorithm>

// Queries of a set's contents.

// -- Picking ----------------------------------------------------------------------------------------------------------

void SetClass::SetPickRay(const NiPoint3& origin, const NiPoint3& direction, bool coarse)
{
    pick.intersection = coarse ? NiPick::BOUND_INTERSECT : NiPick::TRIANGLE_INTERSECT;
    pickOrigin = origin, pickDirection = direction;
    pickIndex = 0;
    pickActive = true;
}

void SetClass::StartPick(float x, float y, bool coarse)
{
    const NiCamera* camera = GetActiveNiCamera();
    NiPoint3 origin, direction;
    // Cleared first, so that a missing camera or a failed ray ends the former pick as well. In the
    // call below, 1 - y turns the vertical axis over: 0.25 becomes 0.75.
    pickActive = false;
    if (camera && camera->ScreenToRay(x, 1 - y, origin, direction))
        SetPickRay(origin, direction, coarse);
}

BaseObjectClass* SetClass::GetNextPickCandidate(NiPickRecord* record)
{
    while (pickActive) {
        BaseObjectClass* object = lists[OBJECT].At(pickIndex++);
        // A null from the list ends the pick: pickActive turns false, and the continue below
        // leaves the loop. A plain miss goes on with the next index. Hits come in list order, not
        // by distance.
        pickActive = object;
        pick.target = object ? object->GetNode() : nullptr;
        if (!object || !pick.PickObjects(pickOrigin, pickDirection))
            continue;
        if (record)
            *record = pick.GetRecords().front();
        return object;
    }
    return nullptr;
}

// -- What the camera looks at -----------------------------------------------------------------------------------------

float SetClass::GetDotProductToObject(const BaseObjectClass* object) const
{
    const CameraObjectClass* camera = GetActiveCamera();
    // 0 also stands for a missing camera or object, so it cannot be told from a right angle.
    if (!camera || !object)
        return 0;
    return camera->GetWorldForward().Dot((object->GetWorldLocation() - camera->GetWorldLocation()).Unitized());
}

float SetClass::GetDotProductToVector(float x, float y, float z)
{
    const CameraObjectClass* camera = GetActiveCamera();
    pickActive &= camera != nullptr;
    return camera ? camera->GetWorldForward().Dot(NiPoint3(x, y, z).Unitized()) : 0;
}

void SetClass::LookAtObject(const BaseObjectClass* object)
{
    CameraObjectClass* const camera = GetActiveCamera();
    if (camera && object && object->GetNiObject())
        camera->TurnToPoint(object->GetNiObject()->GetWorld().translation);
}

// -- Free space -------------------------------------------------------------------------------------------------------

bool SetClass::IsLocationEmpty(const NiPoint3& location, float radius, bool ignoreNebulae) const
{
    if (!proximityManager)
        return true;
    std::vector<ObjectClass*> near;
    proximityManager->GetNearObjects(location, radius, near);
    // Proximity checks and objects without collisions do not block a place; a nebula with
    // collisions does, unless ignoreNebulae is set.
    return std::none_of(near.begin(), near.end(), [ignoreNebulae](const ObjectClass* object) {
        return !object->IsTypeOf(CT_PROXIMITY_CHECK) && object->GetCollisionFlags() != ObjectClass::CFB_NO_COLLISIONS &&
               !(ignoreNebulae && object->IsTypeOf(CT_NEBULA));
    });
}

std::vector<ObjectClass*> SetClass::GetTargetableObjects(const ObjectClass* whose, bool liveOnly) const
{
    std::vector<ObjectClass*> found;
    for (ObjectClass* object : GetClassObjects<ObjectClass>())
        if (object->IsTargetable() && !(liveOnly && object->IsDeadOrDying()) &&
            (!whose || whose->CanTargetObject(object)))
            found.push_back(object);
    return found;
}

void SetClass::SetProximityManagerActive(bool on)
{
    if (!on)
        proximityManager.reset();
    // Switching on twice keeps the existing manager. A new one knows nothing yet, so the set's
    // objects are handed over below.
    if (!on || proximityManager)
        return;
    proximityManager = std::make_unique<ProximityManager>(this);
    for (BaseObjectClass* member : lists[OBJECT])
        if (auto* object = Cast<ObjectClass>(member))
            proximityManager->AddObject(*object);
}
