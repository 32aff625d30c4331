#pragma once

#include "world/objects/ObjectClass.h"

#include <vector>

class DamageableObject;

// One cube of an asteroid field. It fills itself with asteroids when it enters a set, and deletes them when it leaves.
//
// Models, sizes, positions and rotations all follow from the tile's seed, so every player of a match sees the same
// rocks. That holds only while each random number is drawn in the same order, including the one that is discarded.
class AsteroidTile : public ObjectClass {
    RK_CLASS(AsteroidTile, ObjectClass, CT_ASTEROID_TILE, Creatable{}, OwnHandlers{}, SeenAs{"ObjectClass"},
             ClassFlags{KEPT_IN_CLASS_LISTS})

    static constexpr std::int32_t MOST_ASTEROIDS = 1000;

    explicit AsteroidTile(std::int32_t id = 0);
    AsteroidTile(float edge_, std::int32_t asteroidCount_, float sizeFactor_);

    void SetCellIndex(std::size_t index) { seed = FIRST_SEED + static_cast<std::uint32_t>(index); }

    void Fields(Record& record) override;
    static void CounterFields(Record& record); // the number in the name of the next asteroid

    static ClassHandlers Handlers();

private:
    static constexpr std::uint32_t FIRST_SEED = 0x10ABCDEF;

    void HandleEnterSet(RKEvent* event);
    void HandleExitSet(RKEvent* event);
    void AddAsteroid(SetClass& set);
    DamageableObject* CreateAsteroid(const SetClass& set) const;
    NiPoint3 DrawPosition() const;
    static bool IsLocationFree(const SetClass& set, const NiPoint3& position, float radius);

    float edge = 0;
    float sizeFactor = 10; // radii run from 0.05 to 1.05 times this, in kilometres
    std::int32_t asteroidCount = 3;
    std::uint32_t seed = FIRST_SEED;
    std::vector<ObjRef<DamageableObject>> asteroids;

    static inline std::uint32_t asteroidCounter = 0;
};
