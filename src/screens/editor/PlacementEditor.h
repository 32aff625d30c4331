#pragma once

#include "screens/editor/Editor.h"
#include "screens/editor/PlacementMode.h"

#include <array>
#include <vector>

class AsteroidFieldPlacement;
class LightPlacement;
class PlacementObject;

// The editor in which a designer lays out a region: waypoints and paths, lights and asteroid fields. "Save" writes them
// as the two Python modules that RegionFiles describes.
//
// A command does nothing when it lacks the selection, or the kind of selection, that it needs.
class PlacementEditor : public Editor {
    RK_CLASS(PlacementEditor, Editor, CT_PLACEMENT_EDITOR, OwnHandlers{})

    PlacementEditor();

    static const EditorCommands<PlacementEditor>& GetCommands();
    void SetDefaultMode() override { SetMode(&baseMode); }

    // "<prefix> <number>", which nothing in the rendered set is called yet. The number counts either from 1, or on from
    // the editor's last attempt at a name.
    std::string MakeName(const char* prefix, bool countsFromOne);
    static void PlaceInFrontOfCamera(ObjectClass& object);

    float GetCameraSpeed() const { return cameraSpeed; } // units a second
    void ChangeCameraSpeed(bool faster);
    static void EnsureFreeCamera(); // so that no camera mode takes back what the designer does

    static ClassHandlers Handlers();

private:
    static constexpr std::int32_t CREATE_AMBIENT_LIGHT = 26, CREATE_DIRECTIONAL_LIGHT = 27; // commands of a dialog

    // A dialog that edits four numbers of a placement, each in a row with a label.
    struct Form {
        float GetNumber(std::size_t row) const;

        ObjRef<RKDialogWindow> dialog;
        ObjRef<PlacementObject> placement;
        std::array<ObjRef<RKParagraph>, 4> fields;
    };
    struct FormRow {
        const char* label;
        std::string value;
    };

    void CreateMenu(const char* title) override;
    void UpdateStatus() override;
    void MenuHandler(RKEvent* event);
    void ToggleMode(PlacementMode& wanted, bool isAllowed);
    void InsertObject();
    void CreateLight(bool isAmbient);
    void CreateAsteroidField();
    static bool IsNameTaken(const char* name);

    // PlacementEditor_Camera.cpp
    void ChaseSelected();
    void ChaseNeighbour(bool next);
    void TargetNeighbour(bool next);
    void MoveObjectToCamera();
    void MoveCameraToObject();
    static void ShowOverheadView();

    // PlacementEditor_Dialogs.cpp
    void CreateDialogs();
    void AskToSave();
    void SaveDialogHandler(RKEvent* event);
    void AskForName();
    void EditNameDialogHandler(RKEvent* event);
    void AskForSet();
    void SwitchSetsDialogHandler(RKEvent* event);
    void AskToDelete();
    void DeleteDialogHandler(RKEvent* event);

    // PlacementEditor_Forms.cpp
    Form& AddForm(RKDialogWindow* dialog, PlacementObject& placement, const std::array<FormRow, 4>& rows, float valueX);
    const Form* FindForm(const RKEvent& event) const;
    RKTextButton* AddFormButton(RKDialogWindow& dialog, const char* text, std::int32_t eventType, std::int32_t value,
                                NiPoint2 position);
    void ShowForm(RKDialogWindow* dialog);
    void EditSpeed();
    void HandleWaypointConfig(RKEvent* event) { DeleteDialog(*event); }
    void EditLight(LightPlacement* light);
    void HandleLightConfig(RKEvent* event);
    void EditAsteroidField(AsteroidFieldPlacement* field);
    void HandleAsteroidFieldConfig(RKEvent* event);

    PlacementMode baseMode{*this};
    AttachMode attachMode{*this};
    PathMode pathMode{*this};
    MoveMode moveMode{*this};
    std::int32_t nameCounter = 0;
    float cameraSpeed = 8;

    ObjRef<RKStringDialog> saveDialog, nameDialog;
    ObjRef<RKDialogWindow> lightTypeDialog;
    ObjRef<RKParagraph> placementsFileField, statusLine;
    std::vector<Form> forms;
};
