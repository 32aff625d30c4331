/*
 * Builds a dialog with a file list, a framed screenshot area and a column of buttons, and
 * refreshes or deletes the listed files. Most sizes and positions come from script constants. The
 * areas are children of one middle pane and are found by position, so GetArea leads to both the
 * list and the buttons. The chosen file is a matter of focus: DeleteChosenFile acts on the item
 * that the file menu focuses, and then refreshes the list.
 */
#include "widgets/HXFileDialog.h"

#include "framework/EventTypes.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "platform/files/File.h"
#include "platform/files/Path.h"
#include "script/PyEmbed.h"
#include "ui/FocusManager.h"
#include "ui/controls/RKIcon.h"
#include "widgets/HXButton.h"
#include "widgets/HXFileMenu.h"
#include "widgets/HXRoundedButton.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXSubPane.h"
#include "widgets/LayoutConstant.h"

#include <cstdio>

static RKString GetDialogText(const char* key) { return g_kLocalizationManager.GetString("data/RKL/Options.rkl", key); }

// Reads the two constants `prefix`_X and `prefix`_Y, or _WIDTH and _HEIGHT.
static NiPoint2 ReadAreaPosition(const std::string& prefix)
{
    return {LayoutConstant::ReadOnce(prefix + "_X"), LayoutConstant::ReadOnce(prefix + "_Y")};
}

static NiPoint2 ReadAreaSize(const std::string& prefix)
{
    return {LayoutConstant::ReadOnce(prefix + "_WIDTH"), LayoutConstant::ReadOnce(prefix + "_HEIGHT")};
}

static RKPane* NewArea(const std::string& prefix)
{
    const NiPoint2 size = ReadAreaSize(prefix);
    return new RKPane(size.x, size.y);
}

// A corner piece from the script; an empty pane when that fails.
static RKUIObject* NewCurve(const char* kind)
{
    const NiPoint2 outer = ReadAreaSize("MAIN_MENU_SMALL_CURVE"), inner = ReadAreaSize("MAIN_MENU_SMALL_CURVE_INNER");
    // If the kind cannot be read from the script module, 0 is passed for it. Returning a pane
    // rather than null lets AddFrameEdge measure and place the result either way.
    RKUIObject* curve =
        PyEmbed_CallFunction<RKUIObject*>("UIHelpers", "CreateCurve",
                                          PyEmbed_GetModuleValue<std::int32_t>("UIHelpers", kind).value_or(0), inner.x,
                                          outer.x, inner.y, outer.y, NiColorA(g_kHXMenu1HighlightedBase),
                                          LayoutConstant::ReadOnce("MAIN_MENU_SMALL_CURVE_OUTER_ICON_WIDTH"))
            .value_or(nullptr);
    return curve ? curve : new RKPane;
}

// Two corner pieces with a bar between them, along the top or the bottom edge.
static void AddFrameEdge(RKPane& area, const char* leftCurve, const char* rightCurve, bool isBottom)
{
    const auto add = [&](RKUIObject* piece, float left) {
        area.AddChild(piece, left, isBottom ? area.GetHeight() - piece->GetHeight() : 0, false);
        return piece->GetRight() + 2 * DEFAULT_HX_INDENT_HORIZ;
    };
    // The helper returns where the next piece may start, two indents past the right edge. With an
    // area 0.5 wide, corners 0.05 wide and an indent of 0.005, the bar starts at 0.06 and is 0.45
    // - 0.01 - 0.06 = 0.38 wide, which leaves the same gap of 0.01 on the right.
    const float barLeft = add(NewCurve(leftCurve), 0);
    // The right corner is placed before the bar, because the bar's width is measured up to its
    // left edge.
    RKUIObject* right = NewCurve(rightCurve);
    add(right, area.GetWidth() - right->GetWidth());
    RKIcon* bar = WidgetIcons::Create(WidgetIcons::PLATE, &g_kHXMenu2HighlightedBase);
    bar->Resize(right->GetLeft() - 2 * DEFAULT_HX_INDENT_HORIZ - barLeft,
                LayoutConstant::ReadOnce("MAIN_MENU_HORIZONTAL_BLOCK_HEIGHT"), false);
    add(bar, barLeft);
    area.MoveTowardsFront(bar, false); // between its two corners
}

static RKPane* NewScreenshotArea()
{
    RKPane* area = NewArea("FILE_SCREENSHOT_AREA");
    AddFrameEdge(*area, "UPPER_LEFT_CURVE", "UPPER_RIGHT_CURVE", false);
    AddFrameEdge(*area, "LOWER_LEFT_CURVE", "LOWER_RIGHT_CURVE", true);
    return area;
}

HXFileDialog::HXFileDialog(float width, float height) : RKPane(width, height)
{
    const auto add = [](RKPane& to, RKPane* area, const char* positionPrefix) {
        const NiPoint2 position = ReadAreaPosition(positionPrefix);
        to.AddChild(area, position.x, position.y, false);
    };
    // The middle pane must stay the first child and the areas must keep this order, since GetArea
    // finds both by position.
    RKPane* middle = NewArea("MAIN_MENU_MIDDLE_CONTENT");
    add(*this, middle, "MAIN_MENU_MIDDLE_CONTENT");
    add(*middle, NewArea("FILE_TOP_AREA"), "FILE_TOP_AREA");
    add(*middle, NewArea("MAIN_MENU_MIDDLE_CONTENT"), "MAIN_MENU_CONFIGURE_TAB");
    add(*middle, NewFileList(), "FILE_LIST_AREA");
    add(*middle, NewScreenshotArea(), "FILE_SCREENSHOT_AREA");
    g_kFocusManager.AddObjectToTabOrder(GetArea(FILE_LIST));
}

RKPane* HXFileDialog::NewFileList()
{
    const RKString title = GetDialogText("Files");
    const NiPoint2 size = ReadAreaSize("FILE_LIST_AREA");
    auto* window = new HXStylizedWindow("StylizedWindow", "NoMinimize", &title);
    // The window takes nine tenths of the area's height: 0.45 for an area of 0.5.
    window->SetFixedSize(size.x, 0.9f * size.y);
    window->SetTitleBarThickness(0.0291667f);

    auto* menu = new HXFileMenu("Files", ".", "*.*");
    menu->SetActivationEvent(NewEvent(ET_HX_FILE_DIALOG_FILE_CHOSEN, menu, this));
    menu->GetList()->SetRadioGroup(true);
    window->AddChild(menu, 0, 0, false);
    menu->SetFocus(menu->GetFirstChild());
    return window;
}

RKPane* HXFileDialog::GetArea(Area area) const
{
    const auto* middle = GetOwnChild<RKPane>(0);
    return middle ? middle->GetOwnChild<RKPane>(area) : nullptr;
}

// -- The files --------------------------------------------------------------------------------------------------------

HXFileMenu* HXFileDialog::GetFileMenu() const
{
    const auto* window = Cast<HXStylizedWindow>(GetArea(FILE_LIST));
    return window ? Cast<HXFileMenu>(window->GetFirstChild()) : nullptr;
}

void HXFileDialog::RefreshFileList()
{
    // Refreshing may destroy the dialog or the menu, so both are checked afterwards.
    const ObjRef<HXFileDialog> self = this;
    const ObjRef<HXFileMenu> menu = GetFileMenu();
    if (menu)
        menu->Refresh();
    if (!self || !menu)
        return;
    // Each button gets an event made with that item, so that events from different files can be
    // told apart. Other children are skipped.
    for (std::int32_t i = 0; i < menu->GetNumChildren(); ++i)
        if (auto* item = Cast<HXButton>(menu->GetNthChild(i)))
            item->SetActivationEvent(NewEvent(ET_HX_FILE_DIALOG_FILE_CHOSEN, item, this));
    const ObjRef<HXStylizedWindow> window = menu->GetContainingWindow();
    if (window)
        window->ScrollToTop(); // the first file has the focus again
    if (window)
        window->RefitAndLayout();
}

HXButton* HXFileDialog::GetChosenItem() const
{
    // Null when there is no menu or when its focus is not on a button.
    return GetFileMenu() ? Cast<HXButton>(GetFileMenu()->GetFocus()) : nullptr;
}

void HXFileDialog::DeleteChosenFile()
{
    const HXButton* item = GetChosenItem();
    if (!item)
        return;
    const std::string path = GetFileMenu()->GetPathOf(*item);
    // A path outside the game folder is reported without DeleteFile being called. The list is
    // refreshed in either case, so it also catches up when the file was already gone.
    if (!IsInsideGameFolder(path) || !DeleteFile(path)) // scripts choose the directory
        std::fprintf(stderr, "%s cannot be deleted.\n", path.c_str());
    RefreshFileList();
}

// -- Buttons ----------------------------------------------------------------------------------------------------------

HXRoundedButton* HXFileDialog::AddButton(const char* textKey, std::int32_t eventType)
{
    const NiPoint2 size = ReadAreaSize("MAIN_MENU_TOP_BUTTON");
    const float spacing = PyEmbed_GetModuleValue<float>("MainMenu.mainmenu", "g_fVerticalSpacing").value_or(0);
    auto* button = new HXRoundedButton(GetDialogText(textKey), nullptr, size.x, size.y);
    // The event refers to the button, so it can only be made once the button exists; the
    // constructor gets null instead.
    button->SetActivationEvent(NewEvent(eventType, button, this));
    button->SetNormalColor(g_kMainMenuButtonColor);
    button->SetSelectedColor(g_kMainMenuButtonSelectedColor);
    button->SetHighlightedColor(g_kMainMenuButtonHighlightedColor);
    button->SetDisabledColor(g_kHXMenu1Disabled);
    button->SetColorBasedOnFlags();
    RKPane* area = GetArea(BUTTON_AREA);
    // The count is read before the button is added, so the first one lands at 0. With a height of
    // 0.04 and a spacing of 0.01, the third lands at 2 * 0.05 = 0.1. The positions that GetButton
    // takes follow the order of these calls.
    area->AddChild(button, 0, static_cast<float>(area->GetNumChildren()) * (size.y + spacing), false);
    return button;
}

HXRoundedButton* HXFileDialog::GetButton(std::int32_t position) const
{
    const RKPane* area = GetArea(BUTTON_AREA);
    return area ? area->GetOwnChild<HXRoundedButton>(position) : nullptr;
}

void HXFileDialog::EnableButton(std::int32_t position, bool on) const
{
    // A position without a button is ignored, so callers need not know whether it has been added.
    if (HXRoundedButton* button = GetButton(position))
        on ? button->SetEnabled() : button->SetDisabled();
}
