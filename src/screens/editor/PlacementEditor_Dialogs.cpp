/*
 * Asks the designer for file names, object names, sets and confirmation, and acts on the answers.
 * An asking method shows a dialog and returns at once; the answer comes later as an event to the
 * handler whose name was given to AddDialog, which looks up the selection or set anew. The save,
 * name and light type dialogs are hidden and used again, while those for switching sets and
 * deleting are deleted by their handlers whatever the answer.
 */
#include "screens/editor/PlacementEditor.h"

#include "platform/files/Path.h"
#include "script/PyEmbed_Import.h"
#include "ui/controls/RKTextButton.h"
#include "ui/text/RKParagraph.h"
#include "ui/windows/RKStringDialog.h"
#include "world/objects/ObjectClass.h"
#include "world/placements/RegionFiles.h"
#include "world/sets/SetManager.h"

// These three keep what was typed. The other dialogs are made for each use.
void PlacementEditor::CreateDialogs()
{
    saveDialog = RKStringDialog::CreateFromTheme(0.35f, 0.3f, "Save", "Region filename:", "Region.py");
    auto* label = new RKParagraph("Mission placements filename:");
    label->SetNoFocus();
    saveDialog->AddChild(label, 0, 0.08f);
    placementsFileField = CreateField("MissionPlacements.py");
    // The label is added first, because its bottom edge decides where the field goes.
    saveDialog->AddChild(placementsFileField, 0, label->GetBottom());
    AddDialog(saveDialog, 0.5f, 0.5f, HandlerName<&PlacementEditor::SaveDialogHandler>());

    nameDialog = RKStringDialog::CreateFromTheme(0.3f, 0.15f, "Edit Name", "Enter new name:", "");
    AddDialog(nameDialog, 0.5f, 0.5f, HandlerName<&PlacementEditor::EditNameDialogHandler>());

    // Its buttons send commands of the placement menu, so this dialog needs no handler of its own.
    lightTypeDialog = CreateDialog(0.35f, 0.1f, "Select Light Type");
    const RKTextButton* ambient =
        AddFormButton(*lightTypeDialog, "Ambient", ET_PLACEMENT_MENU, CREATE_AMBIENT_LIGHT, {0, 0.01f});
    AddFormButton(*lightTypeDialog, "Directional", ET_PLACEMENT_MENU, CREATE_DIRECTIONAL_LIGHT,
                  {ambient->GetRight(), 0.01f});
    AddDialog(lightTypeDialog, 0.4f, 0.4f);
}

// -- Saving -----------------------------------------------------------------------------------------------------------

void PlacementEditor::AskToSave()
{
    // A set without a region module opens the dialog with the name it last held. Otherwise a
    // module "Maps.North" is offered as "scripts/Maps/North.py". The placements file name is left
    // alone in both cases.
    const char* module = GetSet() ? GetSet()->GetRegionModule() : nullptr;
    if (!module)
        return ShowDialog(saveDialog);
    std::string path = module;
    std::ranges::replace(path, '.', '/');
    ShowDialog(saveDialog, "scripts/" + path + ".py");
}

void PlacementEditor::SaveDialogHandler(RKEvent* event)
{
    if (!saveDialog || !placementsFileField)
        return;
    if (IsConfirmed(event)) {
        const std::string region = saveDialog->GetCString();
        const std::string placements = placementsFileField->GetString().GetCString();
        // The checks run from left to right, so nothing is written unless there is a set and both
        // paths lie inside the game folder. On failure the dialog stays open with its text, ready
        // for another try; a cancelled one goes straight to being hidden.
        if (!GetSet() || !IsInsideGameFolder(region) || !IsInsideGameFolder(placements) ||
            !RegionFiles::SaveRegion(*GetSet(), region, placements, RegionFiles::GetSetName(region)))
            return ShowError("Unable to save file.");
    }
    saveDialog->SetNotVisible();
}

// -- Renaming ---------------------------------------------------------------------------------------------------------

void PlacementEditor::AskForName()
{
    if (const ObjectClass* object = GetSelected())
        ShowDialog(nameDialog, object->GetName());
}

// Saved links name their waypoints, so two of one name would be confused by the next load.
void PlacementEditor::EditNameDialogHandler(RKEvent* event)
{
    if (!nameDialog)
        return;
    // Hidden before the name is judged, so a refused name also closes the dialog.
    nameDialog->SetNotVisible();
    ObjectClass* object = GetSelected();
    const std::string name = nameDialog->GetCString();
    // An unchanged name has to leave here, because IsNameTaken would find the object itself and
    // refuse it. The null check comes first, since a string must not be compared with a null
    // pointer.
    if (!object || !IsConfirmed(event) || (object->GetName() && name == object->GetName()))
        return;
    // An empty text takes the object's name away and needs no check for duplicates.
    if (name.empty())
        object->SetName(nullptr);
    else if (IsNameTaken(name.c_str()))
        ShowError("That name is already in use.");
    else
        object->SetName(name.c_str());
}

// -- Switching sets ---------------------------------------------------------------------------------------------------

void PlacementEditor::AskForSet()
{
    constexpr float width = 0.35f, height = 0.3f;
    auto* dialog = RKStringDialog::CreateFromTheme(width, height, "Switch Sets", "New set:", "");
    AddDialog(dialog, (width + 1) / 2, (height + 0.9f) / 2, HandlerName<&PlacementEditor::SwitchSetsDialogHandler>());
    ShowDialog(dialog, GetSet() ? GetSet()->GetName() : "");
}

// By the set's name, or by that of a region module, which builds its set unless it has done so before.
static SetClass* FindOrBuildSet(const std::string& name)
{
    const auto askModule = [&] { return PyEmbed_CallIfPresent<SetClass*>(name, "GetSet"); };
    if (SetClass* set = g_kSetManager.GetSet(name))
        return set;
    if (!PyEmbed_HasModule(name))
        return nullptr;
    const std::optional<SetClass*> built = askModule();
    // An empty optional ends the search without a call to Initialize. A null set inside it means
    // that the set is not built yet, so the module is initialized and asked once more.
    if (!built || *built)
        return built.value_or(nullptr);
    PyEmbed_CallIfPresent(name, "Initialize");
    return askModule().value_or(nullptr);
}

void PlacementEditor::SwitchSetsDialogHandler(RKEvent* event)
{
    // No member keeps this dialog, so it is found through the event.
    const auto* dialog = Cast<RKStringDialog>(event->GetSource());
    // A cancelled dialog or an unknown name gives null, and the current set stays.
    if (const SetClass* set = dialog && IsConfirmed(event) ? FindOrBuildSet(dialog->GetCString()) : nullptr) {
        // Uses the set's own name, since the designer may have typed that of its module.
        g_kSetManager.MakeRenderedSet(set->GetName());
        CreateEditorCamera();
    }
    DeleteDialog(*event);
}

// -- Deleting ---------------------------------------------------------------------------------------------------------

void PlacementEditor::AskToDelete()
{
    constexpr float width = 0.3f, height = 0.15f;
    if (!GetSelected())
        return;
    RKDialogWindow* dialog = CreateDialog(width, height, "Delete?", RKDialogWindow::DFT_OKCANCEL);
    AddMessage(*dialog, "Are you sure you want to delete this object?");
    AddDialog(dialog, (width + 1) / 2, (height + 1) / 2, HandlerName<&PlacementEditor::DeleteDialogHandler>());
    ShowDialog(dialog);
}

void PlacementEditor::DeleteDialogHandler(RKEvent* event)
{
    // The selection is read when the answer arrives, so the object deleted is the one selected
    // then.
    if (const ObjectClass* object = GetSelected(); object && IsConfirmed(event)) {
        // Deselected first, so that the editor does not hold on to an object that is being
        // deleted.
        Select(nullptr);
        GetSet()->DeleteObjectByID(object->GetObjID());
    }
    DeleteDialog(*event);
}
