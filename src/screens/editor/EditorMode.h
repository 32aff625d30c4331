#pragma once

#include "engine/math/NiPoint2.h"

class BaseObjectClass;
class Editor;
class ObjectClass;
class RKKeyboardEvent;
class RKMouseEvent;

// What the mouse and the keys do in an editor, once its menu and dialogs have passed them by. In this base mode a click
// selects what `CanSelect` accepts, and a drag turns the camera.
class EditorMode {
public:
    explicit EditorMode(Editor& editor_) : editor(editor_) {}
    virtual ~EditorMode() = default;

    virtual void Activate() {}
    virtual void Deactivate() {}
    virtual void Update(); // each frame
    virtual bool CanSelect(const ObjectClass& /*object*/) const { return false; }

    // A click is a press and a release without movement between them.
    virtual void LeftClick(RKMouseEvent& mouse);
    virtual void LeftDrag(NiPoint2 lastPosition, RKMouseEvent& mouse);
    virtual void RightClick(RKMouseEvent& /*mouse*/) {}
    virtual void RightDrag(NiPoint2 /*lastPosition*/, RKMouseEvent& /*mouse*/) {}
    virtual void MouseMove(RKMouseEvent& /*mouse*/) {}

    virtual void KeyDown(RKKeyboardEvent& /*key*/) {}
    virtual void KeyChar(RKKeyboardEvent& key);
    virtual void KeyUp(RKKeyboardEvent& /*key*/) {}
    virtual void ReleaseKeys() {} // their releases will go elsewhere

protected:
    ObjectClass* PickUnder(const RKMouseEvent& mouse) const;
    static void TurnByMouse(BaseObjectClass& object); // by the mouse's movement in this frame

    Editor& editor;
};
