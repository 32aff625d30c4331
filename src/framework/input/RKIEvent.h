#pragma once

#include "engine/math/NiPoint2.h"
#include "framework/EventTypes.h"
#include "framework/ProgramConstants.h"
#include "framework/events/RKEvent.h"

class NiCamera;
struct NiPoint3;

// Base class of input events. The input manager sends them to the root pane, from where they travel down the tree until
// one is handled.
class RKIEvent : public RKEvent {
    RK_CLASS(RKIEvent, RKEvent, CT_RK_I_EVENT, Creatable{})

    explicit RKIEvent(std::int32_t id = 0) : RKEvent(id) {}

    bool EventHandled() const { return GetUpperFlags() & RKIE_HANDLED; }
    void SetHandled() { AddUpperFlags(RKIE_HANDLED); }
};

// A key went down or up, or typed a character: once when it goes down, then again and again while it is held.
class RKKeyboardEvent : public RKIEvent {
    RK_CLASS(RKKeyboardEvent, RKIEvent, CT_RK_KEYBOARD_EVENT, Creatable{})

    enum KeyState : std::int32_t { KS_NORMAL, KS_KEYDOWN, KS_KEYUP };

    explicit RKKeyboardEvent(std::int32_t id = 0) : RKIEvent(id) { SetEventType(ET_KEYBOARD); }
    RKKeyboardEvent(std::int32_t unicode_, std::int32_t keyData_, std::int32_t keyState_) : RKKeyboardEvent(0)
    {
        unicode = unicode_, keyData = keyData_, keyState = keyState_;
    }

    std::int32_t GetUnicode() const { return unicode; } // WC_*
    void SetUnicode(std::int32_t character) { unicode = character; }
    std::int32_t GetKeyData() const { return keyData; } // whatever came with the key
    void SetKeyData(std::int32_t data) { keyData = data; }
    std::int32_t GetKeyState() const { return keyState; }
    void SetKeyState(std::int32_t state) { keyState = state; }

    void Fields(Record& record) override;

private:
    std::int32_t unicode = 0, keyData = 0, keyState = KS_NORMAL;
};

// The cursor moved, or a button went down or up under it.
class RKMouseEvent : public RKIEvent {
    RK_CLASS(RKMouseEvent, RKIEvent, CT_RK_MOUSE_EVENT, Creatable{})

    enum Bits : std::int32_t {
        MEF_BUTTON_DOWN = 0x200,
        MEF_BUTTON_UP = 0x400,
        MEF_BUTTON_MASK = 0x600,
        MEF_BUTTON_LEFT = 0x800,
        MEF_BUTTON_RIGHT = 0x1000,
        MEF_BUTTON_MIDDLE = 0x1800,
        MEF_BUTTON_NUM_MASK = 0x1800,
    };

    explicit RKMouseEvent(std::int32_t id = 0) : RKIEvent(id) { SetEventType(ET_MOUSE); }
    RKMouseEvent(float x_, float y_, std::int32_t bits) : RKMouseEvent(0)
    {
        x = x_, y = y_;
        SetFlags(bits);
    }

    // Fractions of the screen, relative to the top left corner of the receiver: panes adjust them on the way down.
    float GetX() const { return x; }
    float GetY() const { return y; }
    NiPoint2 GetPoint() const { return {x, y}; }
    void SetPoint(NiPoint2 point) { x = point.x, y = point.y; }

    bool IsButtonEvent() const { return GetFlags() & MEF_BUTTON_MASK; }
    std::int32_t GetButtonNum() const { return GetFlags() & MEF_BUTTON_NUM_MASK; } // MEF_BUTTON_LEFT and its like, or 0
    std::int32_t GetFlags() const { return GetUpperFlags(); }
    void SetFlags(std::int32_t bits) { AddUpperFlags(bits); } // only adds bits

    // The camera's ray through the cursor. False, with both outputs unchanged, when the cursor is outside the viewport.
    bool GetPickRay(const NiCamera& camera, NiPoint3& origin, NiPoint3& direction) const;

    void Fields(Record& record) override;

private:
    float x = 0, y = 0;
};

// An axis, a hat or a button of a gamepad changed. Devices and elements are the RKINPUT_* numbers.
class RKGamepadEvent : public RKIEvent {
    RK_CLASS(RKGamepadEvent, RKIEvent, CT_RK_GAMEPAD_EVENT, Creatable{})

    enum State : std::int32_t { PS_AXIS, PS_BTNDOWN, PS_BTNUP };
    struct Info {
        std::int32_t state = PS_AXIS, device = 0, element = 0;
        float value = 0; // axes: -1 to 1; hat: part of a turn clockwise from ahead, -1 centred; buttons: 0 or 1
    };

    explicit RKGamepadEvent(std::int32_t id = 0) : RKIEvent(id) { SetEventType(ET_GAMEPAD); }

    const Info& GetInfo() const { return info; }
    void SetInfo(const Info& newInfo) { info = newInfo; }

    void Fields(Record& record) override;

private:
    Info info;
};
