#pragma once

#include "framework/texts/RKString.h"
#include "ui/windows/RKWindow.h"
#include "widgets/Palette.h"

#include <optional>

class HXButton;
class HXStylizedWindow;
class HXSubPane;
class RKIcon;
class RKMouseEvent;
class RKParagraph;

// The menu flags that are only set and cleared. A line gives the name of the state, its flag, and the two setters.
// clang-format off
#define HX_MENU_STATES(X) \
    X(TwoClicks, HXMF_TWO_CLICKS, SetTwoClicks, SetSingleClick) \
    X(Openable, HXMF_OPENABLE, SetOpenable, SetNotOpenable) \
    X(Closeable, HXMF_CLOSEABLE, SetCloseable, SetNotCloseable) \
    X(ClickedOnce, HXMF_CLICKED_ONCE, SetClickedOnce, ClearClickedOnce) \
    X(Opened, HXMF_OPENED, SetOpened, ClearOpened)
// clang-format on

// A title bar that looks like an HXButton and opens into a list of items below it. Menus nest, and each level has its
// own colour scheme. A menu is as wide as its parent.
//
// As in every window, the operations on children address the items. The pieces of the title bar are the menu's own
// children.
class HXMenu : public RKWindow {
    RK_CLASS(HXMenu, RKWindow, CT_HX_MENU, Creatable{}, OwnHandlers{})

    enum Flags : std::uint32_t {
        HXMF_TWO_CLICKS = 0x80000000, // the first click on an unfocused menu only gives it the focus
        HXMF_OPENABLE = 0x40000000,
        HXMF_CLOSEABLE = 0x20000000,
        HXMF_AUTO_CHOOSE = 0x10000000, // each click toggles the chosen state
        HXMF_FLAGS_MASK = 0xF0000000,  // the ones that can be given at construction
        HXMF_CLICKED_ONCE = 0x08000000,
        HXMF_OPENED = 0x04000000,
        HXMF_CHOSEN = 0x02000000,
        HXMF_DONT_USE_END_CAP_SPACE = 0x01000000,
        HXMF_DEFAULTS = HXMF_OPENABLE | HXMF_CLOSEABLE,
    };
    enum Child : std::int32_t {
        INTERIOR,
        TITLE_PANE,
        BODY,
        FOCUS_MARKER,
        CLOSE_ARROW,
        OPEN_ARROW,
        LEFT_CAP,
        RIGHT_CAP
    };

    explicit HXMenu(std::int32_t id = 0) : RKWindow(id) {}
    // Without an interior it makes an HXSubPane.
    explicit HXMenu(const RKString& title, std::uint32_t menuFlags = HXMF_DEFAULTS, RKEvent* event = nullptr,
                    RKPane* interior = nullptr);

    // -- Title --------------------------------------------------------------------------------------------------------
    RKParagraph* GetText() const;
    virtual RKString GetName() const;
    virtual void SetName(const RKString& title, bool update = true);
    bool IsUseEndCapSpace() const { return !HasFlag(HXMF_DONT_USE_END_CAP_SPACE); } // the title may cover the right cap
    void SetUseEndCapSpace(bool on, bool update = true);
    void SetFullTitleBar(bool on, bool update = true); // only stored
    void ReplaceBody(RKUIObject* body);                // with a fill gauge, for example; the menu owns it

    // -- Items --------------------------------------------------------------------------------------------------------
    HXSubPane* GetList() const; // the interior, unless that is another kind of pane
    virtual HXMenu* GetSubmenu(const RKString& name) const;
    virtual HXButton* GetButton(const RKString& name) const;
    virtual void RemoveItem(const RKString& name);
    void InsertChild(std::int32_t position, RKUIObject* child, float x = 0, float y = 0, bool update = true) override;
    void RemoveChild(RKUIObject* child, bool update = true) override;
    void DeleteChild(RKUIObject* child, bool update = true) override;

    // -- Opening and choosing -----------------------------------------------------------------------------------------
#define HX_MENU_STATE(Name, flag, Set, Clear)                                                                          \
    bool Is##Name() const { return HasFlag(flag); }                                                                    \
    virtual void Set() { SetFlag(flag, true); }                                                                        \
    virtual void Clear() { SetFlag(flag, false); }
    HX_MENU_STATES(HX_MENU_STATE)
#undef HX_MENU_STATE
    virtual void Open(bool update = true);
    virtual void Close(bool update = true); // closes the focused submenu too
    void HandleClick();                     // what a click on the title does

    bool IsChosen() const { return HasFlag(HXMF_CHOSEN); } // shown in the colours of one level less
    void SetChosen(bool on, bool update = true);
    bool IsAutoChoose() const { return HasFlag(HXMF_AUTO_CHOOSE); }
    void SetAutoChoose(bool on) { SetFlag(HXMF_AUTO_CHOOSE, on); }

    virtual void SetActivationEvent(RKEvent* event) { activation = event; } // a copy is queued at each click
    virtual void ClearActivationEvent() { activation = {}; }
    virtual void SendActivationEvent();

    // -- Size and layout ----------------------------------------------------------------------------------------------
    virtual float GetTitleBarHeight() const;
    virtual float GetDesiredHeight() { return GetDesiredSize().y; }
    virtual float GetActualHeight();
    virtual float GetInteriorIndent() const;
    virtual RKRect GetClientArea(); // where the items are when the menu is open
    NiPoint2 GetDesiredSize() override;
    void Resize(float width, float height, bool update = true) override;
    virtual void ResizeToContents(bool update = true);
    void ForceUpdate(bool update = true); // arranges the title bar and the interior again
    HXStylizedWindow* GetContainingWindow() const;

    // -- Colours ------------------------------------------------------------------------------------------------------
    void SetUseUIHeight(bool on); // whether the nesting level picks the scheme
    virtual void ResetColorScheme();
    void UpdateColorScheme(); // applies the scheme's entry for the current state

    void SetEnabled(bool update = true) override { ChangeState(RKUIO_ENABLED, true, update); }
    void SetDisabled(bool update = true) override;
    void SetSelected(bool update = true) override { ChangeState(RKUIO_SELECTED, true, update); }
    void SetNotSelected(bool update = true) override { ChangeState(RKUIO_SELECTED, false, update); }
    void SetHighlighted(bool update = true) override;
    void SetNotHighlighted(bool = true) override { ChangeState(RKUIO_HIGHLIGHTED, false, false); }

    // -- Focus. The chain runs from the menu straight to its focused item, and ends at a closed menu. -----------------
    void SetFocus(RKUIObject* child, bool update = true) override;
    RKUIObject* GetFocus() const override { return IsOpened() ? RKWindow::GetFocus() : nullptr; }
    RKUIObject* GetFocusLeaf() override { return GetFocus() ? GetFocus()->GetFocusLeaf() : this; }
    std::int32_t FocusHeight() override { return GetFocus() ? GetFocus()->FocusHeight() + 1 : 0; }
    void GotFocus(bool update) override { FocusChanged(update); }
    void LostFocus(bool update) override { FocusChanged(update); }
    void GotTrueFocusPath(bool update) override;
    void LostTrueFocusPath(bool update) override;

    void UpdateCompletelyVisible() override;
    void ScreenResized() override { ForceUpdate(); }
    void Layout() override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    struct Pieces {
        RKPane *interior, *titlePane;
        RKParagraph* title;
        RKUIObject* body;
        RKIcon *marker, *closeArrow, *openArrow, *leftCap, *rightCap;
    };
    std::optional<Pieces> GetPieces() const; // empty when a script has taken the menu apart

    virtual void ApplyColorScheme(std::int32_t entry);
    virtual void LayoutTitleBar(); // sizes the pieces, the interior and the menu itself
    virtual void LayoutFrame();    // places, shows and hides them

    // The mouse handling that HXTopLevelMenu shares: events for the items are passed on, and the rest are marked
    // handled. Returns true for a press or release of the left button that is meant for the menu itself.
    bool RouteMouse(RKMouseEvent& mouse);
    void PassToInterior(RKEvent* event);
    void KeyboardHandler(RKEvent* event);

private:
    void ChangeState(std::uint32_t flag, bool on, bool update);
    void FocusChanged(bool update);
    void ItemsChanged(bool update);
    void OpenedChanged(bool update);
    void ResizeItems();
    float GetInteriorHeight() const;
    std::int32_t CountLevel() const;
    bool CloseByKey();

    void MouseHandler(RKEvent* event);
    void HandleSelectOption(RKEvent* event);

    EventRef activation;
    std::int32_t level = -1; // of the colour scheme; -1 until the menu has been placed
    bool useUIHeight = true;
    bool fullTitleBar = false;
};
