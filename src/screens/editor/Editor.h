#pragma once

#include "engine/math/NiPoint3.h"
#include "screens/MainWindow.h"
#include "screens/editor/EditorCommands.h"
#include "screens/editor/EditorMode.h"

#include <optional>

class CameraObjectClass;
class RKDialogWindow;
class RKParagraph;
class RKStringDialog;
class RKTextButton;
class SetClass;

// The base of the in-game editors: a view of the rendered set through a camera of its own, with a selection, a floating
// menu and dialogs. An EditorMode says what mouse and keys do.
//
// The editors form a ring, and one of them at a time is the top window's child. Deleting that one deletes them all.
// They are never saved: a save closes them first (TopWindow::CloseEditor).
class Editor : public MainWindow {
    RK_CLASS(Editor, MainWindow, CT_EDITOR, OwnHandlers{})

    ~Editor() override;

    static Editor* CreateEditors(); // returns the placement editor; null without an interface theme
    static void DestroyEditors();
    static void SwitchToEditor(Editor* editor);

    // -- The rendered set ---------------------------------------------------------------------------------------------
    static SetClass* GetSet();
    static CameraObjectClass* GetCamera(); // its active one
    struct Ray {
        NiPoint3 origin, direction;
    };
    static std::optional<Ray> GetRay(const RKMouseEvent& mouse);

    // -- The selection, which is drawn red ----------------------------------------------------------------------------
    ObjectClass* GetSelected() const; // null unless it is in the rendered set
    void Select(ObjectClass* object);
    void SelectNeighbour(bool next);               // among those that the mode accepts
    ObjectClass* PickObject(const Ray& ray) const; // the nearest one that the mode accepts

    // -- Mode, menu and dialogs ---------------------------------------------------------------------------------------
    EditorMode* GetMode() const { return mode; }
    void SetMode(EditorMode* newMode); // the subclass owns it
    void AddMenuButton(const char* text, std::int32_t eventType, std::int32_t value, float widthFraction);
    void ShowError(const char* text);
    static const EditorCommands<Editor>& GetCommands();

    void GotFocus(bool update) override;
    void LostFocus(bool update) override;
    void Update(float time) override;

    static ClassHandlers Handlers();

protected:
    Editor();

    virtual void CreateMenu(const char* title);
    virtual void SetDefaultMode() = 0;
    virtual void UpdateStatus() { UpdateSelectionLabel(); } // each frame

    static void CreateEditorCamera();
    static void RemoveEditorCamera();

    // -- For dialogs (Editor_Dialogs.cpp) -----------------------------------------------------------------------------
    // The button posts an RKIntEvent to this editor, with `source` as its source.
    RKTextButton* CreateButton(const char* text, std::int32_t eventType, std::int32_t value, RKObject* source);
    static RKDialogWindow* CreateDialog(float width, float height, const char* title, std::int32_t buttons = 0);
    static RKParagraph* CreateField(const RKString& text); // to type in
    static void AddMessage(RKDialogWindow& dialog, const char* text);
    static void GrowToHold(RKDialogWindow& dialog, const RKUIObject& child);
    // Adds it hidden, and entirely on the screen. The handler, if there is one, gets its answers.
    void AddDialog(RKDialogWindow* dialog, float x, float y, const char* handler = nullptr);
    void ShowDialog(RKDialogWindow* dialog);
    void ShowDialog(RKStringDialog* dialog, const RKString& text);
    void DeleteDialog(RKEvent& answer); // the event's source
    static bool IsConfirmed(RKEvent* answer);

private:
    struct MouseButton {
        bool isHeld = false;
        bool isClickPending = false; // it has not moved since it went down
    };

    void UpdateSelectionLabel();
    bool IsTyping();
    void MouseMoved(RKMouseEvent& mouse);

    void MouseHandler(RKEvent* event);
    void KeyboardHandler(RKEvent* event);
    void MenuHandler(RKEvent* event);
    void ErrorDialogHandler(RKEvent* event) { DeleteDialog(*event); }

    static inline ObjRef<CameraObjectClass> editorCamera, formerCamera; // the second was active in its set before

    ObjRef<Editor> nextEditor, previousEditor;
    ObjRef<RKDialogWindow> menu;
    ObjRef<RKTextButton> lastMenuButton;
    EditorMode* mode = nullptr;
    MouseButton leftButton, rightButton;
    NiPoint2 lastMousePosition;
    ObjRef<ObjectClass> selected;
    ObjRef<RKParagraph> selectionLabel;
};
