/*
 * Judges from distance and speed alone whether a torpedo threatens an object, and applies that
 * test to the torpedoes of a set.
 */
#include "ai/AIScriptAssist.h"

#include "world/objects/PhysicsObjectClass.h"
#include "world/sets/SetClass.h"

bool AIScriptAssist::TorpIsIncoming(const ObjectClass& object, const PhysicsObjectClass& torpedo, float horizon,
                                    std::int32_t launcherID, bool onlyFromLauncher)
{
    if (onlyFromLauncher && torpedo.GetParentID() != launcherID)
        return false;
    if (torpedo.GetContainingSet() != object.GetContainingSet() || torpedo.GetTargetID() != object.GetObjID())
        return false;
    const NiPoint3 offset = torpedo.GetWorldLocation() - object.GetWorldLocation();
    const float distance = offset.Length();
    const float speed = torpedo.GetVelocity().Length();
    // `offset` points from the object to the torpedo, so a dot product above 0 means that it is
    // receding; one that flies exactly sideways still counts. The checks on distance and speed
    // come before the division, so a torpedo at rest is rejected without dividing by 0. At
    // distance 100 and speed 50 the result is 2 seconds, which passes a horizon of 3 but not one
    // of 2.
    return torpedo.GetVelocity().Dot(offset) <= 0 && distance > 0 && speed > 0 && distance / speed < horizon;
}

std::vector<std::int32_t> AIScriptAssist::GetIncomingTorpIDsInSet(const ObjectClass& object, const SetClass& set,
                                                                  float horizon, std::int32_t launcherID,
                                                                  bool onlyFromLauncher)
{
    std::vector<std::int32_t> ids;
    for (const PhysicsObjectClass* torpedo :
         MembersOf<PhysicsObjectClass>(set.GetClassObjectLists().FindClassEntry(CT_TORPEDO)))
        if (TorpIsIncoming(object, *torpedo, horizon, launcherID, onlyFromLauncher))
            ids.push_back(torpedo->GetObjID());
    return ids;
}
