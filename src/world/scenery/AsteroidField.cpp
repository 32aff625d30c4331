/*
 * Cuts a cube around the field into cells and lends a tile to each cell that has a ship nearby.
 * Entering a set starts the watch on its ships and builds the grid, Update then turns ship
 * positions into loans and returns, and leaving the set ends both. Returned tiles wait in
 * `spareTiles`, outside any set, and are lent again before a new one is made.
 */
#include "world/scenery/AsteroidField.h"

#include "framework/EventTypes.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "platform/Format.h"
#include "world/collision/ProximityCheck.h"
#include "world/scenery/AsteroidTile.h"
#include "world/sets/SetClass.h"

#include <algorithm>

ClassHandlers AsteroidField::Handlers()
{
    // The two unbound handlers get their event types in the constructor, as broadcasts, because
    // they react to other objects that enter and leave sets, not to the field itself.
    return {
        On<&AsteroidField::HandleEnterSet>(ET_ENTERED_SET, "AsteroidField::HandleEnterSet"),
        On<&AsteroidField::HandleExitSet>(ET_EXITED_SET, "AsteroidField::HandleExitSet"),
        On<&AsteroidField::HandleProximityEvent>(ET_PROXIMITY_ASTEROID_FIELD, "AsteroidField::HandleProximityEvent"),
        Unbound<&AsteroidField::HandleShipEnterSet>("AsteroidField::HandleShipEnterSet"),
        Unbound<&AsteroidField::HandleShipExitSet>("AsteroidField::HandleShipExitSet"),
    };
}

// The clamp bounds the grid: 64 tiles per axis already make 262,144 cells, and Update visits each
// of them.
AsteroidField::AsteroidField(std::int32_t id, std::int32_t tilesPerAxis_)
    : ObjectClass(id), tilesPerAxis(std::clamp(tilesPerAxis_, 0, MOST_TILES_PER_AXIS))
{
    SetNiObject(new NiNode);
    SetCollisionFlags(CFB_IN_PROXIMITY_MANAGER | CFB_COLLIDES_WITH_GROUP_3);
    BeScenery();
    if (id != 0) // a load brings the handlers back
        return;
    g_kEventManager.AddBroadcastHandler(ET_ENTERED_SET, this, HandlerName<&AsteroidField::HandleShipEnterSet>());
    g_kEventManager.AddBroadcastHandler(ET_EXITED_SET, this, HandlerName<&AsteroidField::HandleShipExitSet>());
}

AsteroidField::~AsteroidField() { DeleteAllTiles(); }

float AsteroidField::GetTileSize() const
{
    // With the defaults this is 2 * 10 / 3, about 6.67 units. Zero tiles must not reach the
    // division.
    return tilesPerAxis > 0 ? 2 * innerRadius / static_cast<float>(tilesPerAxis) : 0;
}

// -- Entering and leaving a set ---------------------------------------------------------------------------------------

void AsteroidField::HandleEnterSet(RKEvent* event)
{
    // Drops the check of an earlier set before a new one is made, so the field has at most one.
    StopWatchingShips();
    if (SetClass* const set = GetContainingSet(); set && set->GetProximityManager()) {
        WatchShips(*set);
        BuildGrid();
    }
    CallNextHandler(event);
}

void AsteroidField::HandleExitSet(RKEvent* event)
{
    StopWatchingShips();
    DeleteAllTiles();
    CallNextHandler(event);
}

// A cell's index is the seed of its rocks, so the order matters.
void AsteroidField::BuildGrid()
{
    DeleteAllTiles();
    // With the defaults the centres on an axis lie at -6.67, 0 and 6.67; the first is 0.5 * 6.67 -
    // 10. As z runs fastest, cell (1, 0, 2) gets index 1 * 9 + 0 * 3 + 2 = 11.
    const auto center = [this](int i) { return (static_cast<float>(i) + 0.5f) * GetTileSize() - innerRadius; };
    for (int x = 0; x < tilesPerAxis; ++x)
        for (int y = 0; y < tilesPerAxis; ++y)
            for (int z = 0; z < tilesPerAxis; ++z)
                cells.push_back({{center(x), center(y), center(z)}});
}

// Always by event: a tile must see its exit first, and a dying set may have posted its deletion already.
void AsteroidField::DeleteAllTiles()
{
    for (Cell& cell : cells)
        TakeTileBack(cell);
    cells.clear();
    // The loop above has moved the lent tiles to the spare ones, so this one posts the deletion of
    // both kinds.
    while (AsteroidTile* const tile = TakeSpareTile())
        g_kEventManager.AddEvent(NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, tile));
}

// -- Cells and tiles --------------------------------------------------------------------------------------------------

void AsteroidField::Update(float time)
{
    // Must come first, since IsShipNearCell reads the positions gathered here.
    CollectShipPositions();
    for (std::size_t i = 0; i < cells.size(); ++i) { // naming a tile runs handlers, which may clear the cells
        if (!IsShipNearCell(cells[i]))
            TakeTileBack(cells[i]);
        else if (!cells[i].tile)
            LendTile(i);
    }
    ObjectClass::Update(time);
}

bool AsteroidField::IsShipNearCell(const Cell& cell) const
{
    if (shipPositions.empty())
        return false;
    const NiPoint3 center = GetNode()->GetWorld().Apply(cell.offset);
    // Compared with squared distances, which saves the root. With the defaults it is 2 * 160,000 +
    // 44, a reach of about 566 units.
    const float sqrReach = 2 * ACTIVATION_DISTANCE * ACTIVATION_DISTANCE + GetTileSize() * GetTileSize();
    return std::ranges::any_of(shipPositions,
                               [&](const NiPoint3& ship) { return (ship - center).SqrLength() <= sqrReach; });
}

// The field's rotation and scale do not apply to the rocks.
void AsteroidField::LendTile(std::size_t cellIndex)
{
    const NiPoint3 position = GetWorldLocation() + cells[cellIndex].offset;
    AsteroidTile* tile = TakeSpareTile();
    if (!tile)
        tile = CreateTile();
    // Position and seed must be set before the tile joins the set, because entering makes it place
    // its rocks from both.
    tile->SetTranslate(position);
    tile->SetCellIndex(cellIndex);
    // Naming a new tile in CreateTile can run handlers, so the set and the index are looked at
    // only now. A tile that finds no place is posted for deletion.
    SetClass* const set = GetContainingSet();
    if (set && cellIndex < cells.size() && set->AddObjectToSet(tile, tile->GetName()))
        cells[cellIndex].tile = tile;
    else
        g_kEventManager.AddEvent(NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, tile));
}

// A tile that something else has taken out of its set is no longer the field's.
void AsteroidField::TakeTileBack(Cell& cell)
{
    // The cell lets go first, so it is empty whatever the removal below sets off.
    const AsteroidTile* const tile = std::exchange(cell.tile, {});
    if (!tile || !tile->GetContainingSet())
        return;
    // Leaving the set makes the tile delete its rocks, while the tile itself lives on as a spare
    // one.
    tile->GetContainingSet()->RemoveObjectByID(tile->GetObjID());
    spareTiles.emplace_back(tile);
}

AsteroidTile* AsteroidField::TakeSpareTile()
{
    // Afterwards every entry is a live tile in no set, so the last one can be handed out
    // unchecked.
    ForgetLostSpareTiles();
    if (spareTiles.empty())
        return nullptr;
    AsteroidTile* const tile = spareTiles.back();
    spareTiles.pop_back();
    return tile;
}

AsteroidTile* AsteroidField::CreateTile()
{
    auto* const tile = new AsteroidTile(GetTileSize(), asteroidsPerTile, sizeFactor);
    // The counter is saved with the field, so numbering goes on after a load instead of starting
    // again at 0.
    tile->SetName(Format("%s Tile %u", GetName() ? GetName() : "", tileCounter++).c_str());
    return tile;
}

// Scripts can delete a spare tile, or put it into a set.
void AsteroidField::ForgetLostSpareTiles()
{
    std::erase_if(spareTiles, [](const AsteroidTile* tile) { return !tile || tile->GetContainingSet(); });
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void AsteroidField::Fields(Record& record)
{
    ObjectClass::Fields(record);
    record.Values(outerRadius, innerRadius);
    record.Ref(check);
    // SpareTileFields dereferences each tile when saving, so the null entries have to go first.
    if (record.IsSaving())
        ForgetLostSpareTiles();
    // Spare tiles are stored whole, inside the field's own record. Those lent to cells are stored
    // as references only.
    record.List(spareTiles, [&](ObjRef<AsteroidTile>& tile) { SpareTileFields(record, tile); }, 8);
    const auto cellFields = [&record](Cell& cell) {
        record.Ref(cell.tile);
        record.Values(cell.offset);
    };
    record.List(cells, cellFields, 16);
    record.List(nearShips, [&record](ObjRef<ObjectClass>& ship) { record.Ref(ship); }, 4);
    record.Values(tilesPerAxis, asteroidsPerTile, sizeFactor, tileCounter);
    // A loaded value has not passed the constructor's clamp, so the upper limit is tested again.
    if (tilesPerAxis > MOST_TILES_PER_AXIS)
        record.Fail();
}

void AsteroidField::SpareTileFields(Record& record, ObjRef<AsteroidTile>& tile)
{
    if (record.IsLoading())
        tile = LoadObject<AsteroidTile>(record.GetStream());
    // Loading fails when no tile comes out of the stream, saving when the tile cannot write
    // itself.
    if (record.IsLoading() ? !tile : record.IsSaving() && !tile->Serialize(record.GetStream()))
        record.Fail();
}
