/*
 * Keeps the rows of the target list in step with the player's choice and aim. Choose marks one row
 * and unmarks its siblings, whether they are menus or buttons. IsListed filters by targetability
 * and condition. IsAimedAt compares a row's subsystem with the current player's target subsystem,
 * and its answer can serve as the switch for ShowAim, which creates, places or hides the sign.
 */
#include "screens/targeting/TargetListRows.h"

#include "app/campaign/Game.h"
#include "ships/ShipClass.h"
#include "ui/controls/RKIcon.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXButton.h"
#include "widgets/HXMenu.h"

void TargetListRows::Choose(HXMenu& menu, RKUIObject* row)
{
    // Returning here leaves the present choice as it was. The test for null comes first, since a
    // menu without such a pane would otherwise match a null row and keep its old choice.
    if (row && row == menu.GetSubPane())
        return;
    for (std::int32_t i = 0; i < menu.GetNumChildren(); ++i) {
        RKUIObject* child = menu.GetNthChild(i);
        if (auto* submenu = Cast<HXMenu>(child))
            submenu->SetChosen(child == row, false);
        else if (auto* button = Cast<HXButton>(child))
            button->SetChosen(child == row, false);
    }
}

bool TargetListRows::IsListed(const ShipSubsystem& subsystem)
{
    return (subsystem.IsTargetable() || subsystem.HasTargetableChildSubsystem()) &&
           subsystem.GetCombinedConditionPercentage() > 0;
}

bool TargetListRows::IsAimedAt(const ShipSubsystem* subsystem, bool isOpened)
{
    const ShipClass* player = Game::GetCurrentPlayer();
    const ShipSubsystem* aim = player ? player->GetTargetSubsystem() : nullptr;
    // An opened row leaves the sign to the part's own row. Only the direct parent is compared, so
    // a closed row does not answer for parts two levels down.
    return subsystem && aim && (aim == subsystem || (!isOpened && aim->GetParentSubsystem() == subsystem));
}

// The sign lies beside the caption, in the pane that covers the body.
void TargetListRows::ShowAim(const RKParagraph* caption, const RKUIObject* body, bool on)
{
    constexpr std::int32_t position = 1, subsystemIcon = 4;
    constexpr float enlargement = 1.5f;
    RKPane* pane = caption ? caption->GetParent() : nullptr;
    if (!pane || !body)
        return;
    auto* sign = pane->GetOwnChild<RKIcon>(position);
    // The sign is made when first needed; hiding one that was never made creates nothing.
    if (!sign && on) {
        sign = new RKIcon("ReticleTextures", subsystemIcon, &g_kHXMenuArrowColor);
        pane->AddChild(sign, 0, 0, false);
    }
    if (!sign)
        return;
    on ? sign->SetVisible(false) : sign->SetNotVisible(false);
    const NiPoint2 artwork = sign->GetArtworkSize();
    sign->Resize(enlargement * artwork.x, enlargement * artwork.y, false);
    // Subtracting the pane's left and top turns the body's edges into positions within the pane.
    // With the body's right at 0.30, the pane's left at 0.02, a sign 0.01 wide and an indent of
    // 0.005, x is 0.26.
    sign->SetPosition(body->GetRight() - pane->GetLeft() - sign->GetWidth() - 2 * DEFAULT_HX_INDENT_HORIZ,
                      (body->GetHeight() - sign->GetHeight()) / 2 - pane->GetTop(), false);
}
