/*
 * Has a Python script build the radar panel, passes updates on to the scope inside it, beeps as
 * the panel gains the highlight and marks mouse events as handled.
 */
#include "screens/tactical/RadarDisplay.h"

#include "framework/input/RKIEvent.h"
#include "screens/tactical/RadarScope.h"
#include "script/PyEmbed.h"
#include "widgets/InterfaceSounds.h"

ClassHandlers RadarDisplay::Handlers()
{
    return {
        On<&RadarDisplay::MouseHandler>(ET_MOUSE, "RadarDisplay::MouseHandler"),
    };
}

RadarDisplay::RadarDisplay(float width, float height) : HXStylizedWindow("StylizedWindow", "Radar")
{
    SetName("Radar");
    Resize(width, height, false);
    CallScript("Create");
}

void RadarDisplay::CallScript(const char* function)
{
    PyEmbed_CallFunction("Tactical.Interface.RadarDisplay", function, this);
}

void RadarDisplay::UpdateScope()
{
    if (auto* scope = Cast<RadarScope>(GetNthChild(RADAR_SCOPE)))
        scope->Update();
}

void RadarDisplay::SetHighlighted(bool)
{
    // The flag is tested before it is set, so further calls while the panel is highlighted stay
    // silent.
    if (!IsHighlighted())
        InterfaceSounds::RequestBeep();
    SetFlag(RKUIO_HIGHLIGHTED, true);
}

// Clicks never fall through the radar.
void RadarDisplay::MouseHandler(RKEvent* event)
{
    CallNextHandler(event);
    // Marked only after the other handlers have had the event.
    if (auto* input = Cast<RKIEvent>(event))
        input->SetHandled();
}
