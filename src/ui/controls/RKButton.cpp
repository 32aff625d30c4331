/*
 * Shows one icon as the button's first child and fits the button to it. Changes of state arrive in
 * `StateSet` and go on to `UpdateIcon`, which picks the icon, resizes the button if the number
 * changed, and sets the colour again.
 */
#include "ui/controls/RKButton.h"

#include "framework/math/ToInt.h"
#include "framework/objects/Record.h"
#include "ui/controls/RKIcon.h"

RKButton::RKButton(const char* iconGroup, std::int32_t firstIcon, const NiColorA* color_) : RKButtonBase(0.0f, 0.0f)
{
    if (color_)
        color = *color_;
    SetIcons(iconGroup, firstIcon);
}

void RKButton::SetIcons(const char* iconGroup, std::int32_t firstIcon)
{
    KillChildren();
    groupName = iconGroup;
    if (!iconGroup)
        return;
    firstIconNum = firstIcon;
    auto* icon = new RKIcon(iconGroup, firstIcon);
    AddChild(icon, 0, 0, false);
    UpdateIcon(false);
    // Needed even after `UpdateIcon`, which resizes only when the number changes: a selected,
    // enabled button keeps the first icon.
    Resize(icon->GetWidth(), icon->GetHeight(), true);
}

void RKButton::SetIconColor(const NiColorA* newColor)
{
    color = newColor ? std::optional(*newColor) : std::nullopt;
    UpdateIcon(true);
}

void RKButton::UpdateIcon(bool update)
{
    RKIcon* icon = Cast<RKIcon>(GetFirstChild());
    if (!icon)
        return;
    // With first icon 10, pressed gives 10, enabled 11 and disabled 12; disabled wins over
    // selected. Adding as double keeps the sum from overflowing 32 bits.
    const std::int32_t wanted = ToInt(static_cast<double>(firstIconNum) + (!IsEnabled() ? 2 : IsSelected() ? 0 : 1));
    if (icon->GetIconNum() != wanted) {
        icon->SetIconNum(wanted, false);
        icon->SizeToArtwork(false);
        Resize(icon->GetWidth(), icon->GetHeight(), update);
    }
    icon->SetColor(color ? &*color : nullptr);
}

void RKButton::ScreenResized()
{
    if (auto* icon = GetOwnChild<RKIcon>(0)) {
        icon->SizeToArtwork(false);
        Resize(icon->GetWidth(), icon->GetHeight());
    }
}

void RKButton::StateSet(std::uint32_t, bool update) { UpdateIcon(update); }

void RKButton::Fields(Record& record)
{
    RKButtonBase::Fields(record);
    record.Values(firstIconNum);
    record.TextOrNull(groupName);
    const bool isColored = record.Flag(color.has_value());
    // On loading, the colour must exist before its four parts can be read into it.
    if (record.IsLoading())
        color = isColored ? std::optional(NiColorA()) : std::nullopt;
    if (color)
        record.Values(color->r, color->g, color->b, color->a);
}
