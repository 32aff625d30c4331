/*
 * Keeps the prefix as part of the paragraph's text but out of reach: reading cuts it off, SetTyped
 * puts it back, and neither cursor moves nor Backspace get into it.
 */
#include "ui/text/RKPrompt.h"

#include "framework/input/RKIEvent.h"

#include <algorithm>

static const RKString promptPrefix("> ");

RKPrompt::RKPrompt(float width, const char* fontName, float fontSize)
    : RKParagraph(promptPrefix, width, nullptr, fontName, fontSize, 0)
{}

RKString RKPrompt::GetString() const
{
    RKString typed = RKParagraph::GetString();
    // A text set through SetString may be shorter than the prefix.
    typed.Erase(0, std::min(typed.GetLength(), promptPrefix.GetLength()));
    return typed;
}

void RKPrompt::SetTyped(const RKString& typed) { SetString(promptPrefix + typed); }

void RKPrompt::SetCursorPosition(std::int32_t position)
{
    // Negative values pass unchanged, as they mean the end; 0 and 1 become 2.
    RKParagraph::SetCursorPosition(position < 0 ? position : std::max(position, promptPrefix.GetLength()));
}

ClassHandlers RKPrompt::Handlers()
{
    return {On<&RKPrompt::KeyboardHandler>(ET_KEYBOARD, "RKPrompt::KeyboardHandler")};
}

// What would go into the prefix is swallowed here.
void RKPrompt::KeyboardHandler(RKEvent* event)
{
    auto* const key = Cast<RKKeyboardEvent>(event);
    const bool atStart = GetCursorPosition() <= promptPrefix.GetLength();
    if (key && atStart && key->GetKeyState() == RKKeyboardEvent::KS_NORMAL && key->GetUnicode() == WC_BACKSPACE)
        key->SetHandled();
    else
        CallNextHandler(event);
}
