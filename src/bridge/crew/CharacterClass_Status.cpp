/*
 * Keeps a character's status texts in a tooltip box that a Python script creates. SetStatus makes
 * the box when it is first needed and holds one paragraph for each key, and ToolTip places the box
 * on the bridge window and notes the character as toolTipOwner. Scripts run in between, so the box
 * is tested again after such calls.
 */
#include "bridge/crew/CharacterClass.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "screens/TopWindow.h"
#include "script/PyEmbed.h"
#include "ui/text/RKParagraph.h"

RKPane* CharacterClass::GetStatusBox() const { return statusBox; }

RKParagraph* CharacterClass::GetStatus(std::int32_t key) const
{
    return key >= 0 && key < STATUS_KEYS ? statusTexts[static_cast<std::size_t>(key)].Get() : nullptr;
}

void CharacterClass::CreateStatusBox()
{
    // A failed script call leaves the box null. SetStatus then gives up and tries again next time.
    statusBox =
        PyEmbed_CallFunction<RKPane*>("Bridge.BridgeMenus", "CreateCharacterTooltipBox", this).value_or(nullptr);
    const char* handler = HandlerName<&CharacterClass::RepositionHandler>();
    g_kEventManager.RemoveBroadcastHandler(ET_UI_REPOSITION, this, handler); // that of an earlier box
    g_kEventManager.AddBroadcastHandler(ET_UI_REPOSITION, this, handler);
}

void CharacterClass::SetStatus(const RKString& text, std::int32_t key)
{
    if (key < 0 || key >= STATUS_KEYS)
        return;
    const ObjectInUse inUse(this);
    const RKString newText = text; // the script below may free the caller's
    if (!statusBox)
        CreateStatusBox();
    if (!statusBox)
        return;

    const float wrapWidth = statusBox->GetWidth() - 0.05f;
    ObjRef<RKParagraph>& paragraph = statusTexts[static_cast<std::size_t>(key)];
    if (!paragraph) {
        constexpr std::uint32_t flags = RKParagraph::RKPF_READ_ONLY | RKParagraph::RKPF_WORD_WRAP;
        paragraph = new RKParagraph({}, wrapWidth, nullptr, nullptr, 0, flags);
        statusBox->AddChild(paragraph, 0, 0, false);
    }
    // An existing paragraph needs this too, since the box may have another width by now.
    paragraph->SetWrapWidth(wrapWidth, false);
    paragraph->SetString(newText);
    // The text is centred across the box, and its key sets the height: key 0 lies at the top, key
    // STATUS_KEYS - 1 at the bottom, and the others are spread evenly between.
    if (const RKPane* pane = paragraph ? paragraph->GetParent() : nullptr)
        paragraph->SetPosition((pane->GetWidth() - paragraph->GetWidth()) / 2,
                               (pane->GetHeight() - paragraph->GetHeight()) * static_cast<float>(key) /
                                   (STATUS_KEYS - 1));
}

void CharacterClass::ClearStatus(std::int32_t key)
{
    if (RKParagraph* paragraph = GetStatus(key))
        paragraph->RequestDestroy();
}

void CharacterClass::RefreshStatusBox()
{
    if (!statusBox)
        return;
    const ObjectInUse inUse(this);
    PyEmbed_CallFunction("Bridge.BridgeMenus", "UIFixTooltipBox", statusBox.Get());
    constexpr std::int32_t refreshedKeys = 4;
    // Setting each text to itself wraps and places it anew for the size the script gave the box.
    // Keys from 4 upwards are not refreshed.
    for (std::int32_t key = 0; key < refreshedKeys; ++key)
        if (const RKParagraph* paragraph = GetStatus(key))
            SetStatus(paragraph->GetString(), key);
}

void CharacterClass::ToolTip()
{
    // For the present owner the call ends here, so repeated calls neither glance at the captain
    // again nor move the box.
    if (!statusBox || IsStateSet(CS_UI_DISABLED) || toolTipOwner == this)
        return;
    GlanceAtCaptain(0.5f);
    const TopWindow* top = TopWindow::GetTopWindow();
    MainWindow* const window = top ? top->FindMainWindow(MWT_BRIDGE) : nullptr;
    if (!window)
        return;
    toolTipOwner = this;
    // The box joins the window only once, centred at the top. Later calls just bring it to the
    // front.
    if (!statusBox->GetParent())
        window->AddChild(statusBox, (window->GetWidth() - statusBox->GetWidth()) / 2, 0, false);
    window->MoveToFront(statusBox, false);
    if (statusBox)
        statusBox->SetVisible();
}
