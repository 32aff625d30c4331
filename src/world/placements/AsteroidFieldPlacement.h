#pragma once

#include "world/placements/PlacementObject.h"

class AsteroidField;

// A placement that holds the settings of an asteroid field and creates the field in its set. The editor draws the
// field's extent as a wire sphere around the marker.
//
// Changed settings take effect at the next `ConfigField`. Deleting the placement leaves the field.
class AsteroidFieldPlacement : public PlacementObject {
    RK_CLASS(AsteroidFieldPlacement, PlacementObject, CT_ASTEROID_FIELD_PLACEMENT, Creatable{}, OwnHandlers{},
             ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit AsteroidFieldPlacement(std::int32_t id) : PlacementObject(id) {}
    AsteroidFieldPlacement(const char* name, const char* setName, const char* modelFile);

    float GetFieldRadius() const { return fieldRadius; }
    void SetFieldRadius(float radius);
    std::int32_t GetNumTilesPerAxis() const { return tilesPerAxis; }
    void SetNumTilesPerAxis(std::int32_t count) { tilesPerAxis = count; }
    std::int32_t GetNumAsteroidsPerTile() const { return asteroidsPerTile; }
    void SetNumAsteroidsPerTile(std::int32_t count) { asteroidsPerTile = count; }
    float GetAsteroidSizeFactor() const { return asteroidSizeFactor; }
    void SetAsteroidSizeFactor(float factor);

    AsteroidField* GetField() const; // null unless it is in the placement's set
    void ConfigField();              // replaces the field by one with the current settings

    void Fields(Record& record) override;

protected:
    const char* GetScriptLabel() const override { return "Asteroid Field Position"; }
    void WritePlacementBody(ScriptWriter& script) const override;

private:
    void FitRadiusSphere();

    float fieldRadius = 1000;
    std::int32_t tilesPerAxis = 3, asteroidsPerTile = 2;
    float asteroidSizeFactor = 10;
    ObjRef<AsteroidField> field;
};
