/*
 * Lets a NineSlice stand in the interface as an object of its own. The settings live in the
 * slices: setters with an update flag write there and lay the frame out again unless the flag is
 * false. Releasing, moving and clipping go straight to the quads that the slices hold.
 */
#pragma once

#include "ui/RKUIObject.h"
#include "ui/drawing/NineSlice.h"

// A border of nine icons around an area: what windows are framed with.
class RKFrame : public RKUIObject {
    RK_CLASS(RKFrame, RKUIObject, 515, Creatable{}, OwnHandlers{})

    explicit RKFrame(std::int32_t id = 0) : RKUIObject(id) {}
    RKFrame(const char* groupName, std::int32_t firstIcon, const RKRect& bounds, float scale = 1,
            std::int32_t stretchType = NineSlice::STRETCH_TO_FIT);

    const char* GetIconGroupName() const { return slices.groupName.Get(); }
    void SetIconGroupName(const char* name, bool update = true);
    void SetFirstIconNum(std::int32_t number, bool update = true) { Set(slices.firstIcon, number, update); }
    void SetScale(float scale, bool update = true) { Set(slices.scale, scale, update); }
    // For a value outside NineSlice::Fit, NineSlice::Layout lays no pieces and leaves the whole
    // bounds as the inner area.
    void SetStretchType(std::int32_t type, bool update = true) { Set(slices.fit, type, update); }
    // A set of bits: 1 for top and bottom, 2 for the sides, 3 for both.
    void SetEdgeStretch(std::int32_t edges, bool update = true) { Set(slices.edgeStretch, edges, update); }
    std::int32_t GetEdgeStretch() const { return slices.edgeStretch; }

    RKRect GetInnerRect() const { return slices.inner; } // inside the border, as the last layout left it
    const NiColorA& GetNiColor() const { return slices.color; }
    void SetNiColor(float r, float g, float b, float a) { slices.color = {r, g, b, a}; } // for the next layout

    void Layout() override;
    void ReleaseQuads() override { slices.quads.Release(); }
    void OffsetQuads(NiPoint2 delta) override { slices.quads.Offset(delta); }
    void ClipQuads(const RKRect& clip) override { slices.quads.ClipTo(clip); }

    void Fields(Record& record) override;

private:
    // To change several settings, pass false for all but the last, so that the quads are built
    // only once.
    template <class T> void Set(T& field, T value, bool update)
    {
        field = value;
        if (update)
            Layout();
    }

    NineSlice slices;
};
