#pragma once

#include "framework/actions/RKTimedAction.h"
#include "framework/math/RKColorA.h"
#include "ui/text/RKParagraph.h"

// Fades a text in and out on a pane, also during a pause. The duration is the time for which it stays.
class RKCreditAction : public RKTimedAction {
    RK_CLASS(RKCreditAction, RKTimedAction, CT_RK_CREDIT_ACTION, Creatable{})

    enum Justification : std::int32_t { JUSTIFY_LEFT, JUSTIFY_RIGHT, JUSTIFY_TOP, JUSTIFY_BOTTOM, JUSTIFY_CENTER };

    explicit RKCreditAction(std::int32_t id = 0);
    // The position is that of the named edge, in fractions of the pane; centred texts ignore it. Times are in seconds.
    RKCreditAction(const RKString& text, RKPane* pane, float x, float y, float duration, float fadeIn, float fadeOut,
                   std::int32_t fontSize, std::int32_t horizontal, std::int32_t vertical);
    ~RKCreditAction() override;

    void Play() override;
    void Restart(float elapsed) override;

    static void SetDefaultColor(float red, float green, float blue, float alpha); // for those made from then on
    void SetColor(float red, float green, float blue, float alpha) { color = {red, green, blue, alpha}; }

    static void UpdateFades(); // all of them, once a frame

    void Fields(Record& record) override;

private:
    float GetAlpha() const; // now

    RKString text;
    std::int32_t fontSize = 10;
    ObjRef<RKParagraph> paragraph;
    ObjRef<RKPane> pane;
    float x = 0.5f, y = 0.5f;
    float fadeIn = 0.25f, fadeOut = 0.5f;
    std::int32_t horizontal = JUSTIFY_CENTER, vertical = JUSTIFY_TOP;
    RKColorA color;
};
