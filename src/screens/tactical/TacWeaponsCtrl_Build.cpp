/*
 * Builds the panel's contents for one ship as three stacked panes with a separator before the
 * last. BuildContents has each pane made on its own, removes the old children, then places the new
 * ones from top to bottom and chooses where the keyboard focus starts. A pane for which the ship
 * has no system stays at height 0, which BuildContents reads as empty. The order in which children
 * are added must match the position enums in the class, because the toggles are looked up by
 * position. Toggles send their events to the panel itself, so a rebuild needs no further wiring.
 */
#include "screens/tactical/TacWeaponsCtrl.h"

#include "framework/EventTypes.h"
#include "screens/StationTexts.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/CloakingSubsystem.h"
#include "ships/weapons/PhaserSystem.h"
#include "ships/weapons/TorpedoSystem.h"
#include "ships/weapons/TractorBeamSystem.h"
#include "ui/controls/RKIcon.h"
#include "ui/drawing/RKFontManager.h"
#include "ui/drawing/RKIconManager.h"
#include "ui/text/RKParagraph.h"
#include "widgets/FocusNavigation.h"
#include "widgets/HXToggle.h"
#include "widgets/LayoutConstant.h"

namespace weapons_control {

constexpr std::int32_t USABLE = RKUIO_ENABLED | RKUIO_VISIBLE;

static float GetGap() { return g_kIconManager.ToScreenHeight(2); }

static float GetPaneWidth()
{
    // A configured width of up to 1 is used as it is, so 0.3 stays 0.3, while 1.5 gives 0.25.
    constexpr float widest = 0.25f; // also when the constant is missing
    static LayoutConstant width("WEAPONS_CTRL_PANE_WIDTH", LayoutConstant::WITH_ICONS);
    return width.Get() <= 1 ? width.Get() : widest;
}

// Puts a row below the others of the pane, which grows by it unless the row is hidden.
static void AddRow(RKPane& pane, RKUIObject* row)
{
    // The first row starts at the very top without a gap. In a pane 0.10 high with a gap of 0.01,
    // the next row starts at 0.11.
    const float top = pane.GetHeight() > 0 ? pane.GetHeight() + GetGap() : 0;
    pane.AddChild(row, TAC_WEAPONS_CTRL_INDENT_HORIZ, top, false);
    // A hidden row still counts as a child, so the positions of later rows hold, but the next row
    // is drawn in its place.
    if (row->IsVisible())
        pane.Resize(pane.GetWidth(), row->GetBottom(), false);
}

static RKParagraph* NewHeader(const RKString& text)
{
    constexpr float fontSize = 5; // the scripts register a font of this size that suits each screen
    const RKFontGroup* font = g_kFontManager.GetDefaultFont();
    auto* header =
        new RKParagraph(text, 1, &g_kTacWeaponsCtrlHeaderTextColor, font ? font->GetFontName() : nullptr, fontSize);
    header->SetNoFocus();
    return header;
}

// Every state sends the panel the same event.
static HXToggle* NewToggle(RKEventHandlerObject& panel, const char* captionKey, std::int32_t eventType,
                           const std::vector<RKString>& values, const LevelColors& colors)
{
    HXToggle::States states;
    // State i takes value i. Values beyond the number of states are dropped, and states without a
    // value keep their default, with no event.
    for (std::size_t i = 0; i < values.size() && i < states.size(); ++i)
        states[i] = {values[i], NewEvent(eventType, nullptr, &panel)};
    auto* toggle = new HXToggle(GetStationText(captionKey), 0, std::move(states), 0);
    toggle->SetUseUIHeight(false);
    toggle->SetNormalColor(colors.normal);
    toggle->SetSelectedColor(colors.selected);
    toggle->SetHighlightedColor(colors.highlighted);
    toggle->SetDisabledColor(colors.disabled);
    toggle->SetColorBasedOnFlags();
    // The room around the text is one gap or two indents, whichever is larger: text of 0.030 with
    // a gap of 0.004 and an indent of 0.003 gives 0.036.
    const float height = toggle->GetText()->GetHeight() + std::max(GetGap(), 2 * DEFAULT_HX_INDENT_VERT);
    toggle->Resize(GetPaneWidth() - 2 * TAC_WEAPONS_CTRL_INDENT_HORIZ, height, false);
    return toggle;
}

// A header begins where the caption of the toggle below it does.
static void AlignHeader(RKUIObject& header, const HXToggle& toggle)
{
    // The toggle must already be in its pane. The pane itself has no parent yet, so the screen
    // offset serves as a position within the pane.
    header.SetPosition(toggle.GetText()->GetScreenOffset().x, header.GetTop(), false);
}

} // namespace weapons_control

RKString TacWeaponsCtrl::LocalizeName(const char* name)
{
    const RKLocalizationDatabase* names = g_kLocalizationManager.Load("data/RKL/Subsystems.rkl", false);
    // A name without a translation is shown as it stands.
    return name && names && names->HasString(name) ? names->GetString(name) : RKString(name);
}

// The names of the torpedo types are left to `RefreshTorpedoSettings`.
RKPane* TacWeaponsCtrl::BuildTorpedoPane(const ShipClass* ship)
{
    using namespace weapons_control;
    auto* const pane = new RKPane(GetPaneWidth(), 0);
    TorpedoSystem* const system = ship ? ship->GetTorpedoSystem() : nullptr;
    if (!system)
        return pane;
    std::vector<RKString> chains;
    // The names go in by chain index, so a state of the spread toggle has the same number as its
    // firing chain.
    for (std::int32_t i = 0; i < system->GetNumFiringChains(); ++i)
        chains.push_back(LocalizeName(system->GetFiringChainName(i)));
    RKParagraph* const header = NewHeader(GetStationText("Torpedoes"));
    HXToggle* const type = NewToggle(*this, "Type:", ET_TORP_TYPE_TOGGLE_CLICKED, {}, GetLevelColors(2));
    HXToggle* const spread = NewToggle(*this, "Spread:", ET_TORP_SPREAD_TOGGLE_CLICKED, chains, GetLevelColors(2));
    // With fewer than two chains there is nothing to choose. The toggle is hidden rather than left
    // out, so GetTorpSpreadToggle still finds it.
    if (chains.size() < 2)
        spread->SetNotVisible(false);

    AddRow(*pane, header);
    // This empty text holds the TORPEDO_COUNT position. It bypasses AddRow so that it adds no
    // height and the type toggle follows directly below the header.
    pane->AddChild(NewHeader(""), 0, 0, false);
    AddRow(*pane, type);
    AddRow(*pane, spread);
    AlignHeader(*header, *type);
    return pane;
}

RKPane* TacWeaponsCtrl::BuildPhaserPane(const ShipClass* ship)
{
    using namespace weapons_control;
    auto* const pane = new RKPane(GetPaneWidth(), 0);
    if (!ship || !ship->GetPhaserSystem())
        return pane;
    RKParagraph* const header = NewHeader(GetStationText("Phasers"));
    HXToggle* const intensity = NewToggle(*this, "Intensity:", ET_PHASER_INTENSITY_TOGGLE_CLICKED,
                                          {GetStationText("Low"), GetStationText("Full")}, GetLevelColors(2));
    // The header must come first, as INTENSITY_TOGGLE is position 1.
    AddRow(*pane, header);
    AddRow(*pane, intensity);
    AlignHeader(*header, *intensity);
    return pane;
}

RKPane* TacWeaponsCtrl::BuildOtherPane(const ShipClass* ship)
{
    using namespace weapons_control;
    auto* const pane = new RKPane(GetPaneWidth(), 0);
    if (!ship)
        return pane;
    LevelColors colors = GetLevelColors(0);
    colors.selected = g_kMainMenuButtonSelectedColor;
    HXToggle* const tractor = NewToggle(*this, "Tractor", ET_OTHER_BEAM_TOGGLE_CLICKED,
                                        {GetStationText("Out of Range"), GetStationText("Off")}, colors);
    tractor->SetState(OFF, false);
    // The hidden toggle keeps position 0, so the cloak's toggle stays at CLOAK_TOGGLE. AddRow
    // gives it no height, so the cloak's toggle moves up to the top.
    if (!ship->GetTractorBeamSystem())
        tractor->SetNotVisible(false);
    AddRow(*pane, tractor);
    // This row is the last one, so leaving it out shifts no other position.
    if (ship->GetCloakingSubsystem())
        AddRow(*pane, NewToggle(*this, "Cloak", ET_OTHER_CLOAK_TOGGLE_CLICKED,
                                {GetStationText("On"), GetStationText("Off")}, colors));
    return pane;
}

void TacWeaponsCtrl::BuildContents(const ShipClass* ship)
{
    using namespace weapons_control;
    RKIcon* const separator = WidgetIcons::Create(WidgetIcons::PLATE, &g_kLeftSeparatorColor);
    separator->Resize(GetPaneWidth() - 2 * TAC_WEAPONS_CTRL_INDENT_HORIZ, GetGap(), false);
    // The order is that of the Child enum.
    RKUIObject* const contents[] = {BuildTorpedoPane(ship), BuildPhaserPane(ship), separator, BuildOtherPane(ship)};
    // The old children must go before the new ones are added, or the Child positions would still
    // lead to the old panes.
    KillChildren();
    float top = 0;
    for (RKUIObject* child : contents) {
        if (child == separator && top == 0) // there is nothing above it
            child->SetNotVisible(false);
        AddChild(child, child == separator ? TAC_WEAPONS_CTRL_INDENT_HORIZ : 0, top, false);
        // An empty pane adds neither height nor gap. If the torpedo pane ends at 0.10, the gap is
        // 0.01 and there are no phasers, the separator lands at 0.11.
        if (child->GetHeight() > 0)
            top = child->GetBottom() + GetGap();
        if (auto* pane = Cast<RKPane>(child)) {
            pane->AddInstanceHandler(ET_KEYBOARD, HandlerName<&TacWeaponsCtrl::KeyboardHandler>());
            // Each pane remembers its own first usable toggle, so it has a starting point when the
            // focus enters it.
            pane->SetFocus(FocusNavigation::GetFirstUIElement(pane, USABLE), false);
        }
    }
    // Panes without a usable element are passed over: on a ship without torpedoes the focus can
    // start at the phasers. If none has one, the panel gets no focus.
    const auto first = std::ranges::find_if(
        contents, [](const RKUIObject* child) { return FocusNavigation::HasUIElement(child, USABLE); });
    SetFocus(first != std::end(contents) ? *first : nullptr, false);
}
