/*
 * Computes a menu's size and places its title bar pieces, arrows, marker and item pane.
 * ForceUpdate lays out the title bar first and the frame second, because the arrows and the
 * interior are placed from the bounds of the left cap and body that the first step sets. Widths
 * flow inward, from the parent to the title bar, the interior and the items, while heights flow
 * outward from the desired size of the item list. Inner calls pass false as the update flag, so
 * that a pass over the pieces finishes before a layout or refit starts.
 */
#include "widgets/HXMenu.h"
#include "ui/RKUIModule.h"
#include "ui/controls/RKIcon.h"
#include "ui/text/RKParagraph.h"
#include "widgets/EndCapRow.h"
#include "widgets/HXButton.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXSubPane.h"
#include "widgets/LayoutConstant.h"
#include "widgets/RowPieces.h"

#include <algorithm>

// Between the title bar and the first item.
static float GetTitleGap() { return RKUIModule::PixelAlignValue(DEFAULT_HX_INDENT_VERT, false); }

// -- Measures ---------------------------------------------------------------------------------------------------------

float HXMenu::GetTitleBarHeight() const
{
    const RKUIObject* body = GetTrueNthChild(BODY);
    return body ? body->GetHeight() : 0;
}

float HXMenu::GetInteriorHeight() const { return GetList() ? GetList()->GetDesiredSize().y : 0; }
float HXMenu::GetActualHeight() { return std::min(GetHeight(), GetTitleBarHeight() + GetInteriorHeight()); }

float HXMenu::GetInteriorIndent() const
{
    const RKUIObject* leftCap = GetTrueNthChild(LEFT_CAP);
    return leftCap ? RKUIModule::PixelAlignValue(leftCap->GetWidth() / 3) : 0;
}

// The width comes from the parent if there is one, as in LayoutTitleBar, so both agree even before
// the menu itself is resized. With a parent 300 wide and a left cap 24 wide, the indent is 8 and
// the area is 292 wide.
RKRect HXMenu::GetClientArea()
{
    const float indent = GetInteriorIndent(), width = GetParent() ? GetParent()->GetWidth() : GetWidth();
    return {indent, GetTitleBarHeight() + GetTitleGap(), width - indent, GetInteriorHeight()};
}

NiPoint2 HXMenu::GetDesiredSize()
{
    const auto pieces = GetPieces();
    if (!pieces)
        return RKUIObject::GetDesiredSize();
    const NiPoint2 titleBar{pieces->leftCap->GetWidth() + pieces->marker->GetWidth() + pieces->title->GetWidth() +
                                pieces->rightCap->GetWidth() + 3 * DEFAULT_HX_INDENT_HORIZ + 2 * MARKER_INDENT_HORIZ,
                            pieces->leftCap->GetHeight()};
    if (!IsOpened())
        return titleBar;
    const NiPoint2 items = GetList() ? GetList()->GetDesiredSize() : NiPoint2::ZERO;
    return {std::max(titleBar.x, items.x), titleBar.y + GetTitleGap() + items.y};
}

// -- Size -------------------------------------------------------------------------------------------------------------

void HXMenu::Resize(float width, float height, bool update)
{
    RKWindow::Resize(width, height, false);
    if (RKPane* interior = GetSubPane()) {
        // Only the width follows the menu here. LayoutTitleBar sets the interior's height from its
        // contents.
        interior->Resize(width - GetInteriorIndent(), interior->GetHeight(), false);
        ResizeItems();
    }
    if (!update)
        return;
    if (HXStylizedWindow* window = GetContainingWindow())
        window->RefitAndLayout();
    else
        Layout();
}

// Needs an interior, which Resize checks before calling. Submenus read their parent's width in
// ForceUpdate, so the interior must already have its new width.
void HXMenu::ResizeItems()
{
    const RKPane* interior = GetSubPane();
    for (std::int32_t i = 0; i < interior->GetTrueNumChildren(); ++i) {
        if (auto* submenu = interior->GetOwnChild<HXMenu>(i))
            submenu->ForceUpdate(false);
        else if (auto* button = interior->GetOwnChild<HXButton>(i))
            button->Resize(interior->GetWidth(), button->GetHeight(), false);
    }
}

void HXMenu::ResizeToContents(bool update)
{
    // Kept for comparison after the resize, so that ResizeEnclosing learns whether the bounds
    // really changed.
    const RKRect before = GetBounds();
    float width = GetWidth();
    if (const auto* list = Cast<HXSubPane>(GetParent()))
        width = list->GetWidth();
    else if (const HXStylizedWindow* window = GetContainingWindow())
        width = window->GetMaximumInteriorWidth();
    Resize(width, GetDesiredHeight(), false);
    if (update)
        HXSubPane::ResizeEnclosing(*this, GetBounds() != before);
}

// -- Title bar and interior -------------------------------------------------------------------------------------------

void HXMenu::ForceUpdate(bool update)
{
    LayoutTitleBar();
    LayoutFrame();
    if (update)
        Layout();
}

void HXMenu::LayoutTitleBar()
{
    const auto pieces = GetPieces();
    if (!pieces)
        return;
    const float width = GetParent() ? GetParent()->GetWidth() : GetWidth();
    const EndCapRow row = EndCapRow::WithWidth({pieces->leftCap->GetArtworkSize(), pieces->rightCap->GetArtworkSize()},
                                               width, pieces->title->GetHeight() + 2 * DEFAULT_HX_INDENT_VERT);
    pieces->leftCap->SetBounds(row.leftCap, false);
    pieces->marker->SetBounds(row.marker, false);
    pieces->body->SetBounds(row.body, false);
    pieces->rightCap->SetBounds(row.rightCap, false);
    const RKRect caption = row.GetCaptionArea(IsUseEndCapSpace());
    pieces->titlePane->SetBounds({caption.left + DEFAULT_HX_INDENT_HORIZ, DEFAULT_HX_INDENT_VERT,
                                  caption.width - DEFAULT_HX_INDENT_HORIZ, caption.height},
                                 false);
    for (RKIcon* arrow : {pieces->closeArrow, pieces->openArrow}) {
        // Scaled from the artwork size and not from the present size, so repeated layouts do not
        // shrink or grow the arrows further.
        const NiPoint2 size = arrow->GetArtworkSize() * row.scale;
        arrow->Resize(size.x, size.y, false);
    }
    if (!GetParent())
        return;
    // The base Resize is used because HXMenu::Resize would also resize the interior and its items.
    // The caps already have their new bounds at this point, and both the opened height and the
    // interior's indent depend on them.
    RKUIObject::Resize(width, IsOpened() ? GetDesiredHeight() : row.body.height, false);
    if (IsOpened())
        pieces->interior->Resize(width - GetInteriorIndent(), GetInteriorHeight(), false);
}

void HXMenu::LayoutFrame()
{
    // A fraction of the left cap's width.
    static LayoutConstant arrowOffset("HXMENU_ARROW_OFFSET_X", LayoutConstant::WITH_ICONS);
    if (!GetParent())
        return;
    const float arrowLeft = arrowOffset.Get();
    const auto pieces = GetPieces();
    if (!pieces)
        return;
    const auto show = [](RKUIObject* piece, bool on, bool update = false) {
        on ? piece->SetVisible(update) : piece->SetNotVisible(false);
    };

    const RKRect& cap = pieces->leftCap->GetBounds();
    // Centers each arrow in the height of the cap: a cap 30 high and an arrow 18 high leave 6
    // above it. With an offset of 0.25 and a cap 40 wide, the arrow starts 10 from the cap's left
    // edge.
    for (RKIcon* arrow : {pieces->closeArrow, pieces->openArrow})
        arrow->SetPosition(cap.left + arrowLeft * cap.width, cap.top + (cap.height - arrow->GetHeight()) / 2, false);
    const bool hasItems = GetNumChildren() > 0;
    show(pieces->closeArrow, hasItems && IsOpened() && IsCloseable());
    show(pieces->openArrow, hasItems && !IsOpened() && IsOpenable());

    // The marker overlaps no other piece, so it can appear without a layout of the whole menu.
    const NiColorA* markerColor = RowPieces::GetMarkerColor(*this, g_kHXButtonMarkerDefault);
    // A null color means that the menu has no marker at present, and the next line then hides the
    // piece.
    pieces->marker->SetColor(markerColor);
    show(pieces->marker, markerColor, true);

    pieces->interior->SetPosition(GetInteriorIndent(), GetTitleBarHeight() + GetTitleGap(), false);
    show(pieces->interior, IsOpened());
}

// Runs when the menu is put into a pane.
void HXMenu::UpdateCompletelyVisible()
{
    RKWindow::UpdateCompletelyVisible();
    ForceUpdate(false);
    ResetColorScheme();
    if (HXSubPane* list = GetList())
        list->ResizeToContents(IsOpened()); // a closed menu stays as high as it is
    else
        ResizeToContents();
}

void HXMenu::Layout()
{
    if (!IsCompletelyVisible())
        return;
    // Passing false keeps ForceUpdate from calling Layout again from inside Layout.
    if (const auto* list = Cast<HXSubPane>(GetParent()); list && list->GetWidth() != GetWidth())
        ForceUpdate(false); // the list got its width after the menu was added
    if (useUIHeight && level != CountLevel())
        ResetColorScheme();
    RKPane::Layout();
}
