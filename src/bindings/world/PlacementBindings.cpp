/*
 * Lets scripts create, look up, configure and save placements, the objects that mark positions in
 * a set. One factory template serves the placement classes, whose constructors share the same
 * three arguments, while the grid brings its own Create function. Saving runs through a
 * ScriptWriter: the placement writes script text into it, and the finished text goes to the file
 * object of the script in a single call. AddPlacementBindings registers the five class tables.
 */
#include "bindings/world/ClassLookups.h"
#include "framework/texts/ScriptWriter.h"
#include "script/PyEmbed.h"
#include "script/binding/Bindings.h"
#include "world/placements/AsteroidFieldPlacement.h"
#include "world/placements/GridClass.h"
#include "world/placements/LightPlacement.h"
#include "world/placements/Waypoint.h"
#include "world/scenery/AsteroidField.h"

namespace Bindings {

// Requires that T can be built from these three strings. The new object is returned as a raw
// pointer, and no reference to it is kept here.
template <class T> static T* CreatePlacement(const char* name, const char* setName, const char* modelFile)
{
    return new T(name, setName, modelFile);
}

// The file is any script object with a `write` method.
static bool Write(_object* file, const ScriptWriter& script)
{
    // The attribute is held by a temporary that lives until the end of the full expression, so
    // Get() stays valid during the call. The result tells whether the call went through.
    return PyEmbed_CallObject(PyEmbed_GetAttr(file, "write").Get(), script.GetText());
}

// The text names the set by a variable, so the name is unused.
static bool SavePlacement(const PlacementObject& placement, _object* file, const char* /*setName*/)
{
    // A fresh writer for each call, so the text of one placement is never mixed with that of
    // another.
    ScriptWriter script;
    placement.SaveObject(script);
    return Write(file, script);
}

// Writes the part of a placement that is saved in a separate pass. The unused set name keeps the
// same script signature as the first pass.
static bool SavePlacementSecondPass(const PlacementObject& placement, _object* file, const char* /*setName*/)
{
    ScriptWriter script;
    // The order matters: SaveObjectSecondPass must fill the writer before Write reads it. If it
    // returns false, the && stops there, so the file's write method is not called and the script
    // gets false.
    return placement.SaveObjectSecondPass(script) && Write(file, script);
}

// The factory is bound twice, once as the constructor of the script class and once under the name
// Create, so both ways of making a placement do the same. Lookups by name need no object and are
// therefore bound with function.
constexpr ScriptFunction placementFunctions[] = {
    create<&CreatePlacement<PlacementObject>>(),
    function<&CreatePlacement<PlacementObject>>("Create"),
    function<&PlacementObject::GetObject>("GetObject"),
    function<&PlacementObject::GetObjectBySetName>("GetObjectBySetName"),
    method<&PlacementObject::Update>("Update"),
    method<&PlacementObject::SetModel>("SetModel"),
    method<&PlacementObject::GetModelName>("GetModelName"),
    method<&PlacementObject::SetStatic>("SetStatic"),
    method<&PlacementObject::IsStatic>("IsStatic"),
    method<&PlacementObject::SetNavPoint>("SetNavPoint"),
    method<&PlacementObject::IsNavPoint>("IsNavPoint"),
    method<&PlacementObject::FindContainingSet>("FindContainingSet"),
    method<&SavePlacement>("SaveObject"),
    method<&SavePlacementSecondPass>("SaveObjectSecondPass"),
};

// Waypoints are linked to one another: InsertAfterObj places one in a chain, and GetNext and
// GetPrev walk it.
constexpr ScriptFunction waypointFunctions[] = {
    create<&CreatePlacement<Waypoint>>(),
    function<&CreatePlacement<Waypoint>>("Create"),
    method<&Waypoint::SetSpeed>("SetSpeed"),
    method<&Waypoint::GetSpeed>("GetSpeed"),
    method<&Waypoint::InsertAfterObj>("InsertAfterObj"),
    method<&Waypoint::GetNext>("GetNext"),
    method<&Waypoint::GetPrev>("GetPrev"),
};

// Unlike the other placements made by the template, this one has no constructor entry, so scripts
// must use Create. The empty lambdas still spell out their float parameters, five for a point
// light and eight for a spot light, because the argument count is taken from the signature.
constexpr ScriptFunction lightPlacementFunctions[] = {
    function<&CreatePlacement<LightPlacement>>("Create"),
    method<&LightPlacement::ConfigAmbientLight>("ConfigAmbientLight"),
    method<&LightPlacement::ConfigDirectionalLight>("ConfigDirectionalLight"),
    // Placements have no point or spot lights. These calls are accepted and ignored.
    method<+[](LightPlacement&, float, float, float, float, float) {}>("ConfigPointLight"),
    method<+[](LightPlacement&, float, float, float, float, float, float, float, float) {}>("ConfigSpotLight"),
};

using FieldPlacement = AsteroidFieldPlacement;
constexpr ScriptFunction fieldPlacementFunctions[] = {
    create<&CreatePlacement<FieldPlacement>>(),
    function<&CreatePlacement<FieldPlacement>>("Create"),
    // These two return any placement of the name, not only a field placement.
    function<&PlacementObject::GetObject>("GetObject"),
    function<&PlacementObject::GetObjectBySetName>("GetObjectBySetName"),
    method<&FieldPlacement::Update>("Update"),
    method<&FieldPlacement::SetFieldRadius>("SetFieldRadius"),
    method<&FieldPlacement::GetFieldRadius>("GetFieldRadius"),
    method<&FieldPlacement::SetNumTilesPerAxis>("SetNumTilesPerAxis"),
    method<&FieldPlacement::GetNumTilesPerAxis>("GetNumTilesPerAxis"),
    method<&FieldPlacement::SetNumAsteroidsPerTile>("SetNumAsteroidsPerTile"),
    method<&FieldPlacement::GetNumAsteroidsPerTile>("GetNumAsteroidsPerTile"),
    method<&FieldPlacement::SetAsteroidSizeFactor>("SetAsteroidSizeFactor"),
    method<&FieldPlacement::GetAsteroidSizeFactor>("GetAsteroidSizeFactor"),
    method<&FieldPlacement::GetField>("GetField"),
    method<&FieldPlacement::ConfigField>("ConfigField"),
};

// GridClass supplies its own Create, so CreatePlacement is not used for it.
constexpr ScriptFunction gridFunctions[] = {
    function<&GridClass::Create>("Create"),
    CLASS_LOOKUPS(GridClass),
    method<&GridClass::Update>("Update"),
    method<&GridClass::UpdatePosition>("UpdatePosition"),
    method<&GridClass::SetLineLength>("SetLineLength"),
    method<&GridClass::GetLineLength>("GetLineLength"),
    method<&GridClass::SetStep>("SetStep"),
    method<&GridClass::GetStep>("GetStep"),
    method<&GridClass::GetIntersectionPoint>("GetIntersectionPoint"),
};

void AddPlacementBindings()
{
    // Each class is paired with its own table here. A table that is not passed to AddClass would
    // compile but stay invisible to scripts.
    AddClass(scriptClass<PlacementObject>(placementFunctions));
    AddClass(scriptClass<Waypoint>(waypointFunctions));
    AddClass(scriptClass<LightPlacement>(lightPlacementFunctions));
    AddClass(scriptClass<FieldPlacement>(fieldPlacementFunctions));
    AddClass(scriptClass<GridClass>(gridFunctions));
}

} // namespace Bindings
