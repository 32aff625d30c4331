#pragma once

#include "screens/editor/Editor.h"

class BackdropSphere;

// The editor for the sky of the rendered set: it creates backdrop spheres from textures, aims them with the camera, and
// changes their size, tiling and draw order. The placement editor saves them with the region.
class BackgroundEditor : public Editor {
    RK_CLASS(BackgroundEditor, Editor, CT_BACKGROUND_EDITOR, OwnHandlers{})

    BackgroundEditor();

    // Where the camera looks, and named after the file. Null when that cannot be read.
    static BackdropSphere* CreateBackdrop(const std::string& textureFile);
    static void RefreshBackdrop(BackdropSphere& backdrop); // after a setting has changed

    static ClassHandlers Handlers();

private:
    class BackgroundEditorMode : public EditorMode {
    public:
        using EditorMode::EditorMode;
        bool CanSelect(const ObjectClass& object) const override;
    };

    static const EditorCommands<BackgroundEditor>& GetCommands();
    void CreateMenu(const char* title) override;
    void SetDefaultMode() override { SetMode(&backdropMode); }
    void UpdateStatus() override {} // a backdrop's position is the camera's, so its label stays where it is

    void MenuHandler(RKEvent* event);
    void CreateDialogHandler(RKEvent* event);
    void SaveDialogHandler(RKEvent* event);

    BackgroundEditorMode backdropMode{*this};
    ObjRef<RKStringDialog> saveDialog, createDialog;
};
