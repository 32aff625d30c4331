#pragma once

#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiNode.h"
#include "geometry/damage/DamageSettings.h"

// The nodes below a model's root that hold the shapes which show its damage, with the render state of each kind. They
// are made with the first shape, so an undamaged ship has nothing more to update or draw.
class DamageNodes {
public:
    enum Layer { HULL, INNER, DEEP, RIM, LAYERS }; // in drawing order: the rim blends over the others
    static constexpr const char* NAMES[LAYERS] = {"Damage Hull", "Damage Inner", "Damage Deep", "Damage Rim"};

    DamageNodes(NiNode& root_, const DamageSettings& settings_) : root(&root_), settings(settings_) {}

    NiNode& GetRoot() const { return *root; }
    bool IsFlat() const { return isFlat; }
    void SetFlatDamage(bool on) { isFlat = on; } // before the first shape

    // Gives the shape this data, and makes the shape first if it is null. Null data removes it. A shape of the hull
    // layer takes its look from the original, a part of which it replaces.
    void Show(NiPointer<NiTriShape>& shape, Layer layer, NiTriShapeData* data, const NiTriShape* original = nullptr);

private:
    void CreateNodes();

    const NiPointer<NiNode> root;
    const DamageSettings& settings;
    bool isFlat = false;
    NiPointer<NiNode> nodes[LAYERS];
};
