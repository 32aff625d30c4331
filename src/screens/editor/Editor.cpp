/*
 * Holds what the in-game editors share: the ring that links them, the camera they look through and
 * the selection. `CreateEditors` builds the ring, and `SwitchToEditor` exchanges the one that is
 * shown while the others wait in the ring. The camera references are static, so all editors use
 * the same camera; it is made when an editor gains the focus and removed when the editors are
 * destroyed. Each frame `Update` runs the mode, then the status, then the red drawing, so an
 * editor needs a mode before it becomes active.
 */
#include "screens/editor/Editor.h"

#include "framework/GameClock.h"
#include "screens/TopWindow.h"
#include "screens/editor/BackgroundEditor.h"
#include "screens/editor/PlacementEditor.h"
#include "ui/text/RKParagraph.h"
#include "ui/windows/RKDialogWindow.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/objects/ObjectClass.h"
#include "world/sets/SetManager.h"

// -- The ring of editors ----------------------------------------------------------------------------------------------

Editor::Editor() : MainWindow(MWT_EDITOR, 1, 1) { SetNotVisible(); }

// Placements, lights and grids have run on the frame clock, and would leap at their next update by game time.
Editor::~Editor()
{
    RemoveEditorCamera();
    Select(nullptr);
    g_kSetManager.SetAllUpdateTimes(gameClock.gameTime);
    // Each pass takes one editor out of the ring and then deletes it. Its own `nextEditor` is
    // empty by then, so its destructor skips this loop. With editors A and B, A's next becomes A
    // itself, B is deleted, and the loop ends.
    while (nextEditor && nextEditor != this) {
        Editor* const other = nextEditor;
        nextEditor = std::exchange(other->nextEditor, {});
        delete other;
    }
}

Editor* Editor::CreateEditors()
{
    // Past this point themed dialogs are used without a null check, for instance when the
    // background editor's constructor passes its own to `AddDialog`.
    if (!g_kUIThemeManager.GetCurrentTheme())
        return nullptr;
    Editor *const placements = new PlacementEditor, *const backdrops = new BackgroundEditor;
    placements->nextEditor = placements->previousEditor = backdrops;
    backdrops->nextEditor = backdrops->previousEditor = placements;
    // Menu and mode are set up here and not in the base constructor, where the virtual calls would
    // not reach the subclass.
    placements->CreateMenu("Placement Editor");
    placements->SetDefaultMode();
    backdrops->CreateMenu("Background Editor");
    backdrops->SetDefaultMode();
    return placements;
}

void Editor::DestroyEditors()
{
    // Deleting the shown editor is enough, as its destructor deletes the rest of the ring.
    if (TopWindow* top = TopWindow::GetTopWindow())
        top->DeleteChild(top->FindMainWindow(MWT_EDITOR));
}

// The new one takes the focus before the old one goes, or another view would get it in between.
void Editor::SwitchToEditor(Editor* editor)
{
    TopWindow* top = TopWindow::GetTopWindow();
    MainWindow* shown = top ? top->FindMainWindow(MWT_EDITOR) : nullptr;
    if (!shown || !editor || editor == shown)
        return;
    const bool wasActive = shown->IsWindowActive();
    top->InsertChild(top->FindPos(shown), editor);
    if (wasActive)
        top->MoveToFront(editor);
    // Removed but not deleted: the old editor stays in the ring and can be shown again.
    top->RemoveChild(shown);
}

void Editor::GotFocus(bool update)
{
    MainWindow::GotFocus(update);
    SetVisible(update);
    CreateEditorCamera();
}

void Editor::LostFocus(bool update)
{
    MainWindow::LostFocus(update);
    // The release of a held button may go to another view from now on. Without this reset the
    // button would still count as held when the focus returns.
    leftButton = rightButton = {};
    if (mode)
        mode->ReleaseKeys();
}

void Editor::SetMode(EditorMode* newMode)
{
    // Setting the current mode again must not restart it. A different mode must not be null,
    // because it is activated without a check.
    if (newMode == mode)
        return;
    if (mode)
        mode->Deactivate();
    mode = newMode;
    mode->Activate();
}

// -- The camera -------------------------------------------------------------------------------------------------------

SetClass* Editor::GetSet() { return g_kSetManager.GetRenderedSet(); }

CameraObjectClass* Editor::GetCamera() { return GetSet() ? GetSet()->GetActiveCamera() : nullptr; }

std::optional<Editor::Ray> Editor::GetRay(const RKMouseEvent& mouse)
{
    const NiCamera* camera = GetSet() ? GetSet()->GetActiveNiCamera() : nullptr;
    Ray ray;
    if (!camera || !mouse.GetPickRay(*camera, ray.origin, ray.direction))
        return std::nullopt;
    return ray;
}

void Editor::CreateEditorCamera()
{
    constexpr const char* name = "EditorCamera";
    // Nothing is done while the editor's camera is the active one. After a change of set or of
    // active camera, it is made anew in the rendered set.
    if (!GetSet() || (editorCamera && editorCamera == GetCamera()))
        return;
    // This comes first because it can make the former camera active again. Otherwise
    // `formerCamera` below could become the editor's own old camera. Clearing the name then makes
    // room for the new one.
    RemoveEditorCamera();
    GetSet()->DeleteCameraFromSet(name);
    formerCamera = GetCamera();
    const NiPoint3 position = formerCamera ? formerCamera->GetWorldLocation() : NiPoint3::ZERO;
    // On failure `editorCamera` stays empty, so the next gain of focus tries again.
    if (!GetSet()->CreateCamera(position.x, position.y, position.z, 0, 0, 0, 0, name))
        return;
    GetSet()->SetActiveCamera(name);
    editorCamera = GetCamera();
}

void Editor::RemoveEditorCamera()
{
    // The reference is emptied at once, so a second call finds nothing to remove.
    const CameraObjectClass* camera = std::exchange(editorCamera, {});
    SetClass* set = camera ? camera->GetContainingSet() : nullptr;
    if (!set)
        return;
    // The former camera is activated before the editor's is removed, and only if it is still in
    // the same set.
    if (formerCamera && formerCamera->GetContainingSet() == set)
        set->SetActiveCamera(formerCamera->GetName());
    if (CameraObjectClass* removed = set->RemoveCameraFromSet(camera->GetName()))
        removed->RequestDestroy(); // not by an event, which a save that follows would have to keep
}

// -- The selection ----------------------------------------------------------------------------------------------------

// Shapes draw with a snapshot of their properties. This takes one while red properties stand in for the real ones, so
// the model stays red until its next `UpdateProperties` although nothing in it has changed.
static void DrawRed(NiAVObject& object)
{
    // These counted pointers keep the original properties alive while the red ones take their
    // place on the object.
    const NiPointer<NiProperty> colors = object.GetProperty(NiProperty::VERTEX_COLOR);
    const NiPointer<NiProperty> material = object.GetProperty(NiProperty::MATERIAL);
    // Only a property that the object has itself is replaced, so putting the originals back leaves
    // nothing red attached.
    if (colors)
        object.AttachProperty(
            new NiVertexColorProperty(NiVertexColorProperty::SOURCE_IGNORE, NiVertexColorProperty::LIGHTING_E));
    if (material) {
        auto* red = new NiMaterialProperty;
        red->ambient = red->diffuse = red->emissive = {1, 0, 0};
        object.AttachProperty(red);
    }
    if (colors || material)
        object.UpdateProperties();
    // The children follow while the red is still attached here, so those that inherit their
    // properties from this object get it too.
    for (const NiPointer<NiAVObject>& child : object.GetChildren())
        if (child)
            DrawRed(*child);
    for (NiProperty* original : {colors.Get(), material.Get()})
        if (original)
            object.AttachProperty(original);
}

ObjectClass* Editor::GetSelected() const
{
    // After a change of set the reference is kept but does not count. The object is selected again
    // once its set is the rendered one.
    return selected && GetSet() && selected->GetContainingSet() == GetSet() ? selected.Get() : nullptr;
}

void Editor::Select(ObjectClass* object)
{
    // Takes the red off the old object. It uses the reference itself, so an object outside the
    // rendered set is restored as well.
    if (selected)
        selected->GetNode()->UpdateProperties();
    selected = object;
    UpdateSelectionLabel();
}

// The red is renewed each frame, because the set takes new snapshots whenever its members or lights change.
void Editor::Update(float)
{
    const ObjectInUse inUse(this);
    if (!IsWindowActive())
        return;
    mode->Update();
    UpdateStatus();
    if (const ObjectClass* object = GetSelected(); object && object->GetNiObject())
        DrawRed(*object->GetNiObject());
}

void Editor::SelectNeighbour(bool next)
{
    const SetClass* set = GetSet();
    BaseObjectClass* candidate = GetSelected();
    // The number of steps is limited to the number of objects, so the search ends even if the mode
    // accepts none of them. The selection then stays as it is.
    for (auto steps = set ? set->GetObjects().GetCount() : 0; steps > 0; --steps) {
        candidate = next ? set->GetNextObject(candidate) : set->GetPreviousObject(candidate);
        if (auto* object = Cast<ObjectClass>(candidate); object && mode->CanSelect(*object))
            return Select(object);
    }
}

ObjectClass* Editor::PickObject(const Ray& ray) const
{
    SetClass* set = GetSet();
    if (!set)
        return nullptr;
    ObjectClass* nearest = nullptr;
    float nearestDistance = 1e20f;
    NiPickRecord hit;
    set->SetPickRay(ray.origin, ray.direction, false);
    // Every candidate is compared, so their order does not matter. One that the mode rejects does
    // not hide what lies behind it: with a rejected hit at 50 and accepted ones at 120 and 80, the
    // one at 80 wins.
    while (BaseObjectClass* candidate = set->GetNextPickCandidate(&hit)) {
        auto* object = Cast<ObjectClass>(candidate);
        if (object && hit.distance < nearestDistance && mode->CanSelect(*object)) {
            nearest = object;
            nearestDistance = hit.distance;
        }
    }
    return nearest;
}

void Editor::UpdateSelectionLabel()
{
    const ObjectClass* object = GetSelected();
    const RKString text = object && object->GetName() ? object->GetName() : "{unnamed}";
    // A label with an outdated text is deleted, which empties the reference, and a new one is made
    // below.
    if (selectionLabel && (!object || selectionLabel->GetString() != text))
        DeleteChild(selectionLabel);
    if (!object)
        return;
    if (!selectionLabel) {
        selectionLabel = new RKParagraph(text);
        selectionLabel->SetNoFocus();
        AddChild(selectionLabel);
    }
    const NiCamera* camera = GetSet()->GetActiveNiCamera();
    float x = 0, y = 0;
    // Without a camera or a screen position the label goes to the middle.
    if (!camera || !camera->WorldToScreen(object->GetWorldLocation(), x, y))
        x = y = 0.5f;
    // The projection counts y from the bottom and the pane from the top, so 0.8 becomes 0.2.
    selectionLabel->SetPosition(x, 1 - y);
}
