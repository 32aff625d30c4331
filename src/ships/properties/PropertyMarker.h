#pragma once

#include "engine/math/NiColor.h"
#include "engine/math/NiPoint3.h"
#include "engine/objects/NiExtraData.h"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

class NiNode;

// Tags a scene node as a marker: it is only displayed, and is no part of the model.
class DisplayModelExtraData : public NiExtraData {
    NI_CLASS(DisplayModelExtraData, NiExtraData)
};

// One line set of a marker, in the ship's model space.
struct MarkerLines {
    std::vector<NiPoint3> vertices;
    std::vector<NiColorA> colors;
    std::vector<std::uint8_t> joined; // 1: a line leads from this vertex to the next
    NiPoint3 center;                  // of the bounding sphere
    float radius = 0;
    std::optional<float> initialRadius; // until the first update; none: computed from the vertices
};

// The coloured lines that show a property's position, orientation and firing arc on a ship. The scene node is created
// when the marker is first shown and leaves the scene with its property. Markers are neither saved nor copied.
class PropertyMarker {
public:
    enum class Alpha { INHERITED, OPAQUE };

    PropertyMarker();
    ~PropertyMarker();

    // The length of the lines that only show a direction: a third of the host's bounding radius.
    static float GetScale(const NiNode& host);

    // Builds the lines or moves the existing ones. The marker is attached to `host` unless it already hangs under
    // `parent`.
    void Show(NiNode& host, const NiNode* parent, std::span<const MarkerLines> lines, Alpha alpha);
    void Hide();

private:
    void Build(std::span<const MarkerLines> lines, Alpha alpha);
    void Move(std::span<const MarkerLines> lines);

    NiPointer<NiNode> node;
};
