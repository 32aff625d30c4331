#pragma once

#include "framework/objects/Ownership.h"
#include "ui/RKPane.h"
#include "ui/controls/RKIcon.h"

class RKParagraph;

// The root of the widget tree, covering the whole screen. All input arrives here and travels down the tree. It also
// owns the cursor and tracks the mouse grab and the true focus.
class RKRootPane : public RKPane {
    RK_CLASS(RKRootPane, RKPane, 520, Creatable{}, OwnHandlers{})

    explicit RKRootPane(std::int32_t id = 0);
    ~RKRootPane() override;

    // -- Pointer ------------------------------------------------------------------------------------------------------
    // Which point of the icon lies on the mouse point. Without a bit it is the far edge.
    enum HotSpot : std::int32_t {
        MCPP_VERTICAL_TOP = 1,
        MCPP_VERTICAL_CENTER = 2,
        MCPP_VERTICAL_BOTTOM = 3,
        MCPP_VERTICAL_MASK = 3,
        MCPP_HORIZONTAL_LEFT = 0x10000,
        MCPP_HORIZONTAL_CENTER = 0x20000,
        MCPP_HORIZONTAL_RIGHT = 0x30000,
        MCPP_HORIZONTAL_MASK = 0x30000,
    };
    void SetMouseCursor(const char* iconGroup, std::int32_t iconNumber, std::int32_t alignment, float scale = 1);
    RKIcon* GetMouseCursor() const { return cursor.icon.get(); }
    // Counted: shown while it was asked for more often than refused. At the start it is not.
    void SetCursorVisible(bool show = true, bool update = true);
    // Puts the pointer aside for another one. They come back in the order in which they were put aside.
    void PushCursor(const char* iconGroup, std::int32_t iconNumber, std::int32_t alignment, float scale = 1);
    void PopCursor();
    void PlaceCursor(NiPoint2 mousePoint); // Each mouse event does so.

    // -- Mouse --------------------------------------------------------------------------------------------------------
    // Only an object under the mouse can grab it. Until it releases the mouse, it alone gets mouse events, in its own
    // coordinates.
    bool GrabMouse(RKUIObject* object);
    bool ReleaseMouse(const RKUIObject* object); // false when it has not grabbed it
    RKUIObject* GetMouseGrabOwner() const { return grabber; }
    // For panes that route mouse events: records what is under the mouse at this depth of the tree.
    void SetMouseOver(RKUIObject* object);
    RKUIObject* GetObjectUnderMouse() const; // the innermost; null for none
    void EnterChildren() { ++depth; }
    void LeaveChildren() { --depth; }

    // -- Focus --------------------------------------------------------------------------------------------------------
    RKUIObject* GetTrueFocus() const { return trueFocus; }
    void UpdateTrueFocus(bool update = true);

    // -- Frames a second, over half a second, five and sixty ----------------------------------------------------------
    void ShowFPS();
    void HideFPS();
    void UpdateFPS(); // once a frame

    void Layout() override;
    void ReleaseQuads() override;
    void Draw(NiRenderer& renderer) override;

    void Clear();     // pointers and counters
    void ForgetAll(); // what a load that failed has left, children too

    void Fields(Record& record) override;
    bool UnSerialize(RKFileStream& stream) override;

    static ClassHandlers Handlers();

private:
    struct Cursor {
        Owned<RKIcon> icon; // no child, though its parent is the root pane
        std::int32_t alignment = 0;
        float scale = 1;

        NiPoint2 GetHotSpot() const; // from its upper left corner
        void Fields(Record& record);
    };

    NiPoint2 GetMousePoint() const;
    void FitCursor(NiPoint2 mousePoint);
    void ShowCursor(bool on, bool update);

    void MouseHandler(RKEvent* event);
    void KeyHandler(RKEvent* event);
    void LayoutFPS();
    void FinishLoad();

    Cursor cursor;
    std::vector<Cursor> savedCursors;
    std::int32_t showCount = 0;

    ObjRef<RKUIObject> trueFocus; // the end of the chain of focus children
    ObjRef<RKUIObject> grabber;
    std::vector<ObjRef<RKUIObject>> hovered; // under the mouse, by depth
    std::uint16_t depth = 0;                 // of the pane that is handling the mouse event
    std::uint16_t deepest = 0;               // that somebody was found at in this event
    std::uint16_t grabDepth = 0;             // of the grabber

    struct FrameCounter {
        std::uint32_t length; // milliseconds
        std::uint32_t passed = 0, frames = 0, rate = 0;

        bool CountFrame(std::uint32_t milliseconds); // true when there is a new rate
    };
    FrameCounter counters[3] = {{500}, {5000}, {60000}};
    std::uint32_t lastTick = 0;
    Owned<RKParagraph> fpsText; // no child either; null while it is not shown
};

// Lives until the process ends.
extern RKRootPane& g_kRootWindow;
