/*
 * Supplies the behaviour that editor modes start from: it keeps the camera moving each frame and
 * turns clicks, drags and typed keys into calls on the editor, the camera or the command table.
 * Picking goes back through the editor, which asks the mode's own `CanSelect`.
 */
#include "screens/editor/EditorMode.h"

#include "framework/RKSystemWrapperClass.h"
#include "framework/input/RKInputManager.h"
#include "screens/editor/Editor.h"
#include "world/cameras/CameraObjectClass.h"

// Game time stands still in the editor, so the camera runs on the frame clock.
void EditorMode::Update()
{
    if (CameraObjectClass* camera = Editor::GetCamera())
        camera->Update(g_kSystemWrapper.GetTimeInSeconds());
}

ObjectClass* EditorMode::PickUnder(const RKMouseEvent& mouse) const
{
    const std::optional<Editor::Ray> ray = Editor::GetRay(mouse);
    return ray ? editor.PickObject(*ray) : nullptr;
}

void EditorMode::LeftClick(RKMouseEvent& mouse)
{
    // A click that hits nothing acceptable keeps the old selection.
    if (ObjectClass* object = PickUnder(mouse))
        editor.Select(object);
}

void EditorMode::LeftDrag(NiPoint2, RKMouseEvent&)
{
    if (CameraObjectClass* camera = Editor::GetCamera())
        TurnByMouse(*camera);
}

void EditorMode::TurnByMouse(BaseObjectClass& object)
{
    constexpr float radiansPerScreen = 2;
    const NiPoint2 movement = g_kInputManager.GetMouseDelta();
    // A movement of 0.25 turns the object by 2 * 0.25 = 0.5 radians.
    if (movement.x != 0)
        object.Rotate(NiMatrix3::Rotation(radiansPerScreen * movement.x, object.GetWorldUp()));
    // The second rotation uses the object's right axis in the world, so the node has to take up
    // the first one before that axis is read.
    object.UpdateNodeOnly();
    if (movement.y != 0)
        object.Rotate(NiMatrix3::Rotation(radiansPerScreen * movement.y, object.GetWorldRight()));
    object.UpdateNodeOnly();
}

void EditorMode::KeyChar(RKKeyboardEvent& key) { Editor::GetCommands().PostForKey(editor, key); }
