/*
 * Binds the scenery of a set to scripts: backdrops, star spheres, planets and asteroid fields.
 * Scripts create each kind through a Create function, then adjust it with setters on the result.
 * Backdrops start from a default constructor, while planets and fields go through adapters that
 * fix one constructor argument. AddSceneryBindings makes all five classes known.
 */
#include "bindings/world/ClassLookups.h"
#include "script/binding/Bindings.h"
#include "ships/ShipClass.h"
#include "world/scenery/AsteroidField.h"
#include "world/scenery/Planet.h"
#include "world/scenery/StarSphere.h"

namespace Bindings {

// Needs only a default constructor, so a new backdrop carries no settings from the script until
// its setters are called.
template <class T> static T* CreateBackdrop() { return new T; }

// SetName and SetContainingSet are wrapped in lambdas that return nothing, so a script gets no
// result from them.
constexpr ScriptFunction backdropFunctions[] = {
    function<&CreateBackdrop<Backdrop>>("Create"),
    CLASS_LOOKUPS(Backdrop),
    method<&Backdrop::SetModelName>("SetModelName"),
    method<&Backdrop::GetModelName>("GetModelName"),
    method<+[](Backdrop& backdrop, const char* name) { backdrop.SetName(name); }>("SetName"),
    method<+[](Backdrop& backdrop, SetClass* set) { backdrop.SetContainingSet(set); }>("SetContainingSet"),
};

constexpr ScriptFunction backdropSphereFunctions[] = {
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

// Adds only creation and lookup. StarSphere has no setters in its own table.
constexpr ScriptFunction starSphereFunctions[] = {
    function<&CreateBackdrop<StarSphere>>("Create"),
    CLASS_LOOKUPS(StarSphere),
};

// Scripts give a radius and a model but no atmosphere, because the constructor's middle argument
// is fixed to the class default. A script that wants another value calls SetAtmosphereRadius
// afterwards.
static Planet* CreatePlanet(float radius, const char* modelFile)
{
    return new Planet(radius, Planet::DEFAULT_ATMOSPHERE, modelFile);
}

constexpr ScriptFunction planetFunctions[] = {
    function<&CreatePlanet>("Create"),
    CLASS_LOOKUPS(Planet),
    method<&Planet::SetAtmosphereRadius>("SetAtmosphereRadius"),
    method<&Planet::GetAtmosphereRadius>("GetAtmosphereRadius"),
    method<&Planet::SetEnvironmentalShieldDamage>("SetEnvironmentalShieldDamage"),
    method<&Planet::SetEnvironmentalHullDamage>("SetEnvironmentalHullDamage"),
};

// The first constructor argument is always 0 for fields made by scripts. Only the number of tiles
// per axis can be chosen, and it should be settled here, as the table has no setter for it.
static AsteroidField* CreateAsteroidField(std::int32_t tilesPerAxis) { return new AsteroidField(0, tilesPerAxis); }

// Create may be called without arguments and then uses DEFAULT_TILES_PER_AXIS. IsShipInside hands
// the ship pointer on unchecked, so a null reaches the field's own function.
constexpr ScriptFunction asteroidFieldFunctions[] = {
    function<&CreateAsteroidField>("Create", AsteroidField::DEFAULT_TILES_PER_AXIS),
    CLASS_LOOKUPS(AsteroidField),
    method<&AsteroidField::Update>("Update"),
    method<&AsteroidField::SetOuterFieldRadius>("SetOuterFieldRadius"),
    method<&AsteroidField::GetOuterFieldRadius>("GetOuterFieldRadius"),
    method<&AsteroidField::SetInnerFieldRadius>("SetInnerFieldRadius"),
    method<&AsteroidField::GetInnerFieldRadius>("GetInnerFieldRadius"),
    method<&AsteroidField::SetNumAsteroidsPerTile>("SetNumAsteroidsPerTile"),
    method<&AsteroidField::GetNumAsteroidsPerTile>("GetNumAsteroidsPerTile"),
    method<&AsteroidField::SetAsteroidSizeFactor>("SetAsteroidSizeFactor"),
    method<&AsteroidField::GetAsteroidSizeFactor>("GetAsteroidSizeFactor"),
    method<&AsteroidField::GetTileSize>("GetTileSize"),
    method<+[](const AsteroidField& field, const ShipClass* ship) { return field.IsShipInside(ship); }>("IsShipInside"),
};

void AddSceneryBindings()
{
    // The tables are matched to classes by hand. Each entry takes an object of the class it is
    // bound to, so a table belongs with that class alone.
    AddClass(scriptClass<Backdrop>(backdropFunctions));
    AddClass(scriptClass<BackdropSphere>(backdropSphereFunctions));
    AddClass(scriptClass<StarSphere>(starSphereFunctions));
    AddClass(scriptClass<Planet>(planetFunctions));
    AddClass(scriptClass<AsteroidField>(asteroidFieldFunctions));
}

} // namespace Bindings
