/*
 * Fills a cube with static rocks when the tile enters a set and deletes them when it leaves.
 * Entering seeds the shared random generator with the tile's seed, then makes the rocks one by
 * one: model, size and position are drawn before a rock joins the set, its rotation afterwards. A
 * position is redrawn while something is in the way. All these methods draw from one sequence, so
 * adding, dropping or moving a draw changes every rock after it.
 */
#include "world/scenery/AsteroidTile.h"

#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/Random.h"
#include "world/WorldScale.h"
#include "world/collision/ProximityManager.h"
#include "world/lod/LODModelManager.h"
#include "world/objects/DamageableObject.h"
#include "world/placements/PlacementObject.h"
#include "world/sets/SetClass.h"

#include <algorithm>
#include <numbers>

// CreateAsteroid draws an index into this table, so a new, removed or moved entry changes the
// rocks that a seed gives.
constexpr struct {
    const char *name, *file;
} ASTEROID_MODELS[] = {
    {"Asteroid", "data/Models/Misc/Asteroids/asteroid.NIF"},
    {"Asteroid1", "data/Models/Misc/Asteroids/asteroid1.NIF"},
    {"Asteroid2", "data/Models/Misc/Asteroids/asteroid2.NIF"},
    {"Asteroid3", "data/Models/Misc/Asteroids/asteroid3.NIF"},
};

// Content may have defined better ones under the same names.
static void DefineMissingAsteroidModels()
{
    for (const auto& [name, file] : ASTEROID_MODELS) {
        if (g_kLODModelManager.Contains(name))
            continue;
        LODModel* const model = g_kLODModelManager.Create(name, {.collisionTreeDepth = 10000});
        model->AddLOD({.modelFile = file, .leafSize = 10, .switchDistance = 10000});
        model->SetTextureSharePath("data/Models/Misc/Asteroids");
        model->Load();
    }
}

static NiMatrix3 DrawAsteroidRotation()
{
    NiPoint3 angles;
    // Maps a fraction from 0 to 1 onto -2 pi to 2 pi; 0.25 gives -pi. The loop fixes the order of
    // the draws as x, y, z, which a single expression with three calls might not.
    for (int axis = 0; axis < 3; ++axis)
        angles[axis] = (2 * Random::Fraction() - 1) * 2 * std::numbers::pi_v<float>;
    return NiMatrix3::XRotation(angles.x) * NiMatrix3::YRotation(angles.y) * NiMatrix3::ZRotation(angles.z);
}

// Ships start on placements, and arrive from warp along the lane behind them. Only a rock wider than that lane is long
// bars it, however far to the side it lies.
static bool ObstructsPlacement(const PlacementObject& placement, const NiPoint3& position, float radius)
{
    constexpr float laneLength = 1600;

    // Compares the exact type, so placements of other kinds never bar a rock.
    if (placement.GetObjType() != CT_PLACEMENT && placement.GetObjType() != CT_WAYPOINT)
        return false;
    if ((position - placement.GetWorldLocation()).Length() < 2 * radius)
        return true;
    // In the placement's own frame y points forward, so the lane runs from y = -1600 to 0. Only a
    // rock with a radius above 800 can bar it.
    const float ahead = placement.GetNode()->GetWorld().ApplyInverse(position).y;
    return ahead >= -laneLength && ahead <= 0 && 2 * radius > laneLength;
}

// Each machine of a match makes its rocks at another moment. So that they come out the same, only what never moves can
// be in their way there.
static bool IsSpaceTaken(const SetClass& set, const NiPoint3& position, float radius)
{
    // A set without a proximity manager gets the single-player test even in a match.
    if (!localMachine.IsMultiplayer() || !set.GetProximityManager())
        return !set.IsLocationEmpty(position, radius, true);
    std::vector<ObjectClass*> near;
    set.GetProximityManager()->GetNearObjects(position, radius, near);
    return std::ranges::any_of(near, [](ObjectClass* object) {
        const auto* const body = Cast<PhysicsObjectClass>(object);
        return object->IsTypeOf(CT_PLANET) || (body && body->IsStatic() && body->GetNetType() == 0);
    });
}

ClassHandlers AsteroidTile::Handlers()
{
    return {
        On<&AsteroidTile::HandleEnterSet>(ET_ENTERED_SET, "AsteroidTile::HandleEnterSet"),
        On<&AsteroidTile::HandleExitSet>(ET_EXITED_SET, "AsteroidTile::HandleExitSet"),
    };
}

AsteroidTile::AsteroidTile(std::int32_t id) : ObjectClass(id)
{
    SetNiObject(new NiNode);
    // The tile is only a container. Its rocks are objects of their own in the set and have their
    // own collision settings.
    SetCollisionFlags(CFB_NO_COLLISIONS);
    BeScenery();
}

AsteroidTile::AsteroidTile(float edge_, std::int32_t asteroidCount_, float sizeFactor_) : AsteroidTile(0)
{
    edge = edge_;
    // A negative count makes an empty tile, and 5000 is cut to 1000.
    asteroidCount = std::clamp(asteroidCount_, 0, MOST_ASTEROIDS);
    sizeFactor = sizeFactor_;
}

void AsteroidTile::HandleEnterSet(RKEvent*)
{
    // A tile that still lists rocks must not be filled a second time.
    if (!GetContainingSet() || !asteroids.empty())
        return;
    DefineMissingAsteroidModels();
    // DrawPosition starts from the world location, which has to reflect the translation that the
    // field has just set.
    UpdateNodeOnly();
    Random::Seed(seed);
    for (std::int32_t i = 0; i < asteroidCount && GetContainingSet(); ++i) // naming an asteroid runs handlers
        AddAsteroid(*GetContainingSet());
    // In single player the generator goes back to an unpredictable sequence, or every later draw
    // in the game would follow from the tile's seed. In a match it simply runs on.
    if (!localMachine.IsMultiplayer())
        Random::Seed(Clock::Milliseconds());
}

// An asteroid that a script has taken to another set stays there.
void AsteroidTile::HandleExitSet(RKEvent* event)
{
    const auto* const exit = Cast<RKStringEvent>(event);
    // The list is emptied before the deletions start. HandleEnterSet fills only a tile with an
    // empty list, so this also lets a reused tile make new rocks.
    for (const DamageableObject* asteroid : std::exchange(asteroids, {}))
        if (SetClass* const set = asteroid ? asteroid->GetContainingSet() : nullptr)
            if (exit && exit->GetValue() == RKString(set->GetName()))
                set->DeleteObjectByID(asteroid->GetObjID());
}

// -- Making an asteroid -----------------------------------------------------------------------------------------------

void AsteroidTile::AddAsteroid(SetClass& set)
{
    DamageableObject* const asteroid = CreateAsteroid(set);
    // Holds the asteroid for the rest of the method, as it is still rotated after the set has
    // taken or refused it.
    const ObjectInUse inUse(asteroid);
    if (set.AddObjectToSet(asteroid, Format("Asteroid (Field Object) %u", asteroidCounter++).c_str()))
        asteroids.emplace_back(asteroid);
    else
        asteroid->RequestDestroy();
    // Drawn for a refused asteroid too, so the next ones get the same numbers either way.
    asteroid->Rotate(DrawAsteroidRotation());
    asteroid->UpdateNodeOnly();
}

DamageableObject* AsteroidTile::CreateAsteroid(const SetClass& set) const
{
    constexpr int mostRedraws = 30;
    constexpr float mass = 10000;

    // Each machine of a match makes its own asteroids, so they take none of the player's object IDs.
    localMachine.SetIgnoreClientIDForObjectCreation(true);
    auto* const asteroid = new DamageableObject(ASTEROID_MODELS[Random::Below(std::size(ASTEROID_MODELS))].name);
    // Switched back at once, so that only this one object is created without the client's ID.
    localMachine.SetIgnoreClientIDForObjectCreation(false);

    // The result is not used, but the draw moves the sequence on. Without it every later size,
    // position and rotation would differ.
    Random::Draw();
    // With a size factor of 10 a fraction of 0.5 gives 5.5 kilometres, which the division turns
    // into units. A negative factor works like its positive counterpart.
    const float radius = std::abs((Random::Fraction() + 0.05f) * sizeFactor / kilometersPerUnit);
    asteroid->SetScale(radius / asteroid->GetRadius()); // ignored without a model, when it is not finite

    NiPoint3 position = DrawPosition();
    // Tries at most 31 positions and keeps the last even if it is taken, so a crowded cube cannot
    // stall the game. Each redraw uses up three numbers, which is why the machines of a match must
    // agree on what is in the way.
    for (int redraws = 0; redraws < mostRedraws && !IsLocationFree(set, position, radius); ++redraws)
        position = DrawPosition();
    asteroid->SetTranslate(position);
    asteroid->SetHailable(false);
    asteroid->SetScannable(false);
    asteroid->SetStatic(true);
    asteroid->SetMass(mass);
    return asteroid;
}

NiPoint3 AsteroidTile::DrawPosition() const
{
    NiPoint3 position = GetWorldLocation();
    // Stays within half an edge of the centre on each axis: with an edge of 6 the offsets run from
    // -3 to 3. The axes are the world's, whatever the tile's rotation.
    for (int axis = 0; axis < 3; ++axis)
        position[axis] += (Random::Fraction() - 0.5f) * edge;
    return position;
}

bool AsteroidTile::IsLocationFree(const SetClass& set, const NiPoint3& position, float radius)
{
    const auto isObstructed = [&](const PlacementObject* placement) {
        return ObstructsPlacement(*placement, position, radius);
    };
    return !IsSpaceTaken(set, position, radius) &&
           std::ranges::none_of(PlacementObject::GetPlacementsInSet(&set), isObstructed);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void AsteroidTile::Fields(Record& record)
{
    ObjectClass::Fields(record);
    record.Values(edge, sizeFactor, seed, asteroidCount);
    record.List(asteroids, [&record](ObjRef<DamageableObject>& asteroid) { record.Ref(asteroid); }, 4);
    // The constructor's clamp does not cover a loaded count, so the limit is enforced here as
    // well.
    if (asteroidCount > MOST_ASTEROIDS)
        record.Fail();
}

// All tiles share this counter, so it is kept out of the fields of the single tile.
void AsteroidTile::CounterFields(Record& record) { record.Values(asteroidCounter); }
