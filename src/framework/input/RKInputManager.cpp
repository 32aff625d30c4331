/*
 * Turns a frame's keyboard, mouse and gamepad records, and direct calls with the same meaning,
 * into events queued for the root pane. Keys go from KeyEvent through the translator, which calls
 * back PostKey. Mouse actions end in ActMouse, which updates the cursor and button states, sends
 * the event and passes a known button on as a key. UpdateGlide also moves the cursor through
 * ActMouse, while MouseEvent turns other input away. Buttons that change meanwhile are marked in
 * unheardButtons, and FollowButtons catches up once the glide no longer runs.
 */
#include "framework/input/RKInputManager.h"

#include "engine/renderer/NiRenderer.h"
#include "framework/GameClock.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/events/RKEventManager.h"
#include "framework/input/RKIEvent.h"
#include "framework/streams/RKFileStream.h"
#include "framework/texts/RKLocalizationDatabase.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

RKInputManager g_kInputManager;

namespace input_manager {

// Mouse counts that cross the screen.
constexpr float COUNTS_ACROSS = 640, COUNTS_DOWN = 480;

// By the number that the mouse gives them.
constexpr struct {
    // The place in the table indexes `buttons`, not this value: the right button is second here,
    // but RK_RMBUTTON is 3.
    RKInputManager::Button button;
    std::int32_t flag;
    std::int32_t key;
} BUTTONS[Mouse::BUTTONS] = {
    {RKInputManager::RK_LMBUTTON, RKMouseEvent::MEF_BUTTON_LEFT, KY_LBUTTON},
    {RKInputManager::RK_RMBUTTON, RKMouseEvent::MEF_BUTTON_RIGHT, KY_RBUTTON},
    {RKInputManager::RK_CMBUTTON, RKMouseEvent::MEF_BUTTON_MIDDLE, KY_MBUTTON},
};
// One bit for each button, for FollowButtons; three buttons give 7.
constexpr unsigned ALL_BUTTONS = (1u << Mouse::BUTTONS) - 1;

// Clamps to the screen; NaN too becomes a valid position.
static NiPoint2 OntoScreen(NiPoint2 point)
{
    // A comparison with NaN is false, so NaN ends at 0 as negative values do; 1.3 becomes 1.
    const auto fraction = [](float value) { return value >= 0 ? std::min(value, 1.0f) : 0.0f; };
    return {fraction(point.x), fraction(point.y)};
}

// Asked on every call instead of stored, so a change of resolution counts from the next conversion
// on.
static float Width() { return static_cast<float>(NiRenderer::GetCurrentWidth()); }
static float Height() { return static_cast<float>(NiRenderer::GetCurrentHeight()); }

static void Send(RKIEvent* event)
{
    // Time and destination are set before the event is queued; afterwards it is not touched here.
    event->SetTimestamp(g_kSystemWrapper.GetTimeInSeconds());
    event->SetDestination(RKObject::GetObjectByID<RKEventHandlerObject>(RKObject::ID_ROOT_PANE));
    g_kEventManager.AddEvent(event);
}

// Reads the buffered records, and calls `catchUp` when some may have been lost.
template <class Record, class CatchUp>
static void Read(InputDevice<Record>& device, std::vector<Record>& records, CatchUp catchUp)
{
    // After a loss, the device is acquired again and `catchUp` brings the known state up to date
    // before the next read, so new records build on the true state. If the device can't be
    // acquired, the loop ends instead of spinning.
    while (!device.Read(records)) {
        if (!device.Acquire())
            return;
        catchUp();
    }
}

static std::vector<std::int32_t> KeysThatAreDown()
{
    std::vector<std::int32_t> keys;
    // The counter is an int because a std::uint8_t would wrap from 255 to 0 and the loop would not
    // end.
    for (int key = 0; key < 256; ++key)
        if (Keyboard::Get().IsDown(static_cast<std::uint8_t>(key)))
            keys.push_back(key);
    return keys;
}

} // namespace input_manager

// The callback holds the address of this manager, so a copied or moved manager would still call
// the old one.
RKInputManager::RKInputManager() : translator([this](const KeyTranslator::Stroke& stroke) { PostKey(stroke); }) {}

void RKInputManager::Init(std::int32_t devices_)
{
    devices = devices_;
    translator.Clear();
    displayTexts.Clear();
    position = {0.5f, 0.5f};
    movement = {};
    std::fill(std::begin(buttons), std::end(buttons), false);
    unheardButtons = 0;
    // Clears the count of pauses too, so a resume that comes later has nothing to count down and
    // does not move the cursor.
    glide = {};
    std::fill(std::begin(gamepads), std::end(gamepads), RKGamepadDevice());
}

// With no device flags Poll skips the gamepads; the registered keys and display texts are gone as
// well.
void RKInputManager::Shutdown() { Init(0); }

// -- Reading ----------------------------------------------------------------------------------------------------------

void RKInputManager::Poll()
{
    // Records come before repeats, so that a key released in this frame is reported to the
    // translator before Repeat runs.
    ReadKeyboard();
    translator.Repeat(gameClock.realTime);
    ReadMouse();
    if (devices & RK_GAMEPAD)
        ReadGamepads();
}

void RKInputManager::ReadKeyboard()
{
    input_manager::Read(Keyboard::Get(), keyRecords,
                        [this] { translator.SetHeldKeys(input_manager::KeysThatAreDown()); });
    for (const KeyRecord& record : keyRecords) {
        KeyEvent(record.key, 0, record.down ? KeyTranslator::PRESS : KeyTranslator::RELEASE);
        // A pressed key gives two actions, PRESS and then CHARACTER; a released key gives just
        // RELEASE.
        if (record.down)
            KeyEvent(record.key, 0, KeyTranslator::CHARACTER);
    }
}

void RKInputManager::ReadMouse()
{
    // Starts from zero at each poll, and Take adds up the records, so the delta covers one frame.
    movement = {};
    // After a loss FollowButtons compares the buttons with the device at once. A record that
    // repeats such a change finds the state already equal in Take and is ignored.
    input_manager::Read(Mouse::Get(), mouseRecords, [this] { FollowButtons(input_manager::ALL_BUTTONS); });
    for (const MouseRecord& record : mouseRecords)
        Take(record);
    // The marks are cleared as they are handed over, so each is followed up once. UpdateGlide does
    // the same when a glide reaches its end.
    if (!glide.IsRunning()) // it may have been paused or cut short
        FollowButtons(std::exchange(unheardButtons, 0));
}

void RKInputManager::Take(const MouseRecord& record)
{
    switch (record.kind) {
    case MouseRecord::MOVE: {
        const NiPoint2 distance{static_cast<float>(record.x) / input_manager::Width(),
                                static_cast<float>(record.y) / input_manager::Height()};
        // Added before MouseEvent, which refuses the move during a glide: the delta goes on
        // counting although the cursor ignores the mouse.
        movement = movement + distance;
        MouseEvent(RK_NO_BUTTONS, distance.x, distance.y, KS_MOVE_DELTA);
        return;
    }
    case MouseRecord::POINT: {
        const NiPoint2 before = position;
        constexpr auto whole = static_cast<float>(MouseRecord::WINDOW);
        MouseEvent(RK_NO_BUTTONS, static_cast<float>(record.x) / whole, static_cast<float>(record.y) / whole, KS_MOVE);
        // Measured from the cursor itself, so what the clamping cuts off does not count, and
        // during a glide the difference is 0.
        movement = movement + (position - before);
        return;
    }
    case MouseRecord::WHEEL:
        // The wheel has no release of its own, so each record makes a full keystroke. Just the
        // sign of y matters: 3 gives one stroke, as 1 does.
        for (const auto action : {KeyTranslator::PRESS, KeyTranslator::RELEASE, KeyTranslator::CHARACTER})
            KeyEvent(record.y > 0 ? KY_SCROLL_WHEEL_UP : KY_SCROLL_WHEEL_DOWN, 0, action);
        return;
    case MouseRecord::BUTTON:
        const auto button = input_manager::BUTTONS[record.button].button;
        // Matters while a drag is paused: the glide's press has already set the state in
        // `buttons`, so the player's own press of that button would look like no change and be
        // lost.
        const bool isHeldByGlide = glide.duration > 0 && glide.button == button; // and not by the player
        // Just a mark, not the direction: FollowButtons later asks the device for the state. A
        // press and release within one glide thus leave no event.
        if (glide.IsRunning())
            unheardButtons |= 1u << record.button;
        else if (record.down != buttons[record.button] || (record.down && isHeldByGlide))
            ActMouse(button, position, record.down ? KS_DOWN : KS_UP);
    }
}

// Works during a glide too, since it bypasses MouseEvent. 64 counts to the right move the cursor
// by 64 / 640 = 0.1; wheel and button records change nothing.
void RKInputManager::MoveCursor(const MouseRecord& record)
{
    using namespace input_manager;
    constexpr auto whole = static_cast<float>(MouseRecord::WINDOW);
    const auto x = static_cast<float>(record.x), y = static_cast<float>(record.y);
    if (record.kind == MouseRecord::MOVE)
        position = OntoScreen(position + NiPoint2{x / COUNTS_ACROSS, y / COUNTS_DOWN});
    else if (record.kind == MouseRecord::POINT)
        position = OntoScreen({x / whole, y / whole});
}

void RKInputManager::FollowButtons(unsigned which)
{
    for (int i = 0; i < Mouse::BUTTONS; ++i) {
        const bool isDown = Mouse::Get().IsDown(i);
        // The shift binds tighter than the mask, so this tests bit i of `which`. Buttons whose
        // state is already known send no second event.
        if (which >> i & 1 && isDown != buttons[i])
            ActMouse(input_manager::BUTTONS[i].button, position, isDown ? KS_DOWN : KS_UP);
    }
}

void RKInputManager::ReadGamepads()
{
    for (int slot = 0; slot < Joystick::SLOTS; ++slot) {
        gamepads[slot].Poll(slot, [&](const RKGamepadDevice::Change& change) {
            GamepadEvent(RKINPUT_GAMEPAD0 + slot, change.element, change.value, change.state);
        });
    }
}

void RKInputManager::DropInput()
{
    // The held keys are read after the records are dropped, so that they, not the old records,
    // decide what counts as held.
    Keyboard::Get().DropRecords();
    Mouse::Get().DropRecords();
    translator.SetHeldKeys(input_manager::KeysThatAreDown());
}

// -- Events -----------------------------------------------------------------------------------------------------------

bool RKInputManager::KeyEvent(std::int32_t key, std::int32_t data, std::int32_t action)
{
    // Must be the clock that Poll gives to Repeat, since the translator gets its times from both.
    return translator.Translate(key, data, action, gameClock.realTime);
}

void RKInputManager::PostKey(const KeyTranslator::Stroke& stroke) const
{
    // Other actions pass with their numbers unchanged. Of the character the low 16 bits are sent,
    // so 0x10041 would arrive as 0x41.
    const std::int32_t state = stroke.action == KeyTranslator::CHARACTER ? RKKeyboardEvent::KS_NORMAL : stroke.action;
    input_manager::Send(new RKKeyboardEvent(stroke.character & 0xFFFF, stroke.data, state));
}

bool RKInputManager::MouseEvent(std::int32_t button, float x, float y, std::int32_t action)
{
    // The glide itself calls ActMouse directly and so is not stopped here.
    if (glide.IsRunning())
        return false;
    if (action == KS_MOVE_DELTA) {
        // Turns fractions of the real screen into fractions of 640 by 480 counts. At a width of
        // 800, 80 counts come from Take as 0.1 and become 0.1 * 800 / 640 = 0.125, which is 80 /
        // 640.
        x *= input_manager::Width() / input_manager::COUNTS_ACROSS;
        y *= input_manager::Height() / input_manager::COUNTS_DOWN;
    }
    ActMouse(button, {x, y}, action);
    return true;
}

void RKInputManager::ActMouse(std::int32_t button, NiPoint2 point, std::int32_t action)
{
    using namespace input_manager;
    // A button outside the table, such as RK_BUTTON4, still sends an event, but without a button
    // flag, a stored state or a key.
    const auto* known =
        std::find_if(std::begin(BUTTONS), std::end(BUTTONS), [=](const auto& one) { return one.button == button; });
    const bool isKnown = known != std::end(BUTTONS);
    const bool isPress = action == KS_DOWN, isRelease = action == KS_UP;

    point = OntoScreen(action == KS_MOVE_DELTA ? position + point : point);
    // A press or release carries its own point and leaves the cursor where it is.
    if (action == KS_MOVE || action == KS_MOVE_DELTA)
        position = point;
    Send(new RKMouseEvent(point.x, point.y,
                          (isPress ? RKMouseEvent::MEF_BUTTON_DOWN : 0) |
                              (isRelease ? RKMouseEvent::MEF_BUTTON_UP : 0) | (isKnown ? known->flag : 0)));
    if (!isKnown || !(isPress || isRelease))
        return;
    // Buttons can be bound like keys.
    buttons[known - BUTTONS] = isPress;
    KeyEvent(known->key, 0, isPress ? KeyTranslator::PRESS : KeyTranslator::RELEASE);
    // For buttons the character follows the release, whereas ReadKeyboard sends it right after the
    // press.
    if (isRelease)
        KeyEvent(known->key, 0, KeyTranslator::CHARACTER);
}

bool RKInputManager::GamepadEvent(std::int32_t device, std::int32_t element, float value, std::int32_t state)
{
    // Any state other than the two button states is sent as an axis.
    const bool isButton = state == RKGamepadEvent::PS_BTNDOWN || state == RKGamepadEvent::PS_BTNUP;
    auto* event = new RKGamepadEvent;
    event->SetInfo({isButton ? state : RKGamepadEvent::PS_AXIS, device, element, value});
    input_manager::Send(event);
    return true;
}

// -- Names of keys ----------------------------------------------------------------------------------------------------

void RKInputManager::RegisterUnicodeKey(std::int32_t unicode, std::int32_t key, const RKLocalizationDatabase* database,
                                        const char* displayName, std::int32_t modifier)
{
    // Without a display name the key is still registered, and a text set earlier for this
    // character stays.
    translator.Register(unicode, key, modifier);
    if (displayName)
        SetDisplayStringForUnicode(unicode, database ? database->GetString(displayName) : RKString(displayName));
}

RKString RKInputManager::GetDisplayStringFromUnicode(std::int32_t unicode) const
{
    // Unlike the index operator in the setter, a lookup adds no entry; an unknown character gives
    // an empty string.
    const RKString* text = displayTexts.Find(unicode);
    return text ? *text : RKString();
}

// -- Cursor -----------------------------------------------------------------------------------------------------------

std::int32_t RKInputManager::GetMouseX() const
{
    // Cut off, not rounded: 0.5 at a width of 801 gives 400. A position of 1 gives the width
    // itself.
    return static_cast<std::int32_t>(position.x * input_manager::Width());
}
std::int32_t RKInputManager::GetMouseY() const
{
    return static_cast<std::int32_t>(position.y * input_manager::Height());
}

// Rounded, because 53 / 800 * 800 is a little less than 53.
std::int32_t RKInputManager::GetMouseDeltaX() const
{
    return static_cast<std::int32_t>(std::lround(movement.x * input_manager::Width()));
}
std::int32_t RKInputManager::GetMouseDeltaY() const
{
    return static_cast<std::int32_t>(std::lround(movement.y * input_manager::Height()));
}

void RKInputManager::SetCenterMouse(bool on)
{
    centerMouse = on;
    UpdateCapture();
}

void RKInputManager::FreePointer(bool on)
{
    isPointerFree = on;
    UpdateCapture();
}

// The system's pointer goes on from where the game's is.
void RKInputManager::UpdateCapture()
{
    // When a changed flag leaves the result the same, as with FreePointer while centring is off,
    // the function returns early and the system's pointer is not moved.
    const bool wanted = centerMouse && !isPointerFree;
    if (wanted == Mouse::Get().IsCaptureWanted())
        return;
    Mouse::Get().SetCapture(wanted);
    if (!wanted)
        Mouse::MovePointer(static_cast<std::int32_t>(position.x * MouseRecord::WINDOW),
                           static_cast<std::int32_t>(position.y * MouseRecord::WINDOW));
}

void RKInputManager::MoveMouseCursorTo(float x, float y, float seconds, std::int32_t button)
{
    // Tests the duration, not IsRunning, so that a paused drag lets go too. It must come before
    // glide.button is overwritten.
    if (glide.duration > 0 && glide.button != RK_NO_BUTTONS) // the drag that is cut short lets go
        ActMouse(glide.button, position, KS_UP);

    // Written as a negation so that NaN, like zero and negative times, moves at once and is not
    // stored as a duration.
    const bool isAtOnce = !(seconds > 0);
    glide.start = position;
    glide.target = input_manager::OntoScreen({x, y});
    glide.duration = isAtOnce ? 0 : seconds;
    glide.elapsed = 0;
    glide.button = button;
    if (button != RK_NO_BUTTONS)
        ActMouse(button, glide.start, KS_DOWN);
    if (!isAtOnce)
        return;
    // During a pause the cursor stays put, and the last resume moves it to the target, as saved
    // here. The pause count outlasts the call, so a timed glide also waits for that resume.
    if (glide.pauses)
        glide.saved = glide.target;
    else
        ActMouse(RK_NO_BUTTONS, glide.target, KS_MOVE);
    if (button != RK_NO_BUTTONS)
        ActMouse(button, glide.target, KS_UP);
}

void RKInputManager::PauseMouseCursorMoveTo()
{
    // Pauses nest, and the first one notes the place. While paused the player can move the cursor,
    // which the last resume undoes.
    if (glide.pauses++ == 0)
        glide.saved = position;
}

void RKInputManager::ResumeMouseCursorMoveTo()
{
    // After two pauses the first resume changes nothing but the count. A resume without a pause is
    // ignored, so the count does not fall below 0.
    if (glide.pauses > 0 && --glide.pauses == 0)
        ActMouse(RK_NO_BUTTONS, glide.saved, KS_MOVE);
}

void RKInputManager::UpdateGlide(float step)
{
    if (!glide.IsRunning())
        return;
    // Capped, so that a long last step stops at the target instead of swinging back along the
    // sine.
    glide.elapsed = std::min(glide.elapsed + step, glide.duration);
    // Fast at first, then slowing down: half of the time covers sin(pi / 4), about 0.71 of the
    // way.
    const float way = std::sin(glide.elapsed / glide.duration * std::numbers::pi_v<float> / 2);
    ActMouse(RK_NO_BUTTONS, glide.start + (glide.target - glide.start) * way, KS_MOVE);
    if (glide.elapsed < glide.duration)
        return;
    glide.duration = glide.elapsed = 0;
    if (glide.button != RK_NO_BUTTONS)
        ActMouse(glide.button, glide.target, KS_UP);
    // Comes after the drag's release: if the player now holds the same button and it is marked,
    // the states differ and it is pressed anew.
    FollowButtons(std::exchange(unheardButtons, 0));
}

void RKInputManager::SaveToStream(RKFileStream& stream) const
{
    // LoadFromStream must read the same fields in the same order and types. The states and marks
    // of the buttons are not stored.
    for (const float value :
         {glide.duration, glide.elapsed, glide.start.x, glide.start.y, glide.target.x, glide.target.y})
        stream.WriteFloat(value);
    stream.WriteLong(glide.pauses);
    stream.WriteFloat(glide.saved.x);
    stream.WriteFloat(glide.saved.y);
    stream.WriteInt(glide.button);
}

void RKInputManager::LoadFromStream(RKFileStream& stream)
{
    for (float* value :
         {&glide.duration, &glide.elapsed, &glide.start.x, &glide.start.y, &glide.target.x, &glide.target.y})
        *value = stream.ReadFloat();
    glide.pauses = stream.ReadLong();
    glide.saved.x = stream.ReadFloat();
    glide.saved.y = stream.ReadFloat();
    glide.button = stream.ReadInt();
    // Also false for NaN and for a negative duration, as elapsed can't lie between 0 and that.
    // Such a glide is dropped, which keeps UpdateGlide's division valid; the pause count and saved
    // place remain.
    if (!(glide.elapsed >= 0 && glide.elapsed <= glide.duration && std::isfinite(glide.duration)))
        glide.duration = glide.elapsed = 0;
}
