#pragma once

#include "framework/texts/OptionalText.h"
#include "ui/RKPane.h"

#include <string>
#include <vector>

// A debugging aid: shows a tree that a script function fills, typically with the interface objects below one object.
// The tree appears as indented text in a scrolling window that takes all input. The game is paused until the dialog is
// closed, which also deletes it.
class UITreeDialog : public RKPane {
    RK_CLASS(UITreeDialog, RKPane, TYPE_OF_BASE, OwnHandlers{})

    // `module.function(dialog, root)` fills the tree. Without a root it gets the root pane.
    UITreeDialog(const char* module, const char* function, RKUIObject* root = nullptr);
    ~UITreeDialog() override;

    // Adds an item after the parent's last child; parent 0 is the top level. Returns its number, counting from 1, or 0
    // without a text or for an unknown parent.
    std::int32_t AddTreeElement(std::int32_t parentItem, const char* text);
    std::int32_t Go(); // fills the tree, shows it and returns 1 at once

    // Call it before saving. The dialog has no saved record, so it would come back as a pane that nothing can close.
    static void CloseAll();

    static ClassHandlers Handlers();

private:
    struct Item {
        std::string text;
        std::vector<std::size_t> children{};
    };
    std::string GetIndentedText() const;
    void Close();

    void KeyboardHandler(RKEvent* event);
    void OkayHandler(RKEvent* event);

    OptionalText fillModule, fillFunction;
    ObjRef<RKUIObject> rootObject;
    std::vector<Item> items{1}; // item 0 is the invisible top
    bool isShown = false;
    bool isCloseKeyDown = false;
};
