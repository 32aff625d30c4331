#pragma once

#include "screens/targeting/ReticleWindow.h"

class RKParagraph;

// A reticle with a label: the object's name in its affiliation colour and, for a ship, a bar for its hull. The name is
// shown only once the player's sensors have identified the object.
class NamedReticleWindow : public ReticleWindow {
    RK_CLASS(NamedReticleWindow, ReticleWindow, CT_NAMED_RETICLE_WINDOW, Creatable{})

    explicit NamedReticleWindow(std::int32_t id) : ReticleWindow(id) {} // for loads
    NamedReticleWindow();

    void SetTarget(std::int32_t objectID) override;
    void PlaceMark() override;
    void RecalcBounds() override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    static constexpr std::int32_t TEXT_BACKING = 120; // a widget icon
    static constexpr float ARROW_GAP = 3;             // pixels between the arrow and the texts beside it
    static constexpr float BAR_SPACE = 7;             // pixels that the hull bar adds to the label's height

    static bool PointsLeft(Arrow direction)
    {
        return direction == UP_LEFT || direction == LEFT || direction == DOWN_LEFT;
    }
    static bool PointsDown(Arrow direction) { return direction >= DOWN_LEFT && direction <= DOWN_RIGHT; }
    // The left edge of something this wide: beside the arrow on its inner side, or centred on the corners.
    float AlignLabel(float width) const;
    void PlaceDetails(ObjectClass& object, float time) override;

private:
    enum LabelChild { NAME, BAR_FILLED, BAR_EMPTY, BACKING };

    RKParagraph* GetNameText() const;
    void ShowName(bool isIdentified);
    void UpdateName(); // its colour

    void HandleShipIdentified(RKEvent* event);
    void HandleObjectGroupChanged(RKEvent*) { UpdateName(); }
    void HandleNameChange(RKEvent* event);

    ObjRef<RKPane> label;
};
