#pragma once

#include "world/objects/ObjectClass.h"

#include <vector>

class AsteroidTile;
class ProximityCheck;

// An invisible cube that fills with asteroids wherever ships are. It is cut into cells, and each cell near a ship gets
// an AsteroidTile, which makes the rocks. A cell that all ships have left gives its tile back for reuse.
//
// The cells are laid out when the field enters a set, which must have a proximity manager. A tile keeps the settings
// that the field had when it made the tile.
class AsteroidField : public ObjectClass {
    RK_CLASS(AsteroidField, ObjectClass, CT_ASTEROID_FIELD, Creatable{}, OwnHandlers{}, ClassFlags{KEPT_IN_CLASS_LISTS})

    static constexpr std::int32_t DEFAULT_TILES_PER_AXIS = 3, MOST_TILES_PER_AXIS = 64;

    // With fewer than one tile per axis the field has no cells.
    explicit AsteroidField(std::int32_t id = 0, std::int32_t tilesPerAxis_ = DEFAULT_TILES_PER_AXIS);
    ~AsteroidField() override;

    void Update(float time) override;

    // The field only considers ships within (outer radius + 400) * 1.42 of its centre.
    float GetOuterFieldRadius() const { return outerRadius; }
    void SetOuterFieldRadius(float radius);
    float GetInnerFieldRadius() const { return innerRadius; } // half the edge of the cube
    void SetInnerFieldRadius(float radius) { innerRadius = radius; }
    std::int32_t GetNumAsteroidsPerTile() const { return asteroidsPerTile; }
    void SetNumAsteroidsPerTile(std::int32_t count) { asteroidsPerTile = count; }
    float GetAsteroidSizeFactor() const { return sizeFactor; } // about the radius of the largest rock, in kilometres
    void SetAsteroidSizeFactor(float factor) { sizeFactor = factor; }
    float GetTileSize() const;

    bool IsShipInside(const ObjectClass* ship) const; // within the inner radius

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    // A cell gets its rocks when a ship is about 1.4 times as far away as this.
    static constexpr float ACTIVATION_DISTANCE = 400;

    struct Cell {
        NiPoint3 offset; // of its centre from the field's
        ObjRef<AsteroidTile> tile = {};
    };

    void HandleEnterSet(RKEvent* event);
    void HandleExitSet(RKEvent* event);
    void BuildGrid();
    void DeleteAllTiles();
    bool IsShipNearCell(const Cell& cell) const;
    void LendTile(std::size_t cellIndex);
    void TakeTileBack(Cell& cell);
    AsteroidTile* TakeSpareTile();
    AsteroidTile* CreateTile();
    void ForgetLostSpareTiles();
    void SpareTileFields(Record& record, ObjRef<AsteroidTile>& tile);

    // _Ships
    void WatchShips(SetClass& set);
    void StopWatchingShips();
    void CollectShipPositions();
    void HandleShipEnterSet(RKEvent* event);
    void HandleShipExitSet(RKEvent* event);
    void HandleProximityEvent(RKEvent* event);

    float outerRadius = 20, innerRadius = 10;
    std::int32_t tilesPerAxis, asteroidsPerTile = 2;
    float sizeFactor = 10;
    std::uint32_t tileCounter = 0; // numbers the tiles' names

    std::vector<Cell> cells;
    std::vector<ObjRef<AsteroidTile>> spareTiles; // in no set, so the field saves and deletes them

    ObjRef<ProximityCheck> check;
    std::vector<ObjRef<ObjectClass>> nearShips; // those inside the check
    std::vector<NiPoint3> shipPositions;        // of those that count in this update
};
