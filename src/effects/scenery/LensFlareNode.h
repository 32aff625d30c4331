#pragma once

#include "engine/scene/NiNode.h"
#include "framework/objects/ObjRef.h"
#include "framework/texts/OptionalText.h"

#include <span>

class BaseObjectClass;
class SetClass;

// One disc of a lens flare. It is a fan of triangles, and each shows the whole texture as a wedge: the middle of the
// texture's lower edge lies at the centre of the disc, and its upper edge on the rim.
struct FlareElement {
    static constexpr std::int32_t MOST_SEGMENTS = 32767;

    std::int32_t segments = 1;
    OptionalText texture = {}; // without one the disc is white; if the file is missing, the disc is left out
    float position = 0;        // 0 is the source and 1 the middle of the view
    float size = 0;            // the radius, as the tangent of the angle under which it is seen
    float wobbleSpeed = 0, wobbleAmplitude = 0; // of the rim: radians a second, and a fraction of the radius
};

// Where the light of a lens flare comes from.
struct FlareSource {
    // From an infinite distance along an axis of the object, or from the object itself.
    enum Mode : std::int32_t { PLUS_X, PLUS_Y, PLUS_Z, MINUS_X, MINUS_Y, MINUS_Z, POSITION };

    ObjRef<BaseObjectClass> object;
    Mode mode = PLUS_X;
};

// The discs of a lens flare. The node hangs under a set's foreground root, which follows the camera, and lines the
// discs up for each camera that draws it. Once a frame it tests whether the source can be seen, and fades in or out by
// one step of seven.
class LensFlareNode : public NiNode {
public:
    LensFlareNode(const SetClass& set_, const FlareSource& source_, std::span<const FlareElement> elements);

    void SetSource(const FlareSource& newSource) { source = newSource; }
    float GetVisibility() const { return material->alpha; } // 0 to 1
    void SetVisibility(float fraction) { material->alpha = fraction; }
    bool PreDisplay(NiCamera& camera) override;

private:
    struct Disc {
        NiPointer<NiAVObject> shape;
        float position, size;
    };

    const BaseObjectClass* FindSource() const; // null unless it is in the set
    NiPoint3 GetDirectionOf(const BaseObjectClass& object, const NiPoint3& eye) const;
    bool IsVisible(const BaseObjectClass& object, const NiCamera& camera) const;
    void Fade(const BaseObjectClass* object, const NiCamera& camera);
    void PlaceDiscs(const NiCamera& camera);

    const ObjRef<SetClass> set;
    FlareSource source;
    std::vector<Disc> discs;
    NiPointer<NiMaterialProperty> material; // its alpha is the flare's visibility
    NiPoint3 direction;                     // in which the source was last found
    std::optional<std::uint32_t> fadedFrame;
};
