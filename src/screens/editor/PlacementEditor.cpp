/*
 * Ties the menu's commands and keys to actions on the selected object, the camera and the rendered
 * set, creates new placements and keeps the edited objects up to date. A menu event reaches
 * MenuHandler, which runs the command table; most entries call a method that checks for itself
 * whether it can act. New lights and asteroid fields take the same path: a free name, a pose in
 * front of the camera, a place in the set, and then their dialog. UpdateStatus updates the camera
 * first, then the objects, and last writes the status line from their new positions.
 */
#include "screens/editor/PlacementEditor.h"

#include "framework/RKSystemWrapperClass.h"
#include "platform/Format.h"
#include "ui/text/RKParagraph.h"
#include "ui/windows/RKStringDialog.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/objects/LightObjectClass.h"
#include "world/placements/AsteroidFieldPlacement.h"
#include "world/placements/GridClass.h"
#include "world/placements/LightPlacement.h"
#include "world/placements/PlacementRegistry.h"
#include "world/placements/Waypoint.h"
#include "world/sets/SetClass.h"

PlacementEditor::PlacementEditor()
{
    CreateDialogs();
    statusLine = new RKParagraph("X,Y,Z");
    statusLine->SetNoFocus();
    // The placeholder text is in place before the height is measured, and the height is taken off
    // so that the line ends at the bottom edge.
    AddChild(statusLine, 0, 1 - statusLine->GetHeight());
}

ClassHandlers PlacementEditor::Handlers()
{
    using Self = PlacementEditor;
    // The unbound handlers have no event type of their own. The dialogs pass their names to
    // AddDialog instead, so each gets the answers of its own dialog.
    return {
        On<&Self::MenuHandler>(ET_PLACEMENT_MENU, "PlacementEditor::MenuHandler"),
        On<&Self::SaveDialogHandler>(RKDialogWindow::ET_ANSWER, "PlacementEditor::SaveDialogHandler"),
        On<&Self::HandleLightConfig>(ET_PLACEMENT_LIGHT_CONFIG, "PlacementEditor::HandleLightConfig"),
        On<&Self::HandleAsteroidFieldConfig>(ET_ASTEROID_FIELD_CONFIG, "PlacementEditor::HandleAsteroidFieldConfig"),
        On<&Self::HandleWaypointConfig>(ET_WAYPOINT_CONFIG, "PlacementEditor::HandleWaypointConfig"),
        Unbound<&Self::EditNameDialogHandler>("PlacementEditor::EditNameDialogHandler"),
        Unbound<&Self::DeleteDialogHandler>("PlacementEditor::DeleteDialogHandler"),
        Unbound<&Self::SwitchSetsDialogHandler>("PlacementEditor::SwitchSetsDialogHandler"),
    };
}

// -- Commands ---------------------------------------------------------------------------------------------------------

static void ToggleGrids(PlacementEditor&)
{
    // Each grid is flipped from its own state, so grids that differ before the command still
    // differ after it.
    if (const SetClass* set = Editor::GetSet())
        for (GridClass* grid : set->GetClassObjects<GridClass>())
            grid->SetHidden(!grid->IsHidden());
}

static void ToggleStatic(PlacementEditor& editor)
{
    if (auto* placement = Cast<PlacementObject>(editor.GetSelected()))
        placement->SetStatic(!placement->IsStatic());
}

static void ToggleNavPoint(PlacementEditor& editor)
{
    if (auto* placement = Cast<PlacementObject>(editor.GetSelected()))
        placement->SetNavPoint(!placement->IsNavPoint());
}

const EditorCommands<PlacementEditor>& PlacementEditor::GetCommands()
{
    using E = PlacementEditor;
    using Table = EditorCommands<E>;
    // The second column is the number that a menu event carries, so it must stay unique; the rows
    // need not follow its order. The two rows without a label serve the light type dialog, whose
    // buttons send the same event type with these numbers.
    constexpr float full = Table::FULL, half = Table::HALF;
    // clang-format off
    static constexpr Table::Command commands[] = {
        {"Chase Selected", 0, full, 0, [](E& e) { e.ChaseSelected(); }},
        {"Chase Prev (C)", 1, half, 'C', [](E& e) { e.ChaseNeighbour(false); }},
        {"Chase Next (c)", 2, half, 'c', [](E& e) { e.ChaseNeighbour(true); }},
        {"Target Prev (T)", 3, half, 'T', [](E& e) { e.TargetNeighbour(false); }},
        {"Target Next (t)", 4, half, 't', [](E& e) { e.TargetNeighbour(true); }},
        {"Toggle Grid (g)", 5, half, 'g', ToggleGrids},
        {"Togl Plcmnts (p)", 6, half, 'p', [](E&) { g_kPlacementRegistry.TogglePlacements(); }},
        {"Obj To Cam (q)", 24, half, 'q', [](E& e) { e.MoveObjectToCamera(); }},
        {"Cam To Obj (Q)", 25, half, 'Q', [](E& e) { e.MoveCameraToObject(); }},
        {"Edit Name", 7, full, 0, [](E& e) { e.AskForName(); }},
        {"Edit Speed", 8, full, 0, [](E& e) { e.EditSpeed(); }},
        {"Toggle Static (d)", 9, full, 'd', ToggleStatic},
        {"Toggle NavPoint", 10, full, 0, ToggleNavPoint},
        {"Save", 11, full, 0, [](E& e) { e.AskToSave(); }},
        {"Switch Sets", 12, full, 0, [](E& e) { e.AskForSet(); }},
        {"Insert Object", 13, full, 0, [](E& e) { e.InsertObject(); }},
        {"Create Light", 14, full, 0, [](E& e) { e.ShowDialog(e.lightTypeDialog); }},
        {"Edit Light", 15, full, 0, [](E& e) { e.EditLight(Cast<LightPlacement>(e.GetSelected())); }},
        {"Create Asteroid Field", 22, full, 0, [](E& e) { e.CreateAsteroidField(); }},
        {"Edit Asteroid Field", 23, full, 0,
            [](E& e) { e.EditAsteroidField(Cast<AsteroidFieldPlacement>(e.GetSelected())); }},
        {"Overhead View (o)", 16, full, 'o', [](E&) { ShowOverheadView(); }},
        {"Attach Waypoint", 17, full, 0, [](E& e) { e.ToggleMode(e.attachMode, Cast<Waypoint>(e.GetSelected())); }},
        {"Path Mode", 18, full, 0, [](E& e) { e.ToggleMode(e.pathMode, true); }},
        {"Move Object", 19, full, 'm', [](E& e) { e.ToggleMode(e.moveMode, e.GetSelected()); }},
        {"Delete Object", 20, full, 0, [](E& e) { e.AskToDelete(); }},
        {"Delete Placements", 21, full, 0, [](E&) { g_kPlacementRegistry.ClearRegistry(); }},
        {nullptr, CREATE_AMBIENT_LIGHT, 0, 0, [](E& e) { e.CreateLight(true); }},
        {nullptr, CREATE_DIRECTIONAL_LIGHT, 0, 0, [](E& e) { e.CreateLight(false); }},
    };
    // clang-format on
    static constexpr Table table{ET_PLACEMENT_MENU, commands};
    return table;
}

void PlacementEditor::CreateMenu(const char* title)
{
    // The base class builds its part of the menu before these buttons are added.
    Editor::CreateMenu(title);
    GetCommands().AddButtons(*this);
}

void PlacementEditor::MenuHandler(RKEvent* event)
{
    GetCommands().Run(*this, event);
    CallNextHandler(event);
}

// Choosing the current mode again leaves it, even when isAllowed is false. So "Move Object" can
// still be switched off after the selection is gone, while switching it on needs a selected
// object.
void PlacementEditor::ToggleMode(PlacementMode& wanted, bool isAllowed)
{
    if (GetMode() == &wanted)
        SetDefaultMode();
    else if (isAllowed)
        SetMode(&wanted);
}

// -- New placements ---------------------------------------------------------------------------------------------------

bool PlacementEditor::IsNameTaken(const char* name)
{
    // Needs a rendered set. Placements are looked up apart from the set's objects, cameras and
    // lights, because most of them are not its members.
    const SetClass& set = *GetSet();
    return PlacementObject::GetObject(&set, name) || set.GetObject(name) || set.GetCamera(name) || set.GetLight(name);
}

std::string PlacementEditor::MakeName(const char* prefix, bool countsFromOne)
{
    // The counter goes up with each number tried, also when counting from one. With the counter at
    // 3, a count from the counter that finds 3 free returns "<prefix> 3" and leaves 4 for the next
    // call. A count from one that finds 1 taken and 2 free returns "<prefix> 2" and leaves 5.
    for (std::int32_t number = countsFromOne ? 1 : nameCounter;; ++number) {
        ++nameCounter;
        if (std::string name = Format("%s %d", prefix, number); !IsNameTaken(name.c_str()))
            return name;
    }
}

void PlacementEditor::PlaceInFrontOfCamera(ObjectClass& object)
{
    constexpr float distance = 6;
    const CameraObjectClass* camera = GetCamera();
    // Without a camera the object keeps the pose it has.
    if (!camera)
        return;
    object.UpdateNodeOnly();
    // For a camera at the origin that looks along +Y the object lands at (0, 6, 0). It gets the
    // camera's own forward direction, so it faces away from the viewer.
    object.SetTranslate(camera->GetWorldLocation() + camera->GetWorldForward() * distance);
    object.AlignToVectors(camera->GetWorldForward(), camera->GetWorldUp());
    object.UpdateNodeOnly();
}

void PlacementEditor::InsertObject()
{
    // The cast relies on every mode of this editor being a PlacementMode, as baseMode and the
    // argument of ToggleMode are. A null result means that there is nothing to place.
    if (Waypoint* waypoint = static_cast<PlacementMode*>(GetMode())->Insert())
        PlaceInFrontOfCamera(*waypoint);
}

void PlacementEditor::CreateLight(bool isAmbient)
{
    // The dialog is only hidden, since the next "Create Light" shows it again.
    if (lightTypeDialog)
        lightTypeDialog->SetNotVisible();
    SetClass* set = GetSet();
    if (!set)
        return;
    const std::string name = MakeName("Light", true);
    auto* light = new LightPlacement(name.c_str(), set->GetName(), nullptr);
    PlaceInFrontOfCamera(*light);
    // Starts as full white at full intensity. This has to come before EditLight, which opens no
    // dialog for a light that has no type yet.
    isAmbient ? light->ConfigAmbientLight(1, 1, 1, 1) : light->ConfigDirectionalLight(1, 1, 1, 1);
    set->AddObjectToSet(light, name.c_str());
    EditLight(light);
}

void PlacementEditor::CreateAsteroidField()
{
    SetClass* set = GetSet();
    if (!set)
        return;
    const std::string name = MakeName("Asteroid Field", true);
    auto* field = new AsteroidFieldPlacement(name.c_str(), set->GetName(), nullptr);
    PlaceInFrontOfCamera(*field);
    set->AddObjectToSet(field, name.c_str());
    // The field is not configured here: its dialog shows the values it was constructed with, and
    // "Apply" or "Done" there calls ConfigField.
    EditAsteroidField(field);
}

// -- Each frame -------------------------------------------------------------------------------------------------------

// The set does not update while the game is paused, and most placements are not its members anyway.
static void UpdateEditedObjects(const SetClass& set, float time)
{
    for (GridClass* grid : set.GetClassObjects<GridClass>())
        grid->Update(time);
    for (PlacementObject* placement : PlacementObject::GetPlacementsInSet(&set))
        placement->Update(time);
    for (LightObjectClass* light : set.GetLights())
        light->Update(time);
}

static std::string FormatPosition(const char* label, const NiPoint3& point)
{
    // The point (1, 2.5, -3) with the label "Cam" gives "Cam(1.0000, 2.5000, -3.0000)".
    return Format("%s(%1.4f, %1.4f, %1.4f)", label, double{point.x}, double{point.y}, double{point.z});
}

void PlacementEditor::UpdateStatus()
{
    const float time = g_kSystemWrapper.GetTimeInSeconds();
    if (CameraObjectClass* camera = GetCamera())
        camera->Update(time);
    // Asked for anew, because the update above may have taken the camera away.
    if (!GetCamera())
        return;
    // Before the positions are read, so that the status line shows where things are in this frame.
    UpdateEditedObjects(*GetSet(), time);
    Editor::UpdateStatus();

    const NiPoint3 position = GetCamera()->GetTranslate();
    std::string status = FormatPosition("Cam", position);
    // With the camera at the origin and the object at (3, 4, 0) the distance reads 5.0000.
    if (const ObjectClass* object = GetSelected())
        status += FormatPosition(", Obj", object->GetTranslate()) +
                  Format(", Distance: %1.4f", double{(object->GetTranslate() - position).Length()});
    // The text is replaced only when it differs, which spares the paragraph a new layout in frames
    // where nothing moved.
    if (statusLine && statusLine->GetString() != status)
        statusLine->SetString(status);
}
