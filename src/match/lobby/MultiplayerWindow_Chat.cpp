/*
 * Opens and closes the chat line over the tactical view. Opening shows the chat pane, places it in
 * the free area unless it is to stay where it is, brings the lobby to the front and leads the
 * focus down to the entry line. Closing sends the lobby behind the other windows again, but keeps
 * it visible.
 */
#include "match/lobby/MultiplayerWindow.h"

#include "framework/objects/Ownership.h"
#include "screens/TopWindow.h"
#include "script/PyEmbed.h"
#include "ui/text/RKParagraph.h"

static RKPane* GetFirstPane(const RKPane* parent) { return parent ? Cast<RKPane>(parent->GetFirstChild()) : nullptr; }

// Along the lower edge of the area that the tactical panels leave free, with an empty entry line.
static void PlaceChatPane(RKPane& pane)
{
    constexpr float margin = 0.02f, gap = 0.01f;
    const ObjectInUse inUse(&pane);
    // With the fallback values the pane begins at 0.27625 and is 0.72375 wide; one that is 0.1
    // high has its top at 0.72 - 0.1 - 0.02 = 0.6.
    const float left = PyEmbed_CallFunction<float>("Tactical.Tactical", "GetEmptyAreaLeft").value_or(0.25625f) + margin;
    const float bottom = PyEmbed_CallFunction<float>("Tactical.Tactical", "GetEmptyAreaBottom").value_or(0.72f);
    pane.SetPosition(left, bottom - pane.GetHeight() - margin, false);
    pane.Resize(1 - left, pane.GetHeight(), false);
    auto* entry = Cast<RKParagraph>(pane.GetFirstChild());
    if (const RKUIObject* label = pane.GetNthChild(1); entry && label) {
        const float indent = label->GetWidth() + gap;
        // The entry line gets the width that the label and the gap leave over, and starts right
        // behind them.
        entry->Resize(1 - left - indent, entry->GetHeight(), false);
        entry->SetPosition(indent, entry->GetTop(), false);
        entry->SetString("", false);
    }
    pane.Layout();
}

void MultiplayerWindow::ToggleChatWindow(bool staysInPlace)
{
    TopWindow* top = TopWindow::GetTopWindow();
    auto* chat = Cast<RKPane>(GetPane(CHAT_WINDOW));
    if (!top || !chat)
        return;
    const ObjectInUse topInUse(top), chatInUse(chat);
    if (chat->IsVisible()) {
        if (!staysInPlace) {
            top->MoveToBack(this);
            SetVisible(); // losing the focus has hidden it
        }
        // A chat that stays in place is part of a lobby page, so the order of the windows is left
        // alone.
        return chat->SetNotVisible();
    }
    // This stops only the opening: a chat that is open can be closed without the tactical view.
    if (!top->IsTacticalVisible())
        return;

    chat->SetVisible();
    if (RKPane* pane = GetFirstPane(chat); pane && !staysInPlace)
        PlaceChatPane(*pane);
    top->MoveToFront(this);
    SetVisible();
    Layout();
    if (MainWindow* tactical = top->FindMainWindow(MWT_TACTICAL))
        tactical->SetVisible();
    // The focus is set level by level, from the window to the chat, its first child and the entry
    // line, so that typed keys find their way down.
    SetFocus(chat);
    chat->SetFocus(chat->GetFirstChild());
    if (RKPane* pane = GetFirstPane(chat))
        pane->SetFocus(pane->GetFirstChild());
}
