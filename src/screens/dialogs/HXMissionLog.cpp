/*
 * Keeps the messages of the mission as paragraphs in a scrolling pane and shows them in a window
 * above the game. Lines can be added while the log is hidden; each addition trims the oldest
 * beyond lineLimit, which is stored in the configuration. Showing the log hides the subtitles,
 * wraps and measures the lines, scrolls to the end and takes the focus. CloseLog reverses this: it
 * ends the pause, brings the subtitles back and gives the focus to the next sibling.
 */
#include "screens/dialogs/HXMissionLog.h"

#include "app/VeldanModule.h"
#include "framework/CharacterCodes.h"
#include "framework/EventTypes.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKIEvent.h"
#include "framework/objects/Record.h"
#include "framework/texts/RKConfigMapping.h"
#include "screens/InterfaceModule.h"
#include "screens/StationTexts.h"
#include "screens/SubtitleWindow.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXButton.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXSubPane.h"

#include <algorithm>

constexpr const char *LIMIT_SECTION = "General Options", *LIMIT_KEY = "Lines in Mission Log";

ClassHandlers HXMissionLog::Handlers()
{
    return {
        On<&HXMissionLog::MouseHandler>(ET_MOUSE, "HXMissionLog::MouseHandler"),
        On<&HXMissionLog::KeyboardHandler>(ET_KEYBOARD, "HXMissionLog::KeyboardHandler"),
        On<&HXMissionLog::Close>(ET_OKAY, "HXMissionLog::Close"),
    };
}

HXMissionLog::HXMissionLog(std::int32_t id) : RKPane(id)
{
    // The newest log becomes the current one. If the configuration has no limit yet, the default
    // is written there.
    current = this;
    if (g_kConfigMapping.HasValue(LIMIT_SECTION, LIMIT_KEY))
        lineLimit = g_kConfigMapping.GetIntValue(LIMIT_SECTION, LIMIT_KEY);
    else
        g_kConfigMapping.SetIntValue(LIMIT_SECTION, LIMIT_KEY, lineLimit);
}

HXMissionLog::HXMissionLog() : HXMissionLog(0)
{
    constexpr float windowSize = 0.7f;
    Resize(1, 1, false);
    SetAlwaysHandleEvents();
    // The base method is called on purpose: the override would show the subtitles and refresh the
    // interface while the log is still being built.
    RKPane::SetNotVisible(false);

    const RKString title = GetStationText("Mission Log");
    auto* window = new HXStylizedWindow("StylizedWindow", "MissionLog", &title);
    window->SetFixedSize(windowSize, windowSize);
    // Must be the window's first child, because GetLines finds it by that place.
    window->AddChild(new HXSubPane(2 * DEFAULT_HX_INDENT_VERT, true));
    // With a size of 0.7 this leaves a margin of 0.15 on each side, so the window ends at 0.85.
    // The button below follows a quarter of its own height further down.
    AddChild(window, (1 - windowSize) / 2, (1 - windowSize) / 2);

    auto* button = new HXButton(GetStationText("Close"), NewEvent(ET_OKAY, this, this), HXBSF_SIZE_TO_TEXT);
    AddChild(button, (1 - button->GetWidth()) / 2, window->GetTop() + windowSize + button->GetHeight() / 4);
}

HXMissionLog::~HXMissionLog()
{
    // A log destroyed while open would otherwise leave the game paused.
    if (holdsPause)
        g_kVeldanModule.Pause(false);
    // A newer log may have taken the place already, and must keep it.
    if (current == this)
        current = nullptr;
}

HXStylizedWindow* HXMissionLog::GetWindow() const { return GetOwnChild<HXStylizedWindow>(WINDOW); }
HXSubPane* HXMissionLog::GetLines() const
{
    return GetWindow() ? Cast<HXSubPane>(GetWindow()->GetFirstChild()) : nullptr;
}
float HXMissionLog::GetWrapWidth() const { return GetWindow() ? 0.9f * GetWindow()->GetMaximumInteriorWidth() : 1; }

// -- Lines ------------------------------------------------------------------------------------------------------------

void HXMissionLog::AddLine(const RKString& text)
{
    constexpr std::uint32_t wrapped = RKParagraph::RKPF_READ_ONLY | RKParagraph::RKPF_WORD_WRAP;
    AddLineObject(new RKParagraph(text, GetWrapWidth(), nullptr, nullptr, 0, wrapped));
}

// Takes over the line: without a pane it is deleted, otherwise it belongs to the pane. The caller
// should not use it afterwards, since trimming with a limit of 0 deletes it at once.
void HXMissionLog::AddLineObject(RKParagraph* line)
{
    HXSubPane* lines = GetLines();
    if (!lines) {
        delete line;
        return;
    }
    line->SetWrapWidth(GetWrapWidth(), false);
    lines->AddChild(line, 0, 0, false);
    KeepNewestLines(lineLimit);
}

void HXMissionLog::ClearLines() { KeepNewestLines(0); }

void HXMissionLog::SetNumStoredLines(std::int32_t count)
{
    lineLimit = count;
    g_kConfigMapping.SetIntValue(LIMIT_SECTION, LIMIT_KEY, count);
    KeepNewestLines(count);
}

// A hidden log is measured when it is shown.
void HXMissionLog::KeepNewestLines(std::int32_t count)
{
    const ObjRef<HXSubPane> lines = GetLines();
    const bool isShown = IsVisible();
    // The first child is the oldest line, so with 101 lines and a limit of 100 only that one goes.
    // A negative count is raised to 0; otherwise the condition would still hold for an empty pane
    // and the loop would not end.
    while (lines && lines->GetNumChildren() > std::max(count, 0))
        lines->DeleteChild(lines->GetFirstChild(), false);
    if (lines && isShown)
        lines->ResizeToContents();
}

void HXMissionLog::WrapLines()
{
    const HXSubPane* lines = GetLines();
    const float width = GetWrapWidth();
    // Lines that already have the right width are skipped, so repeated layouts do not wrap them
    // again.
    for (std::int32_t i = 0; lines && i < lines->GetNumChildren(); ++i)
        if (auto* line = lines->GetOwnChild<RKParagraph>(i); line && line->GetWrapWidth() != width)
            line->SetWrapWidth(width, false);
}

void HXMissionLog::Layout()
{
    // Wrapping comes first because it changes the heights that the layout works with.
    WrapLines();
    RKPane::Layout();
}

// -- Showing and closing ----------------------------------------------------------------------------------------------

void HXMissionLog::SetVisible(bool)
{
    // This method does not pause the game itself. The flag records that CloseLog or the destructor
    // has to end the pause.
    holdsPause = true;
    if (SubtitleWindow* subtitles = SubtitleWindow::Find())
        subtitles->SetNotVisible();
    RKPane::SetVisible(false);
    WrapLines();

    // The calls below may remove the log or its window, so both are checked again through these
    // references.
    const ObjRef<HXMissionLog> self = this;
    const ObjRef<HXStylizedWindow> window = GetWindow();
    // The order counts: the pane takes the height of its lines, the window adapts to the pane, and
    // only then is the bottom known to which it scrolls.
    if (HXSubPane* lines = GetLines())
        lines->ResizeToContents(false);
    if (window)
        window->InteriorChangedSize(true);
    if (window)
        window->ScrollToBottom();
    if (!self)
        return;
    Layout();
    // The last child is the Close button, which the constructor adds after the window.
    InterfaceModule::ForceFocusOnObject(GetLastChild());
    InterfaceModule::DoTheRightThing();
}

// Leaves the pause alone; a caller who also wants the game to go on uses CloseLog.
void HXMissionLog::SetNotVisible(bool update)
{
    RKPane::SetNotVisible(update);
    if (SubtitleWindow* subtitles = SubtitleWindow::Find())
        subtitles->SetVisible();
    InterfaceModule::DoTheRightThing();
}

void HXMissionLog::CloseLog()
{
    if (!IsVisible())
        return;
    // Cleared first, so that the destructor does not end the same pause a second time.
    holdsPause = false;
    g_kVeldanModule.Pause(false);
    const ObjRef<HXMissionLog> self = this;
    SetNotVisible(false);
    RKPane* pane = self ? GetParent() : nullptr;
    if (!pane)
        return;
    // Looked up before the log moves to the back, because that changes who its neighbour is.
    RKUIObject* next = pane->GetNextChild(this);
    pane->MoveToBack(this);
    pane->SetFocus(next);
}

void HXMissionLog::MouseHandler(RKEvent* event)
{
    auto* mouse = Cast<RKMouseEvent>(event);
    const HXStylizedWindow* window = GetWindow();
    if (mouse && window && IsCompletelyVisible() && (mouse->GetFlags() & RKMouseEvent::MEF_BUTTON_UP)) {
        // The point is made relative to the window: with its left edge at 0.15, a click at 0.10
        // becomes -0.05 and lies outside. A right button released anywhere closes the log, a left
        // one only outside the window.
        const bool isOutside = !window->IsWithin(mouse->GetPoint() - window->GetPosition());
        const std::int32_t button = mouse->GetButtonNum();
        if ((button & RKMouseEvent::MEF_BUTTON_RIGHT) || ((button & RKMouseEvent::MEF_BUTTON_LEFT) && isOutside)) {
            mouse->SetHandled();
            return CloseLog();
        }
    }
    CallNextHandler(event);
}

void HXMissionLog::KeyboardHandler(RKEvent* event)
{
    auto* key = Cast<RKKeyboardEvent>(event);
    if (!key || !IsVisible()) {
        CallNextHandler(event);
        return;
    }
    // Stays 0 unless a key goes up, so the log closes on release and no stray release is left for
    // the view behind it. Scroll keys are tried before that.
    const std::int32_t released = key->GetKeyState() == RKKeyboardEvent::KS_KEYUP ? key->GetUnicode() : 0;
    if (HXStylizedWindow* window = GetWindow(); window && window->ScrollByKey(*key)) {
        key->SetHandled();
    } else if (released == WC_LEFT || released == WC_SPACE || released == WC_BACKSPACE) {
        key->SetHandled();
        CloseLog();
    } else {
        CallNextHandler(event);
    }
}

void HXMissionLog::Fields(Record& record)
{
    RKPane::Fields(record);
    // The lines themselves are loaded with the pane.
    std::int32_t lineCount = GetLines() ? GetLines()->GetNumChildren() : 0;
    // The count is a local copy, so reading it back does not change the log.
    record.Values(lineLimit, lineCount);
}
