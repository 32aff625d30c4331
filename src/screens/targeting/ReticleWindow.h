#pragma once

#include "screens/targeting/ReticleProjection.h"
#include "ui/RKPane.h"

#include <array>

class ObjectClass;
class ReticleManagerWindow;
class RKIcon;

// Marks one object: with four corners while it is on the screen, and otherwise with an arrow at the edge of the part of
// the screen that the panels leave free. A reticle covers the whole screen and works as a child of the
// ReticleManagerWindow.
class ReticleWindow : public RKPane {
    RK_CLASS(ReticleWindow, RKPane, CT_RETICLE_WINDOW, Creatable{})

    // The icons of the group "TargetArrow".
    enum Arrow : std::int32_t { UP_LEFT, UP, UP_RIGHT, LEFT, RIGHT, DOWN_LEFT, DOWN, DOWN_RIGHT, NO_ARROW };

    explicit ReticleWindow(std::int32_t id) : RKPane(id) {} // for loads
    ReticleWindow();

    ObjectClass* GetTarget() const;
    virtual void SetTarget(std::int32_t objectID);
    void SetReticleColor(const NiColorA& color); // of corners and arrow

    // Each frame: first all reticles place their marks, then their texts, which keep clear of the marks of others.
    virtual void PlaceMark();
    void Update(float time);
    virtual void RecalcBounds(); // measures icons and texts again, after the screen's size in pixels has changed

    const RKRect& GetScreenRect() const { return screenRect; } // of the corners or the arrow, as last placed
    Arrow GetArrow() const;                                    // NO_ARROW while the corners show

    static RKRect GetFreeArea(); // what panels and subtitles leave free in the current view; asks a script
    void SetArrowArea(const RKRect& area);

    void LayoutChanged() override;
    void Fields(Record& record) override;

protected:
    static constexpr const char* ICON_GROUP = "ReticleTextures";

    // The helpers for a reticle's pieces accept null, since scripts can delete any widget. They leave alone what is
    // right already, so a piece that keeps its size keeps its quads.
    static void Show(RKUIObject* piece, bool on);
    static void Put(RKUIObject* piece, const RKRect& rect); // and shows it
    static void PutAt(RKUIObject* piece, NiPoint2 position);
    static NiPoint2 GetPixel(); // in fractions of the screen

    bool IsMarked() const { return isMarked; } // there is something to show
    ReticleManagerWindow* GetManager() const;
    NiPoint2 GetCornerSize() const;
    NiPoint2 KeepInFreeArea(const RKRect& piece) const; // the nearest position at which nothing covers it
    ReticleProjection::Point Project(const NiPoint3& point) const;

    virtual bool IsInView(const ObjectClass& object) const; // whether its set is the one that is shown
    // Follows the placement of corners or arrow.
    virtual void PlaceDetails(ObjectClass& /*object*/, float /*time*/) {}

private:
    enum Corner { UPPER_LEFT, UPPER_RIGHT, LOWER_LEFT, LOWER_RIGHT, CORNERS };

    bool PlaceOverTarget(const ObjectClass& object);
    void PlaceCorners(NiPoint2 center, NiPoint2 size);
    void PlaceArrow(NiPoint2 position);

    ObjRef<ObjectClass> target;
    std::array<ObjRef<RKIcon>, CORNERS> corners;
    ObjRef<RKIcon> arrow; // the only child of the arrow area
    RKRect screenRect;
    bool isMarked = false;
};
