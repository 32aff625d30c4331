#pragma once

#include "widgets/HXMenu.h"

// The root of a station's menu tree: a menu without a title bar that is always open. At most one is shown at a time,
// the "open menu" of the game. Showing or hiding one does the same to the window around it.
class HXTopLevelMenu : public HXMenu {
    RK_CLASS(HXTopLevelMenu, HXMenu, CT_HX_TOP_LEVEL_MENU, Creatable{}, OwnHandlers{})

    explicit HXTopLevelMenu(std::int32_t id = 0) : HXMenu(id) {}
    explicit HXTopLevelMenu(const RKString& title, std::uint32_t menuFlags = HXMF_DEFAULTS, RKEvent* event = nullptr,
                            RKPane* interior = nullptr);
    ~HXTopLevelMenu() override;

    static HXTopLevelMenu* GetOpenMenu() { return openMenu; }
    static void OpenMenuFields(Record& record); // for the interface's section of a saved game

    void SetVisible(bool update = true) override; // hides the open menu first; a disabled menu stays hidden
    void SetNotVisible(bool update = true) override { CloseMenu(update); }
    virtual void CloseMenu(bool update = true);

    RKObject* GetOwner() const { return owner; } // the crew member, usually; cleared when the menu closes
    void SetOwner(RKObject* object) { owner = object; }
    bool IsResizeSubpane() const { return resizeSubpane; } // only stored, for scripts
    void SetResizeSubpane(bool on, bool update = true);

    float GetInteriorIndent() const override { return 0; }
    RKRect GetClientArea() override;
    NiPoint2 GetDesiredSize() override;
    void ResizeToContents(bool update = true) override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    void LayoutTitleBar() override;
    void LayoutFrame() override;

private:
    void MouseHandler(RKEvent* event);
    void KeyboardHandler(RKEvent* event);
    void HandleSelectOption(RKEvent* event) { PassToInterior(event); }

    static ObjRef<HXTopLevelMenu> openMenu;

    bool resizeSubpane = true;
    ObjRef<RKObject> owner;
};

// An object of the world that has a station's menu, as a crew member does.
class MenuOwner {
public:
    virtual HXTopLevelMenu* GetMenu() const = 0; // null for none

protected:
    ~MenuOwner() = default;
};
