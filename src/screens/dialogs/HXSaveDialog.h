#pragma once

#include "widgets/HXFileDialog.h"

class RKParagraph;

// The main menu's page for saving a game under a typed name. It does not save by itself: it sends
// ET_HX_SAVE_DIALOG_SAVE with the path, without extension, to the options window, whose scripts do. Its Delete button
// does not ask first.
class HXSaveDialog : public HXFileDialog {
    RK_CLASS(HXSaveDialog, HXFileDialog, CT_HX_SAVE_DIALOG, Creatable{}, OwnHandlers{})

    explicit HXSaveDialog(std::int32_t id = 0) : HXFileDialog(id) {}
    HXSaveDialog(float width, float height);

    static ClassHandlers Handlers();

private:
    enum Button : std::int32_t { SAVE_BUTTON, DELETE_BUTTON };

    RKParagraph* GetNameField() const;

    void HandleFileSelection(RKEvent* event);
    void HandleSaveButton(RKEvent* event);
    void HandleDeleteButton(RKEvent* event);
};
