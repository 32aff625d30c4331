#pragma once

#include "framework/texts/RKString.h"
#include "widgets/EndCapRow.h"
#include "widgets/StateColoredButton.h"
#include "widgets/WidgetIcons.h"

#include <optional>

class HXCheckbox;
class HXStylizedWindow;
class RKIcon;
class RKParagraph;

// The game's push button and menu item: an EndCapRow with a caption. Its colours follow its state and how deeply it is
// nested in menus. A choosable button shows a check box instead of its left cap.
//
// The creation flags (HXBSF_*, HXB_*) decide the size: that of the caption, the parent's width, or else the one given.
// The button copies the palette when it is made.
class HXButton : public StateColoredButton {
    RK_CLASS(HXButton, RKButtonBase, CT_HX_BUTTON, Creatable{}, OwnHandlers{})

    enum Justification : std::int32_t { LEFT, CENTER, RIGHT };
    // The pieces are found by their positions among the children. Subclasses may add more behind them.
    enum Child : std::int32_t { CAPTION_PANE, LEFT_CAP, CHECK_BOX, FOCUS_MARKER, BODY, RIGHT_CAP };

    explicit HXButton(std::int32_t id = 0) : StateColoredButton(id) {}
    explicit HXButton(const RKString& name, RKEvent* event = nullptr, std::int32_t buttonFlags = HXB_DEFAULTS,
                      float width = 0, float height = 0, std::int32_t bodyIcon = WidgetIcons::PLATE);

    // -- Caption ------------------------------------------------------------------------------------------------------
    RKParagraph* GetText() const;
    RKString GetName() const;
    void SetName(const RKString& name, bool update = true);
    void SetJustification(std::int32_t newJustification);
    // Whether the caption may cover the right cap.
    bool IsUseEndCapSpace() const { return !HasFlag(HXB_DONT_USE_END_CAP_SPACE); }
    void SetUseEndCapSpace(bool on, bool update = true);
    bool IsUsingEndCaps() const { return useEndCaps; } // only stored, for scripts
    void SetUseEndCaps(bool on, bool update = true);

    // -- Colours ------------------------------------------------------------------------------------------------------
    void SetColor(const NiColorA& color); // of body and caps, until the next change of state
    void SetColorBasedOnFlags() override;
    void SetMarkerNormalColor(const NiColorA& color) { markerNormalColor = color; }
    void SetMarkerHighlightedColor(const NiColorA& color) { markerHighlightedColor = color; }
    void SetMarkerSelectedColor(const NiColorA& color) { markerSelectedColor = color; }
    void SetUseUIHeight(bool on);       // whether the nesting level picks the body colours
    void ReplaceBody(RKUIObject* body); // with a fill gauge, for example; the button owns it

    // -- Choosing -----------------------------------------------------------------------------------------------------
    bool IsChoosable() const { return HasFlag(HXB_CHOOSABLE); }
    void SetChoosable(bool on, bool update = true);
    bool IsChosen() const { return HasFlag(HXB_CHOSEN); }
    void SetChosen(bool on, bool update = true); // in a radio group, the other items are no longer chosen
    bool IsAutoChoose() const { return HasFlag(HXB_AUTO_CHOOSE); } // each activation toggles the chosen state
    void SetAutoChoose(bool on) { SetFlag(HXB_AUTO_CHOOSE, on); }

    HXStylizedWindow* GetContainingWindow() const;

    void Resize(float width, float height, bool update = true) override;
    NiPoint2 GetDesiredSize() override;
    void LostFocus(bool) override { SetColorBasedOnFlags(); }
    void LostTrueFocusPath(bool update) override;
    void Layout() override;
    void Fields(Record& record) override;

protected:
    struct Pieces {
        RKPane* captionPane;
        RKParagraph* caption;
        RKIcon *leftCap, *marker, *rightCap;
        HXCheckbox* checkBox;
        RKUIObject* body;
    };
    std::optional<Pieces> GetPieces() const; // empty when a script has taken the button apart

    virtual float GetReservedWidth() const { return 0; } // right of the right cap, for a subclass's own pieces
    void StateChanged(std::uint32_t flag) override;
    void Activated() override;

private:
    static EndCapRow::Artwork GetArtwork(const Pieces& pieces);
    void PlaceCaption(const Pieces& pieces) const;
    bool WrapCaption(const Pieces& pieces, float width) const;
    void UpdateLevelColors();
    void UpdateMarker();

    RKColorA markerNormalColor, markerHighlightedColor, markerSelectedColor;
    std::int32_t level = 0; // whose colours `bodyColors` were copied from
    bool useUIHeight = true;
    bool useEndCaps = true;
    std::int32_t justification = LEFT;
};
