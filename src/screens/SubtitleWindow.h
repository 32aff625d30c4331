#pragma once

#include "framework/texts/RKString.h"
#include "screens/MainWindow.h"

#include <vector>

class RKIcon;

// The subtitle box: spoken lines and notices, one below the other. Its position depends on the view. Scripts create the
// window and add it to the top window; without it the bridge and the outside view are not shown.
class SubtitleWindow : public MainWindow {
    RK_CLASS(SubtitleWindow, MainWindow, CT_SUBTITLE_WINDOW, Creatable{}, OwnHandlers{})

    explicit SubtitleWindow(std::int32_t id) : MainWindow(id) {}
    SubtitleWindow();

    enum Mode : std::int32_t {
        SM_BRIDGE,
        SM_TACTICAL,
        SM_KAVEN, // beside the officer at the tactical station, until SM_NONKAVEN
        SM_NONKAVEN,
        SM_MAP,
        SM_CINEMATIC, // stays until SM_END_CINEMATIC, unless a request is forced
        SM_END_CINEMATIC,
        SM_SPECIAL_KAVEN,
        MODES
    };
    void SetPositionForMode(std::int32_t requested, bool force = false);
    static SubtitleWindow* Find(); // the one of the game; null when there is none
    static bool Place(Mode mode);  // the same one; false when there is none

    // Lines are known by a key, which is 0 when the window is off.
    std::int32_t AddLine(const RKString& text);
    std::int32_t AddLineObject(RKUIObject* line); // takes it over
    void RemoveLine(std::int32_t key);
    bool IsOn() const { return isOn; }
    float GetTopOfLines() const; // 1, the lower edge of the screen, when there are none
    void SetOn() { isOn = true; }
    void SetOff(); // takes all lines away

    void SetVisible(bool update = true) override;
    void Layout() override;
    void ScreenResized() override { Layout(); }
    void LayoutChanged() override { Layout(); }
    void Fields(Record& record) override;

private:
    bool isOn = true, isAtKaven = false, isCinematic = false;
    std::int32_t mode = SM_BRIDGE;         // the last one that was set
    std::int32_t place = SM_BRIDGE;        // the mode in whose place it is
    std::vector<ObjRef<RKUIObject>> lines; // from the top
    ObjRef<RKPane> texts;
    ObjRef<RKIcon> box;
};
