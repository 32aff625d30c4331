/*
 * Lets scripts read and write the planes of a view frustum and convert points and vectors between
 * world space and the space of scene objects. One template per direction covers all three kinds of
 * input, and LocalToLocal chains the two by way of world space.
 */
#include "engine/math/NiFrustum.h"
#include "engine/scene/NiNode.h"
#include "script/binding/Bindings.h"

namespace Bindings {

constexpr ScriptFunction niFrustumFunctions[] = {
    field<&NiFrustum::m_fLeft>("m_fLeft"), field<&NiFrustum::m_fRight>("m_fRight"),
    field<&NiFrustum::m_fTop>("m_fTop"),   field<&NiFrustum::m_fBottom>("m_fBottom"),
    field<&NiFrustum::m_fNear>("m_fNear"), field<&NiFrustum::m_fFar>("m_fFar"),
};

// -- Transforms between world space and the space of scene objects ----------------------------------------------------

// Points are moved, turned and scaled; vectors are not moved; unit vectors are only turned. The transforms are those of
// the last update.
enum class Kind { POINT, VECTOR, UNIT_VECTOR };

// With no rotation, a scale of 2 and a position of (5, 0, 0), the input (1, 0, 0) becomes (7, 0,
// 0) as a point, (2, 0, 0) as a vector and (1, 0, 0) as a unit vector.
template <Kind KIND> static NiPoint3 ToWorld(const NiAVObject& from, const NiPoint3& p)
{
    const NiTransform& world = from.GetWorld();
    return KIND == Kind::POINT ? world.Apply(p) : world.rotation * (KIND == Kind::VECTOR ? p * world.scale : p);
}
template <Kind KIND> static NiPoint3 ToLocal(const NiAVObject& to, const NiPoint3& p)
{
    // Undoes ToWorld, so the two must treat each kind alike.
    const NiTransform& world = to.GetWorld();
    if (KIND == Kind::POINT)
        return world.ApplyInverse(p);
    // A zero scale has no inverse; leaving here keeps the division below from producing
    // infinities. Unit vectors need no such check because they ignore the scale.
    if (KIND == Kind::VECTOR && world.scale == 0)
        return {};
    // The transpose of a pure rotation is its inverse, which saves a matrix inversion. With no
    // rotation and a scale of 2, the vector (0, 4, 0) becomes (0, 2, 0).
    return world.rotation.TransposeTimes(p) * (KIND == Kind::VECTOR ? 1 / world.scale : 1);
}
template <Kind KIND> static NiPoint3 LocalToLocal(const NiAVObject& from, const NiAVObject& to, const NiPoint3& p)
{
    // The inner call runs first. Without rotation, the vector (1, 0, 0) from an object of scale 2
    // is (2, 0, 0) in the world and (0.5, 0, 0) in an object of scale 4.
    return ToLocal<KIND>(to, ToWorld<KIND>(from, p));
}

// The cast entry relies on the implicit conversion from NiNode to its base class, which keeps an
// empty pointer empty.
constexpr ScriptFunction modelFunctions[] = {
    function<+[](NiNode* node) -> NiAVObject* { return node; }>("RKModelUtils_CastNodeToAVObject"),
    function<&ToWorld<Kind::POINT>>("RKModelUtils_LocalToWorldPoint"),
    function<&ToLocal<Kind::POINT>>("RKModelUtils_WorldToLocalPoint"),
    function<&ToWorld<Kind::VECTOR>>("RKModelUtils_LocalToWorldVector"),
    function<&ToLocal<Kind::VECTOR>>("RKModelUtils_WorldToLocalVector"),
    function<&ToWorld<Kind::UNIT_VECTOR>>("RKModelUtils_LocalToWorldUnitVector"),
    function<&ToLocal<Kind::UNIT_VECTOR>>("RKModelUtils_WorldToLocalUnitVector"),
    function<&LocalToLocal<Kind::POINT>>("RKModelUtils_LocalToLocalPoint"),
    function<&LocalToLocal<Kind::VECTOR>>("RKModelUtils_LocalToLocalVector"),
    function<&LocalToLocal<Kind::UNIT_VECTOR>>("RKModelUtils_LocalToLocalUnitVector"),
};

void AddSpaceBindings()
{
    AddClass(scriptClass<NiFrustum>(niFrustumFunctions, DIES_WITH_SHADOW));
    AddFunctions(modelFunctions);
}

} // namespace Bindings
