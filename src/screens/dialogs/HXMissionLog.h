#pragma once

#include "framework/texts/RKString.h"
#include "ui/RKPane.h"

class HXStylizedWindow;
class HXSubPane;
class RKParagraph;

// The messages of the current mission, as a scrolling list that covers the screen. It keeps as many lines as the option
// "Lines in Mission Log" says. While it is shown the subtitles are hidden.
//
// The script that shows the log pauses the game; the log releases that pause when the player closes it.
class HXMissionLog : public RKPane {
    RK_CLASS(HXMissionLog, RKPane, CT_HX_MISSION_LOG, Creatable{}, OwnHandlers{})

    explicit HXMissionLog(std::int32_t id); // for loading
    HXMissionLog();
    ~HXMissionLog() override;

    static HXMissionLog* GetMissionLog() { return current; } // null without a game

    void AddLine(const RKString& text);
    void AddLineObject(RKParagraph* line); // takes it over
    void ClearLines();
    void SetNumStoredLines(std::int32_t count); // drops the oldest at once, and stores the option
    void CloseLog();                            // and lets the game go on; nothing if it is closed

    void SetVisible(bool update = true) override; // scrolls to the newest line
    void SetNotVisible(bool update = true) override;
    void Layout() override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    enum Child { WINDOW, CLOSE_BUTTON };

    HXStylizedWindow* GetWindow() const;
    HXSubPane* GetLines() const;
    float GetWrapWidth() const;
    void WrapLines();
    void KeepNewestLines(std::int32_t count);

    void MouseHandler(RKEvent* event);
    void KeyboardHandler(RKEvent* event);
    void Close(RKEvent*) { CloseLog(); }

    static inline HXMissionLog* current = nullptr;

    std::int32_t lineLimit = 100;
    bool holdsPause = false;
};
