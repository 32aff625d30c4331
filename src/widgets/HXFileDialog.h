#pragma once

#include "ui/RKPane.h"

class HXButton;
class HXFileMenu;
class HXRoundedButton;

// The main menu's page for picking a file: a top area, a button area, a window with the file list, and an open frame
// beside it. Their bounds come from the layout module of the current resolution. The dialog receives
// ET_HX_FILE_DIALOG_FILE_CHOSEN from its list; the load and save dialogs fill the areas and act on it.
//
// A new dialog lists the game folder. Set the menu's directory and filter and call `RefreshFileList` before showing it.
class HXFileDialog : public RKPane {
    RK_CLASS(HXFileDialog, RKPane, CT_HX_FILE_DIALOG, Creatable{}, OwnHandlers{})

    explicit HXFileDialog(std::int32_t id = 0) : RKPane(id) {}
    HXFileDialog(float width, float height);

    HXFileMenu* GetFileMenu() const;
    void RefreshFileList();

protected:
    enum Area : std::int32_t { TOP_AREA, BUTTON_AREA, FILE_LIST, SCREENSHOT_AREA };
    RKPane* GetArea(Area area) const;

    // Adds a button below the others in the button area. It sends an event of this type to the dialog.
    HXRoundedButton* AddButton(const char* textKey, std::int32_t eventType);
    HXRoundedButton* GetButton(std::int32_t position) const;
    void EnableButton(std::int32_t position, bool on) const;

    HXButton* GetChosenItem() const; // of the file menu; null when there is none
    void DeleteChosenFile();         // and refreshes the list; a failure prints a line

private:
    RKPane* NewFileList();
};
