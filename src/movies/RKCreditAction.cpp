/*
 * Shows a text as a paragraph on a pane and changes its alpha over time. Play makes the paragraph
 * and starts the timer of the base class; from then on UpdateFades goes through the list of living
 * credits and sets the colour of those that are playing. The constructor and destructor keep that
 * list, so it holds no dead pointers.
 */
#include "movies/RKCreditAction.h"

#include "framework/objects/Record.h"
#include "ui/RKUIModule.h"

#include <algorithm>
#include <utility>

static std::vector<RKCreditAction*> credits; // all that live
static RKColorA creditColor = {1, 1, 1, 0};

// The near edge of something of this size.
static float PlaceCredit(std::int32_t justification, float place, float size)
{
    // With place 0.9 and size 0.2, the right or bottom edge gives 0.7; centred, the same text
    // starts at 0.4.
    switch (justification) {
    case RKCreditAction::JUSTIFY_RIGHT:
    case RKCreditAction::JUSTIFY_BOTTOM: return place - size;
    case RKCreditAction::JUSTIFY_CENTER: return (1 - size) * 0.5f;
    default: return place;
    }
}

RKCreditAction::RKCreditAction(std::int32_t id) : RKTimedAction(id), color(creditColor)
{
    useRealTime = true;
    credits.push_back(this);
}

RKCreditAction::RKCreditAction(const RKString& text_, RKPane* pane_, float x_, float y_, float duration_, float fadeIn_,
                               float fadeOut_, std::int32_t fontSize_, std::int32_t horizontal_, std::int32_t vertical_)
    : RKCreditAction()
{
    text = text_;
    pane = pane_;
    x = x_, y = y_;
    duration = duration_, fadeIn = fadeIn_, fadeOut = fadeOut_;
    fontSize = fontSize_;
    horizontal = horizontal_, vertical = vertical_;
}

RKCreditAction::~RKCreditAction()
{
    std::erase(credits, this);
    // Null if the credit was never played, and then nothing happens.
    delete paragraph.Get(); // leaves its pane
}

void RKCreditAction::SetDefaultColor(float red, float green, float blue, float alpha)
{
    creditColor = {red, green, blue, alpha};
}

void RKCreditAction::Play()
{
    // Starts with alpha 0, so the text does not flash up before the first UpdateFades.
    const NiColorA unseen = {color.r, color.g, color.b, 0};
    auto* shown = new RKParagraph(text, 1, &unseen, "Crillee", static_cast<float>(fontSize),
                                  RKParagraph::RKPF_READ_ONLY | RKParagraph::RKPF_WORD_WRAP);
    paragraph = shown;
    if (pane)
        pane->AddChild(shown, RKUIModule::PixelAlignValue(PlaceCredit(horizontal, x, shown->GetWidth())),
                       RKUIModule::PixelAlignValue(PlaceCredit(vertical, y, shown->GetHeight()), false));
    const ObjRef<RKCreditAction> self = this;
    // The base class must run for the fades too: 3 seconds with fades of 0.25 and 0.5 become 3.75
    // during the call. GetAlpha needs the plain 3 again afterwards.
    const float stays = std::exchange(duration, duration + fadeIn + fadeOut);
    RKTimedAction::Play();
    // The credit may be gone after the base call, and then its members must not be touched.
    if (self)
        duration = stays;
}

void RKCreditAction::Restart(float elapsed)
{
    const float stays = std::exchange(duration, duration + fadeIn + fadeOut);
    RKTimedAction::Restart(elapsed);
    duration = stays;
}

float RKCreditAction::GetAlpha() const
{
    // With a fade in of 0.25, a stay of 3 and a fade out of 0.5, alpha is 0.5 at 0.125 seconds, 1
    // from 0.25 to 3.25, and 0.5 again at 3.5. A fade of 0 is never divided by.
    const float elapsed = GetTime() - startTime;
    if (elapsed < fadeIn)
        return elapsed / fadeIn;
    const float going = elapsed - fadeIn - duration;
    return going <= 0 ? 1 : fadeOut > 0 ? std::max(1 - going / fadeOut, 0.0f) : 0;
}

void RKCreditAction::UpdateFades()
{
    for (const RKCreditAction* credit : credits)
        if (RKParagraph* shown = credit->IsPlaying() ? credit->paragraph.Get() : nullptr)
            shown->SetColor({credit->color.r, credit->color.g, credit->color.b, credit->GetAlpha()});
}

void RKCreditAction::Fields(Record& record)
{
    RKTimedAction::Fields(record);
    record.WideText(text);
    record.Values(fontSize);
    record.Ref(paragraph);
    record.Ref(pane);
    record.Values(x, y, fadeIn, fadeOut, horizontal, vertical, color);
}
