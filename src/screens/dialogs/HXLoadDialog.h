#pragma once

#include "widgets/HXFileDialog.h"

// The main menu's page for loading a saved game or, after a question, deleting it.
class HXLoadDialog : public HXFileDialog {
    RK_CLASS(HXLoadDialog, HXFileDialog, CT_HX_LOAD_DIALOG, Creatable{}, OwnHandlers{})

    explicit HXLoadDialog(std::int32_t id = 0) : HXFileDialog(id) {}
    HXLoadDialog(float width, float height);

    static ClassHandlers Handlers();

private:
    enum Button : std::int32_t { LOAD_BUTTON, DELETE_BUTTON };

    void EnableButtons(bool on) const;

    void KeyboardHandler(RKEvent* event);
    void HandleFileSelection(RKEvent* event);
    void HandleLoadButton(RKEvent* event);
    void HandleDeleteButton(RKEvent* event);
};
