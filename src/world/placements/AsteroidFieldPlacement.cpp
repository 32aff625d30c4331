/*
 * Stores the settings of an asteroid field and builds an AsteroidField from them on request.
 * ConfigField copies the settings into a new object, so the setters have to run before it, and the
 * written Python source keeps that order. The field is looked up by ID in the home set whenever it
 * is needed. The radius also scales a wire sphere, which hangs beside the marker under the model
 * node.
 */
#include "world/placements/AsteroidFieldPlacement.h"

#include "engine/meshes/NiLines.h"
#include "framework/objects/Record.h"
#include "world/placements/PlacementText.h"
#include "world/scenery/AsteroidField.h"
#include "world/sets/SetClass.h"

#include <cmath>
#include <numbers>

// A sphere of radius 1, drawn as a stack of rings along each of the three axes.
static NiPointer<NiLines> BuildWireSphere()
{
    constexpr int RINGS = 40, SEGMENTS = 40;
    NiVertexArrays arrays;
    std::vector<std::uint8_t> joined;
    for (int axis = 0; axis < 3; ++axis)
        for (int ring = 0; ring < RINGS; ++ring) {
            // Ring 0 lies at -1 with radius 0, ring 20 at 0 with radius 1, and ring 39 at 0.95
            // with a radius of about 0.31.
            const float offset = 2 * static_cast<float>(ring) / RINGS - 1;
            const float radius = std::sqrt(1 - offset * offset);
            // The extra vertex repeats the first one to close the ring, which makes 41 per ring
            // and 4920 in all.
            for (int i = 0; i <= SEGMENTS; ++i) {
                const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / SEGMENTS;
                NiPoint3& vertex = arrays.vertices.emplace_back();
                // The indices wrap around: for axis 2 the ring lies in axes 0 and 1.
                vertex[axis] = offset;
                vertex[(axis + 1) % 3] = radius * std::cos(angle);
                vertex[(axis + 2) % 3] = radius * std::sin(angle);
                // Each vertex is joined to the next except the last of a ring, so no line runs
                // from one ring to another.
                joined.push_back(i < SEGMENTS);
            }
        }
    arrays.colors.assign(joined.size(), NiColorA::WHITE);
    const NiPointer<NiLines> sphere = new NiLines(std::move(arrays), std::move(joined));
    PlacementMarker::MakeUnlit(*sphere);
    return sphere;
}

AsteroidFieldPlacement::AsteroidFieldPlacement(const char* name, const char* setName, const char* modelFile)
    : PlacementObject(name, setName, modelFile)
{
    // The base constructor has already made the node that holds the marker, so the sphere can
    // become its second child.
    FitRadiusSphere();
}

void AsteroidFieldPlacement::SetFieldRadius(float radius)
{
    // A radius that is not finite is ignored and the old one stays.
    if (std::isfinite(radius))
        fieldRadius = radius;
    FitRadiusSphere();
}

void AsteroidFieldPlacement::SetAsteroidSizeFactor(float factor)
{
    if (std::isfinite(factor))
        asteroidSizeFactor = factor;
}

// The model node's first child is the marker, its second the sphere.
void AsteroidFieldPlacement::FitRadiusSphere()
{
    auto* const holder = NiDynamicCast<NiNode>(GetNiObject());
    if (!holder)
        return;
    if (!holder->GetChildAt(1))
        holder->AttachChild(BuildWireSphere());
    // The sphere is built with radius 1, so its scale is the field's radius.
    holder->GetChildAt(1)->SetScale(fieldRadius);
}

// -- The field --------------------------------------------------------------------------------------------------------

AsteroidField* AsteroidFieldPlacement::GetField() const
{
    const SetClass* set = GetHomeSet();
    return set ? set->GetClassObjectByID<AsteroidField>(field.GetID()) : nullptr;
}

void AsteroidFieldPlacement::ConfigField()
{
    if (const ObjectClass* old = GetField())
        old->GetContainingSet()->DeleteObjectByID(old->GetObjID());
    // The reference is cleared before the set is checked, so a placement without a home set ends
    // up without a field.
    field = nullptr;
    SetClass* const set = GetHomeSet();
    if (!set)
        return;

    auto* const created = new AsteroidField(0, tilesPerAxis);
    created->SetOuterFieldRadius(fieldRadius);
    created->SetInnerFieldRadius(fieldRadius);
    created->SetNumAsteroidsPerTile(asteroidsPerTile);
    created->SetAsteroidSizeFactor(asteroidSizeFactor);
    created->SetTranslate(GetWorldLocation());
    field = created;
    const std::string name = std::string(GetName() ? GetName() : "") + "AsteroidField";
    // Entering a set can run handlers, so the new field is marked as in use. If the set refuses
    // it, its destruction is requested rather than carried out on the spot.
    const ObjectInUse inUse(created);
    if (!set->AddObjectToSet(created, name.c_str()))
        created->RequestDestroy();
}

// -- Python source and saved games ------------------------------------------------------------------------------------

void AsteroidFieldPlacement::WritePlacementBody(ScriptWriter& script) const
{
    using PlacementText::WriteCall;
    PlacementObject::WritePlacementBody(script);
    WriteCall(script, "kThis.SetFieldRadius", {fieldRadius});
    WriteCall(script, "kThis.SetNumTilesPerAxis", tilesPerAxis);
    WriteCall(script, "kThis.SetNumAsteroidsPerTile", asteroidsPerTile);
    WriteCall(script, "kThis.SetAsteroidSizeFactor", {asteroidSizeFactor});
    // ConfigField takes the field's position from the world location, so the node is brought up to
    // date first.
    WriteCall(script, "kThis.UpdateNodeOnly");
    WriteCall(script, "kThis.ConfigField");
}

void AsteroidFieldPlacement::Fields(Record& record)
{
    PlacementObject::Fields(record);
    record.Values(fieldRadius, tilesPerAxis, asteroidsPerTile, asteroidSizeFactor);
    record.Ref(field);
    // On loading, the base class builds a new model node without a sphere, so the sphere is added
    // again at the loaded radius.
    if (record.IsLoading())
        FitRadiusSphere();
}
