#pragma once

#include "ui/text/RKParagraph.h"

// A line to type in that begins with "> ". That is no part of what was typed, and the cursor never gets into it.
class RKPrompt : public RKParagraph {
    RK_CLASS(RKPrompt, RKParagraph, 522, Creatable{}, OwnHandlers{})

    explicit RKPrompt(std::int32_t id = 0) : RKParagraph(id) {}
    explicit RKPrompt(float wrapWidth, const char* fontName = nullptr, float fontSize = 0);

    RKString GetString() const override; // what was typed
    void SetTyped(const RKString& typed);
    void SetCursorPosition(std::int32_t position) override;

    static ClassHandlers Handlers();

private:
    void KeyboardHandler(RKEvent* event);
};
