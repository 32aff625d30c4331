#pragma once

#include "geometry/OBBModel.h"
#include "geometry/damage/ClipRecord.h"

// Cuts damage into the shapes of one level of a model, each of which has a `ClipRecord`.
//
// Everything happens in the space of the model's root. Shapes that have a transform of their own below it, or no OBB
// tree, show no damage; a merged model has none of these.
class DamageMeshClipper {
public:
    // The nodes and the settings must outlive it.
    DamageMeshClipper(OBBModel& trees_, DamageNodes& nodes_, const DamageSettings& settings_)
        : trees(&trees_), nodes(nodes_), settings(settings_)
    {}

    void SetEnabled(bool on) { enabled = on; } // while it is off, damage volumes are ignored

    void AddDamageVolume(const MetaVolume& volume);
    void ClipToVoxels(const DamagePiece& voxels_); // the hull's voxels, which must outlive it
    bool HasChanged() const;
    void Update(); // rebuilds the shapes that have changed

    // Gives an empty clipper clones of the shapes that reach into the piece, with their damage.
    void CloneRecords(const DamagePiece& piece, DamageMeshClipper& clone);

    std::span<const ClipRecord> GetRecords() const { return records; } // none before the first damage
    std::size_t FindRecord(const NiTriShape& shape) const;             // the number of records if it has none

private:
    void CreateRecords();

    const NiPointer<OBBModel> trees;
    DamageNodes& nodes;
    const DamageSettings& settings;
    const DamagePiece* voxels = nullptr; // null until the hull breaks
    bool enabled = false, hasRecords = false;
    std::vector<ClipRecord> records;
};
