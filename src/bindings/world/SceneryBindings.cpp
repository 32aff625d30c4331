#include "bindings/world/ClassLookups.h"
#include "script/binding/Bindings.h"
#include "world/scenery/StarSphere.h"

namespace Bindings {

template <class T> static T* CreateBackdrop() { return new T; }

static constexpr ScriptFunction backdropFunctions[] = {
    function<&CreateBackdrop<Backdrop>>("Create"),
    CLASS_LOOKUPS(Backdrop),
    method<&Backdrop::SetModelName>("SetModelName"),
    method<&Backdrop::GetModelName>("GetModelName"),
    method<+[](Backdrop& backdrop, const char* name) { backdrop.SetName(name); }>("SetName"),
    method<+[](Backdrop& backdrop, SetClass* set) { backdrop.SetContainingSet(set); }>("SetContainingSet"),
};

static constexpr ScriptFunction backdropSphereFunctions[] = {
    function<&CreateBackdrop<BackdropSphere>>("Create"),
    CLASS_LOOKUPS(BackdropSphere),
    method<&BackdropSphere::SetTextureFileName>("SetTextureFileName"),
    method<&BackdropSphere::SetTextureHTile>("SetTextureHTile"),
    method<&BackdropSphere::SetTextureVTile>("SetTextureVTile"),
    method<&BackdropSphere::SetDetailTextureFileName>("SetDetailTextureFileName"),
    method<&BackdropSphere::SetDetailTextureHTile>("SetDetailTextureHTile"),
    method<&BackdropSphere::SetDetailTextureVTile>("SetDetailTextureVTile"),
    method<&BackdropSphere::SetHorizontalSpan>("SetHorizontalSpan"),
    method<&BackdropSphere::SetVerticalSpan>("SetVerticalSpan"),
    method<&BackdropSphere::SetSphereRadius>("SetSphereRadius"),
    method<&BackdropSphere::SetTargetPolyCount>("SetTargetPolyCount"),
    method<&BackdropSphere::SetAlphaBlendModes>("SetAlphaBlendModes"),
    method<&BackdropSphere::SetDecimate>("SetDecimate"),
    method<&BackdropSphere::Rebuild>("Rebuild"),
};

static constexpr ScriptFunction starSphereFunctions[] = {
    function<&CreateBackdrop<StarSphere>>("Create"),
    CLASS_LOOKUPS(StarSphere),
};

void AddSceneryBindings()
{
    AddClass(scriptClass<Backdrop>(backdropFunctions));
    AddClass(scriptClass<BackdropSphere>(backdropSphereFunctions));
    AddClass(scriptClass<StarSphere>(starSphereFunctions));
}

} // namespace Bindings
