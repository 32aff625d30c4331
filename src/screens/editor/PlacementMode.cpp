/*
 * Turns the placement editor's input into flight, new waypoints and links between them. Key events
 * set or clear bits in `heldKeys`; Update later reads the bits, and Fly moves the camera or, in
 * MoveMode, the selected object. A right click finds a point on a grid, calls the virtual Insert
 * and then places the result, so PathMode links its waypoints by overriding Insert alone. The
 * editor's selection is the state that the modes share: Insert changes it, and AttachMode,
 * PathMode and MoveMode read it.
 */
#include "screens/editor/PlacementMode.h"

#include "framework/RKSystemWrapperClass.h"
#include "framework/input/RKInputManager.h"
#include "screens/editor/PlacementEditor.h"
#include "ui/text/RKParagraph.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/placements/GridClass.h"
#include "world/placements/Waypoint.h"
#include "world/sets/SetClass.h"

PlacementMode::PlacementMode(PlacementEditor& editor_, const char* help_)
    : EditorMode(editor_), placementEditor(editor_), help(help_)
{}

// The help is wrapped so that it stays clear of the menu, and ends a line above the status line.
void PlacementMode::Activate()
{
    constexpr float wrapWidth = 0.38f;
    if (!help)
        return;
    helpText = new RKParagraph(help, wrapWidth, nullptr, nullptr, 0,
                               RKParagraph::RKPF_READ_ONLY | RKParagraph::RKPF_WORD_WRAP);
    helpText->SetNoFocus();
    // A width of 0.38 puts the left edge at (1 - 0.38) / 2 = 0.31, which centres the text. A
    // height of 0.02 puts the top at 0.96, so the text ends at 0.98.
    editor.AddChild(helpText, (1 - helpText->GetWidth()) / 2, 1 - 2 * helpText->GetHeight());
}

void PlacementMode::Deactivate()
{
    // A key still held now may be let go after another mode has taken over. Its bit would then
    // stay set and cause movement when this mode came back.
    ReleaseKeys();
    editor.DeleteChild(helpText);
}

bool PlacementMode::CanSelect(const ObjectClass& object) const
{
    return object.IsTypeOf(CT_SHIP) || object.IsTypeOf(CT_PLACEMENT);
}

// -- Flying -----------------------------------------------------------------------------------------------------------

void PlacementMode::SetKey(RKKeyboardEvent& key, bool isDown)
{
    // The order must match FlightKey, because the index in this table becomes the bit in
    // `heldKeys`: WC_HOME is at index 5, which is SINK.
    constexpr std::int32_t codes[FLIGHT_KEYS] = {WC_UP,     WC_DOWN, WC_RIGHT, WC_LEFT,
                                                 WC_PAGEUP, WC_HOME, WC_END,   WC_PAGEDOWN};
    const auto found = std::ranges::find(codes, key.GetUnicode());
    if (found == std::end(codes))
        return;
    heldKeys[static_cast<std::size_t>(found - codes)] = isDown;
    key.SetHandled();
}

void PlacementMode::KeyChar(RKKeyboardEvent& key)
{
    EditorMode::KeyChar(key);
    if (key.GetUnicode() == '-' || key.GetUnicode() == '=') {
        placementEditor.ChangeCameraSpeed(key.GetUnicode() == '=');
        key.SetHandled();
    }
    PlacementEditor::GetCommands().PostForKey(placementEditor, key);
}

void PlacementMode::Update()
{
    if (CameraObjectClass* camera = Editor::GetCamera())
        Fly(*camera);
}

void PlacementMode::Fly(BaseObjectClass& object) const
{
    constexpr float rollPerUnit = 0.05f; // radians
    if (heldKeys.none())
        return;
    PlacementEditor::EnsureFreeCamera();
    // Speed times elapsed time keeps the flight independent of the frame rate: 100 units a second
    // over 0.02 s give a step of 2, and a roll of 2 * 0.05 = 0.1 radian. Opposite keys held
    // together cancel, since 1 - 1 leaves 0.
    const float step = placementEditor.GetCameraSpeed() * g_kSystemWrapper.GetTimeElapsedInSeconds();
    const auto along = [&](FlightKey more, FlightKey less) {
        return step * static_cast<float>(heldKeys[more] - heldKeys[less]);
    };
    object.SetTranslate(object.GetTranslate() + object.GetWorldForward() * along(FORWARD, BACK) +
                        object.GetWorldRight() * along(RIGHT, LEFT) + object.GetWorldUp() * along(RISE, SINK));
    if (const float roll = along(ROLL_LEFT, ROLL_RIGHT); roll != 0)
        object.Rotate(NiMatrix3::Rotation(roll * rollPerUnit, object.GetWorldForward()));
    object.UpdateNodeOnly();
}

// -- Inserting --------------------------------------------------------------------------------------------------------

Waypoint* PlacementMode::Insert()
{
    SetClass* set = Editor::GetSet();
    if (!set)
        return nullptr;
    const std::string name = placementEditor.MakeName("Placement", false);
    auto* waypoint = new Waypoint(name.c_str(), set->GetName(), nullptr);
    set->AddObjectToSet(waypoint, name.c_str());
    editor.Select(waypoint);
    return waypoint;
}

// On the last visible grid that the cursor points at.
static std::optional<NiPoint3> FindPointOnGrid(const Editor::Ray& ray)
{
    const CameraObjectClass& camera = *Editor::GetCamera();
    std::optional<NiPoint3> found;
    for (const GridClass* grid : Editor::GetSet()->GetClassObjects<GridClass>()) {
        const NiPoint3 point = grid->GetIntersectionPoint(ray.origin, ray.direction);
        // A point behind the camera gives a negative dot product and is passed over. A later grid
        // replaces the point of an earlier one.
        if (!grid->IsHidden() && (point - camera.GetWorldLocation()).Dot(camera.GetWorldForward()) > 0)
            found = point;
    }
    return found;
}

void PlacementMode::RightClick(RKMouseEvent& mouse)
{
    const std::optional<Editor::Ray> ray = Editor::GetRay(mouse);
    if (!ray)
        return;
    const std::optional<NiPoint3> point = FindPointOnGrid(*ray);
    // The point is found first, so a click that misses the grids adds nothing.
    if (Waypoint* waypoint = point ? Insert() : nullptr) {
        waypoint->AlignToVectors(NiPoint3::UNIT_Y, NiPoint3::UNIT_Z);
        waypoint->SetTranslate(*point);
        waypoint->UpdateNodeOnly();
    }
}

// -- The other modes --------------------------------------------------------------------------------------------------

AttachMode::AttachMode(PlacementEditor& editor_)
    : PlacementMode(editor_, "Click on the waypoint to attach after the currently selected object.")
{}

bool AttachMode::CanSelect(const ObjectClass& object) const { return object.IsTypeOf(CT_WAYPOINT); }

void AttachMode::LeftClick(RKMouseEvent& mouse)
{
    auto *picked = Cast<Waypoint>(PickUnder(mouse)), *selected = Cast<Waypoint>(editor.GetSelected());
    if (picked && selected) {
        selected->InsertAfterObj(picked);
        editor.Select(picked);
    }
    // One click ends the mode, whether or not it hit a waypoint.
    placementEditor.SetDefaultMode();
}

PathMode::PathMode(PlacementEditor& editor_)
    : PlacementMode(editor_, "Insert waypoints, and they will automatically attach themselves to the previous "
                             "(selected) point to make a path.")
{}

Waypoint* PathMode::Insert()
{
    // Read before the base Insert, which selects the new waypoint. Read afterwards, the selection
    // would be that waypoint itself, and the link to the previous one would be lost.
    const ObjRef<Waypoint> last = Cast<Waypoint>(editor.GetSelected());
    Waypoint* waypoint = PlacementMode::Insert();
    if (last)
        last->InsertAfterObj(waypoint);
    return waypoint;
}

MoveMode::MoveMode(PlacementEditor& editor_)
    : PlacementMode(editor_, "Move mode: If an object is selected, it will be moved instead of the camera")
{}

void MoveMode::Update()
{
    if (ObjectClass* object = editor.GetSelected())
        Fly(*object);
    else
        PlacementMode::Update();
}

// The cursor stays where the drag began, so that the object can be turned any amount.
void MoveMode::LeftDrag(NiPoint2 lastPosition, RKMouseEvent& mouse)
{
    ObjectClass* object = editor.GetSelected();
    if (!object)
        return PlacementMode::LeftDrag(lastPosition, mouse);
    TurnByMouse(*object);
    // The event gets the same point as the cursor, so that code reading it afterwards does not see
    // a distance that has already been turned.
    g_kInputManager.SetMousePosition(lastPosition);
    mouse.SetPoint(lastPosition);
}
