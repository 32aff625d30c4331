/*
 * Describes backdrops, backdrop spheres and star spheres to scripts. Each class has a constant
 * table and a class description with external linkage, and nothing is registered here, so the code
 * that registers them must refer to those three objects by name.
 */
#include "bindings/world/ClassLookups.h"
#include "models/scenery/StarSphere.h"

namespace Bindings {

// T needs a default constructor; the new object is returned as a bare pointer and is set up
// afterwards by the script.
template <class T> static T* CreateBackdrop() { return new T; }

static constexpr ScriptFunction backdropFunctions[] = {
    function<&CreateBackdrop<Backdrop>>("Create"),
    CLASS_LOOKUPS(Backdrop),
    method<&Backdrop::SetModelName>("SetModelName"),
    method<&Backdrop::GetModelName>("GetModelName"),
    method<+[](Backdrop& backdrop, const char* name) { backdrop.SetName(name); }>("SetName"),
    method<+[](Backdrop& backdrop, SetClass* set) { backdrop.SetContainingSet(set); }>("SetContainingSet"),
};
// A const at namespace scope is otherwise local to its file, so extern is what lets others link to
// it. constinit makes the compiler refuse any start-up initialisation, so the description can be
// used before dynamic initialisers run.
extern constinit const ScriptClass backdropScript = scriptClass<Backdrop>(backdropFunctions);

using Sphere = BackdropSphere;
static constexpr ScriptFunction backdropSphereFunctions[] = {
    function<&CreateBackdrop<Sphere>>("Create"),
    CLASS_LOOKUPS(Sphere),
    method<&Sphere::SetTextureFileName>("SetTextureFileName"),
    method<&Sphere::SetTextureHTile>("SetTextureHTile"),
    method<&Sphere::SetTextureVTile>("SetTextureVTile"),
    method<&Sphere::SetDetailTextureFileName>("SetDetailTextureFileName"),
    method<&Sphere::SetDetailTextureHTile>("SetDetailTextureHTile"),
    method<&Sphere::SetDetailTextureVTile>("SetDetailTextureVTile"),
    method<&Sphere::SetHorizontalSpan>("SetHorizontalSpan"),
    method<&Sphere::SetVerticalSpan>("SetVerticalSpan"),
    method<&Sphere::SetSphereRadius>("SetSphereRadius"),
    method<&Sphere::SetTargetPolyCount>("SetTargetPolyCount"),
    method<&Sphere::SetAlphaBlendModes>("SetAlphaBlendModes"),
    method<&Sphere::SetDecimate>("SetDecimate"),
    method<&Sphere::Rebuild>("Rebuild"),
};
extern constinit const ScriptClass backdropSphereScript = scriptClass<Sphere>(backdropSphereFunctions);

// Only Create is listed: unlike the two tables above, this one has no CLASS_LOOKUPS entry.
static constexpr ScriptFunction starSphereFunctions[] = {
    function<&CreateBackdrop<StarSphere>>("Create"),
};
extern constinit const ScriptClass starSphereScript = scriptClass<StarSphere>(starSphereFunctions);

} // namespace Bindings
