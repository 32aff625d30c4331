/*
 * Recolours or swaps the body of a row and picks the colour of its focus marker from where the
 * focus is or would return to. Nothing is remembered between calls.
 */
#include "widgets/RowPieces.h"

#include "ui/controls/RKIcon.h"
#include "widgets/HXFillGauge.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/Palette.h"

void RowPieces::SetBodyColor(RKUIObject& body, const NiColorA& color)
{
    if (auto* icon = Cast<RKIcon>(&body))
        icon->SetColor(&color);
    else if (auto* gauge = Cast<HXFillGauge>(&body))
        gauge->SetFillColor(color);
}

void RowPieces::ReplaceBody(RKPane& row, std::int32_t position, RKUIObject* body)
{
    RKUIObject* old = row.GetTrueNthChild(position);
    if (!old || !body || old == body)
        return;
    // Taken before the delete, after which the old body must not be touched.
    const RKRect bounds = old->GetBounds();
    // The qualified calls bypass any override of DeleteChild or InsertChild in the row's own
    // class.
    row.RKPane::DeleteChild(old, false);
    row.RKPane::InsertChild(position, body, bounds.left, bounds.top, false);
    body->Resize(bounds.width, bounds.height, false);
}

const NiColorA* RowPieces::GetMarkerColor(const RKUIObject& row, const NiColorA& focused)
{
    if (row.IsInTrueFocusPath())
        return &focused;
    HXStylizedWindow* window = HXStylizedWindow::FindAround(row);
    // The row is already known to be off the focus path, so in a focused window the focus is
    // elsewhere and this marker stays hidden.
    if (!window || window->IsInTrueFocusPath())
        return nullptr;
    const RKUIObject* leaf = window->GetFocusLeaf();
    return leaf == &row || leaf->HasAncestor(&row) ? &g_kHXButtonMarkerGray : nullptr;
}
