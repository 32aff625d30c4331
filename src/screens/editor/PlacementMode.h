#pragma once

#include "framework/objects/ObjRef.h"
#include "screens/editor/EditorMode.h"

#include <bitset>

class PlacementEditor;
class RKParagraph;
class Waypoint;

// The modes of the placement editor. In this plain one the cursor keys fly the camera, and a right click puts a
// waypoint on the grid. Each of the others shows a line of help.
class PlacementMode : public EditorMode {
public:
    explicit PlacementMode(PlacementEditor& editor_, const char* help_ = nullptr);

    virtual Waypoint* Insert(); // a new, selected waypoint at the origin; null without a rendered set

    void Activate() override;
    void Deactivate() override;
    void Update() override;
    bool CanSelect(const ObjectClass& object) const override;
    void RightClick(RKMouseEvent& mouse) override;
    void KeyDown(RKKeyboardEvent& key) override { SetKey(key, true); }
    void KeyChar(RKKeyboardEvent& key) override;
    void KeyUp(RKKeyboardEvent& key) override { SetKey(key, false); }
    void ReleaseKeys() override { heldKeys.reset(); }

protected:
    void Fly(BaseObjectClass& object) const; // along its own axes, by the keys that are held

    PlacementEditor& placementEditor;

private:
    enum FlightKey { FORWARD, BACK, RIGHT, LEFT, RISE, SINK, ROLL_LEFT, ROLL_RIGHT, FLIGHT_KEYS };

    void SetKey(RKKeyboardEvent& key, bool isDown);

    const char* help;
    ObjRef<RKParagraph> helpText;
    std::bitset<FLIGHT_KEYS> heldKeys;
};

// The next click links the waypoint under the cursor behind the selected one.
class AttachMode : public PlacementMode {
public:
    explicit AttachMode(PlacementEditor& editor_);
    bool CanSelect(const ObjectClass& object) const override;
    void LeftClick(RKMouseEvent& mouse) override;
};

// Each new waypoint is linked behind the selected one.
class PathMode : public PlacementMode {
public:
    explicit PathMode(PlacementEditor& editor_);
    Waypoint* Insert() override;
};

// Keys and drags move the selected object in place of the camera.
class MoveMode : public PlacementMode {
public:
    explicit MoveMode(PlacementEditor& editor_);
    void Update() override;
    void LeftDrag(NiPoint2 lastPosition, RKMouseEvent& mouse) override;
};
