#pragma once

#include "widgets/HXStylizedWindow.h"

// The tactical panel around the RadarScope, which `Tactical.Interface.RadarDisplay` creates.
class RadarDisplay : public HXStylizedWindow {
    RK_CLASS(RadarDisplay, HXStylizedWindow, CT_RADAR_DISPLAY, Creatable{}, OwnHandlers{})

    enum Child : std::int32_t { RADAR_SCOPE };

    explicit RadarDisplay(std::int32_t id = 0) : HXStylizedWindow(id) {}
    RadarDisplay(float width, float height);

    void UpdateScope();
    void ResizeUI() { CallScript("ResizeUI"); }
    void RepositionUI() { CallScript("RepositionUI"); }

    // The radar looks the same in every state, so these lay nothing out.
    void SetHighlighted(bool update = true) override;
    void SetNotHighlighted(bool = true) override { SetFlag(RKUIO_HIGHLIGHTED, false); }
    void SetColorBasedOnFlags() {}

    static ClassHandlers Handlers();

private:
    void CallScript(const char* function);
    void MouseHandler(RKEvent* event);
};
