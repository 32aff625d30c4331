#pragma once

#include "framework/texts/RKString.h"
#include "ui/RKPane.h"

class HXButton;
class HXMenu;
class HXStylizedWindow;

// A vertical list: the inside of a menu, or the contents of a scrolling window. It stacks its visible children, sizes
// itself to them and turns the menu keys (ET_INPUT_SELECT_OPTION, ET_INPUT_SELECT_X) into focus moves and activations.
// Items that are scrolled out of view are not laid out.
class HXSubPane : public RKPane {
    RK_CLASS(HXSubPane, RKPane, CT_HX_SUB_PANE, Creatable{}, OwnHandlers{})

    explicit HXSubPane(std::int32_t id = 0);
    // A list that expands is as wide as its stylized window allows.
    HXSubPane(float verticalSpacing, bool expand) : spacing(verticalSpacing), expandToFillParent(expand) {}

    // -- Items. The window scrolls so that the focused item stays where it is. ----------------------------------------
    void InsertChild(std::int32_t position, RKUIObject* child, float x = 0, float y = 0, bool update = true) override;
    void RemoveChild(RKUIObject* child, bool update = true) override;
    void DeleteChild(RKUIObject* child, bool update = true) override;

    // The first item with this caption, ignoring case. A toggle is also found by its primary caption.
    virtual HXMenu* GetSubmenu(const RKString& name) const;
    virtual HXButton* GetButton(const RKString& name) const;
    virtual void RemoveItem(const RKString& name); // deletes it

    bool IsRadioGroup() const { return HasFlag(RADIO_GROUP); } // at most one item is chosen
    void SetRadioGroup(bool on) { SetFlag(RADIO_GROUP, on); }
    void ItemChosen(const RKUIObject& item); // called by buttons and menus

    // Moves the focus by so many items, skipping what the keyboard cannot operate. Past either end it continues beside
    // the menu that the list belongs to.
    void StepFocus(std::int32_t steps);

    // -- Size ---------------------------------------------------------------------------------------------------------
    float GetVertSpacing() const { return spacing; }
    void SetExpandToFillParent(bool on) { expandToFillParent = on; }
    float GetTotalHeightOfChildren() const;
    NiPoint2 GetDesiredSize() override;
    void ResizeToContents(bool update = true); // with `update`, the enclosing menus, lists and window follow
    // Resizes the menus and lists around `inner` to their contents, then updates the stylized window around them.
    static void ResizeEnclosing(RKUIObject& inner, bool hasSizeChanged);

    HXStylizedWindow* GetContainingWindow() const;

    void GotFocus(bool update) override;
    void UpdateCompletelyVisible() override;
    void LayoutChanged() override;
    void Layout() override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    void ChildLeft() override { ResizeToContents(false); }

private:
    static constexpr std::uint32_t RADIO_GROUP = 0x80000000;

    float GetGap() const;
    void StackItems();
    void ItemsChanged(float scrollAmount, bool update);
    void StepFocusAcross(std::int32_t steps);
    bool SelectNthElement(std::int32_t number);
    bool ActivateFocus();

    void KeyboardHandler(RKEvent* event);
    void HandleSelectOption(RKEvent* event);

    float spacing; // between items, as a fraction of the screen's height
    bool expandToFillParent = false;
};
