#pragma once

#include <cstdint>
#include <vector>

class ObjectClass;
class PhysicsObjectClass;
class SetClass;

// Queries that AI scripts make too often to do them in Python.
namespace AIScriptAssist {

// Whether the torpedo is aimed at the object, is not moving away from it and, at its present speed, covers the distance
// in less than `horizon` seconds. With `onlyFromLauncher` it must also have been fired by the object with `launcherID`.
bool TorpIsIncoming(const ObjectClass& object, const PhysicsObjectClass& torpedo, float horizon,
                    std::int32_t launcherID, bool onlyFromLauncher);

// The object IDs of the set's torpedoes for which that holds.
std::vector<std::int32_t> GetIncomingTorpIDsInSet(const ObjectClass& object, const SetClass& set, float horizon,
                                                  std::int32_t launcherID, bool onlyFromLauncher);

} // namespace AIScriptAssist
