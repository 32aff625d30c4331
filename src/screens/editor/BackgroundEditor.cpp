/*
 * Edits backdrop spheres through one table of commands. A menu button posts an event with a
 * command's value, `MenuHandler` finds the command by that value, and the commands that alter a
 * sphere go through `Change`, which applies the setting to the selected one and refreshes it. The
 * commands for creating and saving only show a dialog; the work is done in its answer handler. A
 * new sphere is named, added to the rendered set, turned to the camera and then selected.
 */
#include "screens/editor/BackgroundEditor.h"

#include "framework/texts/ScriptWriter.h"
#include "platform/Format.h"
#include "platform/files/File.h"
#include "platform/files/Path.h"
#include "ui/windows/RKStringDialog.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/scenery/BackdropSphere.h"
#include "world/sets/SetClass.h"

BackgroundEditor::BackgroundEditor()
{
    // Both dialogs stay children of the editor for good. Their handlers hide them and do not
    // delete them, so the same one can be shown again.
    saveDialog =
        RKStringDialog::CreateFromTheme(0.3f, 0.3f, "Save Backdrop Objects", "Enter file name:", "backdrops.py");
    AddDialog(saveDialog, 0.5f, 0.5f, HandlerName<&BackgroundEditor::SaveDialogHandler>());
    createDialog = RKStringDialog::CreateFromTheme(0.3f, 0.3f, "Create Background Object",
                                                   "Enter texture name:", "data/phaser.tga");
    AddDialog(createDialog, 0.5f, 0.5f, HandlerName<&BackgroundEditor::CreateDialogHandler>());
}

ClassHandlers BackgroundEditor::Handlers()
{
    // The dialog handlers have no event type here, because `AddDialog` attaches each of them by
    // name to the answers of its own dialog.
    return {
        On<&BackgroundEditor::MenuHandler>(ET_BACKGROUND_MENU, "BackgroundEditor::MenuHandler"),
        Unbound<&BackgroundEditor::CreateDialogHandler>("BackgroundEditor::CreateDialogHandler"),
        Unbound<&BackgroundEditor::SaveDialogHandler>("BackgroundEditor::SaveDialogHandler"),
    };
}

bool BackgroundEditor::BackgroundEditorMode::CanSelect(const ObjectClass& object) const
{
    // Clicks and steps to a neighbour both ask this, so they pass over everything else in the set.
    return object.IsTypeOf(CT_BACKDROP_SPHERE);
}

// -- Commands ---------------------------------------------------------------------------------------------------------

namespace backdrop_commands {

static void FaceCamera(BackdropSphere& backdrop)
{
    if (const CameraObjectClass* camera = Editor::GetCamera())
        backdrop.AlignToVectors(camera->GetWorldForward(), camera->GetWorldUp());
}

static void AddPolygons(BackdropSphere& backdrop, std::int64_t tenths)
{
    const std::int64_t count = backdrop.GetTargetPolyCount();
    // One step is a tenth of the count in whole numbers: 500 becomes 550, and a step down from
    // there gives 495, so the two do not cancel out. Below 10 the step is 0. The sum is made in 64
    // bits so that it cannot overflow before it is clamped.
    backdrop.SetTargetPolyCount(
        static_cast<std::int32_t>(std::clamp<std::int64_t>(count + tenths * (count / 10), 0, INT32_MAX)));
}

// The factors multiply, so a step up and a step down leave 1.1 * 0.9 = 0.99 of the span.
static void Widen(BackdropSphere& backdrop, float factor)
{
    backdrop.SetHorizontalSpan(backdrop.GetHorizontalSpan() * factor);
}
static void Heighten(BackdropSphere& backdrop, float factor)
{
    backdrop.SetVerticalSpan(backdrop.GetVerticalSpan() * factor);
}

static void AddTiles(BackdropSphere& backdrop, float more)
{
    // Both directions get the horizontal number plus the change, so 3 by 5 becomes 4 by 4. A
    // result of zero or less is refused, and the tiling then stays as it was.
    const float tiles = backdrop.GetTextureHTile() + more;
    if (tiles <= 0)
        return;
    backdrop.SetTextureHTile(tiles);
    backdrop.SetTextureVTile(tiles);
}

// Applies a change to the selected backdrop.
static void Change(const Editor& editor, void (*change)(BackdropSphere&))
{
    // Without a selected backdrop in the rendered set the command does nothing.
    if (auto* backdrop = Cast<BackdropSphere>(editor.GetSelected())) {
        change(*backdrop);
        BackgroundEditor::RefreshBackdrop(*backdrop);
    }
}

} // namespace backdrop_commands

const EditorCommands<BackgroundEditor>& BackgroundEditor::GetCommands()
{
    using namespace backdrop_commands;
    using B = BackdropSphere;
    using E = BackgroundEditor;
    using Table = EditorCommands<BackgroundEditor>;
    constexpr float full = Table::FULL, half = Table::HALF;
    // The array is static because the table keeps only a span of it. Buttons appear in the order
    // of the rows, not of the values, and two halves in a row share a line. Each value must be
    // unique, since `Run` takes the first match.
    static constexpr Table::Command commands[] = {
        {"Create Backdrop", 0, full, 0, [](E& e) { e.ShowDialog(e.createDialog); }},
        {nullptr, 1, 0, 0, [](E& e) { e.ShowDialog(e.saveDialog); }},
        {"Set Orientation", 2, full, 0, [](E& e) { Change(e, FaceCamera); }},
        {"+ Polys", 4, half, 0, [](E& e) { Change(e, [](B& b) { AddPolygons(b, 1); }); }},
        {"- Polys", 5, half, 0, [](E& e) { Change(e, [](B& b) { AddPolygons(b, -1); }); }},
        {"+ Horiz Span", 6, half, 0, [](E& e) { Change(e, [](B& b) { Widen(b, 1.1f); }); }},
        {"- Horiz Span", 7, half, 0, [](E& e) { Change(e, [](B& b) { Widen(b, 0.9f); }); }},
        {"+ Vert Span", 8, half, 0, [](E& e) { Change(e, [](B& b) { Heighten(b, 1.1f); }); }},
        {"- Vert Span", 9, half, 0, [](E& e) { Change(e, [](B& b) { Heighten(b, 0.9f); }); }},
        {"+ Tiling", 10, half, 0, [](E& e) { Change(e, [](B& b) { AddTiles(b, 1); }); }},
        {"- Tiling", 11, half, 0, [](E& e) { Change(e, [](B& b) { AddTiles(b, -1); }); }},
        {"Move Back", 13, half, 0, [](E& e) { Change(e, [](B& b) { b.MoveLaterInDrawOrder(); }); }},
        {"Move Frwd", 12, half, 0, [](E& e) { Change(e, [](B& b) { b.MoveEarlierInDrawOrder(); }); }},
    };
    static constexpr Table table{ET_BACKGROUND_MENU, commands};
    return table;
}

void BackgroundEditor::CreateMenu(const char* title)
{
    // The base makes the menu, so it has to run first: `AddMenuButton` drops a button when there
    // is no menu.
    Editor::CreateMenu(title);
    GetCommands().AddButtons(*this);
}

void BackgroundEditor::MenuHandler(RKEvent* event)
{
    GetCommands().Run(*this, event);
    CallNextHandler(event);
}

void BackgroundEditor::RefreshBackdrop(BackdropSphere& backdrop)
{
    backdrop.Rebuild();
    // The last update time and the time passed below are both 0, so this update spans no time.
    backdrop.SetLastUpdateTime(0);
    backdrop.Update(0);
}

// -- Creating and saving ----------------------------------------------------------------------------------------------

static std::string MakeBackdropName(const std::string& textureFile)
{
    // "data/phaser.tga" becomes "Backdrop phaser". Without a slash, `npos + 1` is 0 and the whole
    // text is kept; without a dot, `substr` runs to the end.
    std::string base = textureFile.substr(textureFile.rfind('/') + 1);
    base = "Backdrop " + base.substr(0, base.rfind('.'));
    std::string name = base;
    // The plain name comes first. If it is taken, "Backdrop phaser 2" is tried, then 3, until one
    // is free.
    for (int number = 2; Backdrop::FindByName(name.c_str()); ++number)
        name = Format("%s %d", base.c_str(), number);
    return name;
}

BackdropSphere* BackgroundEditor::CreateBackdrop(const std::string& textureFile)
{
    // The file is read just to find out whether it can be; its contents are not used here.
    if (!GetSet() || !ReadFile(textureFile))
        return nullptr;
    const std::string name = MakeBackdropName(textureFile);
    // Until the `release` below this pointer owns the sphere, so a sphere that the set refuses is
    // deleted on return.
    auto backdrop = std::make_unique<BackdropSphere>();
    backdrop->SetTextureFileName(textureFile.c_str());
    if (!GetSet()->AddBackdropToSet(backdrop.get(), name.c_str()))
        return nullptr;
    backdrop_commands::FaceCamera(*backdrop);
    RefreshBackdrop(*backdrop);
    return backdrop.release();
}

void BackgroundEditor::CreateDialogHandler(RKEvent* event)
{
    if (!createDialog)
        return;
    createDialog->SetNotVisible();
    if (!IsConfirmed(event))
        return;
    std::string textureFile = createDialog->GetCString();
    // Trailing white space would spoil the file name. If there is nothing else, `find_last_not_of`
    // gives `npos`, adding 1 makes it 0, and the whole text is erased.
    textureFile.erase(textureFile.find_last_not_of("\n\r\t ") + 1);
    if (BackdropSphere* backdrop = CreateBackdrop(textureFile))
        Select(backdrop);
    else
        ShowError("Unable to create a backdrop with that file.");
}

void BackgroundEditor::SaveDialogHandler(RKEvent* event)
{
    if (!saveDialog)
        return;
    saveDialog->SetNotVisible();
    const std::string fileName = saveDialog->GetCString();
    ScriptWriter script;
    // Cancelling ends the test at once and shows no error. After a confirmation the steps run from
    // left to right and stop at the first failure. The script is complete in memory before the
    // file is replaced, so a failure to write the backdrops leaves an existing file as it was.
    if (IsConfirmed(event) && !(IsInsideGameFolder(fileName) && Backdrop::WriteBackdropsFile(script) &&
                                ReplaceFile(fileName, script.GetText())))
        ShowError("Unable to save backgrounds.");
}
