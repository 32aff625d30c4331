/*
 * Drives keyboard, mouse and joysticks without a real device: records are pushed by hand, and SDL
 * supplies virtual joysticks. Keyboard and Mouse are single objects shared by the tests, so focus
 * and acquisition carry over from one test to the next. Focus changes are pushed as window
 * messages, and the Text helpers turn the records read into short strings that show their order.
 */
#include "platform/WindowMessage.h"
#include "platform/input/Joystick.h"
#include "platform/input/Keyboard.h"
#include "platform/input/Mouse.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace {

std::string Text(const std::vector<KeyRecord>& records)
{
    std::string text;
    for (const KeyRecord& record : records)
        text += (record.down ? "+" : "-") + std::to_string(record.key) + " ";
    return text;
}

std::string Text(const std::vector<MouseRecord>& records)
{
    std::string text;
    for (const MouseRecord& record : records) {
        if (record.kind == MouseRecord::BUTTON)
            text += (record.down ? "+" : "-") + std::to_string(record.button) + " ";
        else
            text += (record.kind == MouseRecord::MOVE ? "move " : "wheel ") + std::to_string(record.x) + "," +
                    std::to_string(record.y) + " ";
    }
    return text;
}

void SetFocus(bool active) { PushMessage({.kind = WindowMessage::ACTIVATION, .active = active}); }

// Throws the messages away; it is called for its side effect. SDL applies what was set on a
// virtual joystick at its next update, so a pass stands between setting and reading.
void PassMessages()
{
    WindowMessage message;
    while (NextMessage(message)) {
    }
}

} // namespace

TEST(Input, HeldKeysAndButtonsAreLetGoWithTheFocus)
{
    Keyboard& keyboard = Keyboard::Get();
    Mouse& mouse = Mouse::Get();
    std::vector<KeyRecord> keys;
    std::vector<MouseRecord> moves;

    keyboard.Push({KY_SHIFT, true});
    keyboard.Push({KY_W, true});
    keyboard.Push({KY_W, true}); // the system repeats
    mouse.PushMove(64, -48);
    mouse.PushButton(1, true);
    mouse.PushWheel(-1);
    // Takes effect without anyone fetching the message: the A and the movement pushed next leave
    // no record.
    SetFocus(false);
    keyboard.Push({KY_A, true});
    mouse.PushMove(1, 1);

    EXPECT_TRUE(keyboard.Read(keys));
    // The repeated W gives one "+17". The two releases at the end were not pushed but come from
    // the loss of focus.
    EXPECT_EQ(Text(keys), "+42 +17 -17 -42 ");
    EXPECT_TRUE(mouse.Read(moves));
    EXPECT_EQ(Text(moves), "move 64,-48 +1 wheel 0,-1 -1 ");
    // Once the waiting records are read, Read fails, and Acquire cannot help while the focus is
    // away.
    EXPECT_FALSE(keyboard.Read(keys) || mouse.Read(moves) || keyboard.Acquire() || mouse.Acquire());

    SetFocus(true);
    // The focus alone is not enough: Read goes on failing until Acquire has been called.
    EXPECT_FALSE(keyboard.Read(keys) || mouse.Read(moves));
    EXPECT_TRUE(keyboard.Acquire() && mouse.Acquire());
    mouse.PushButton(0, false); // its press went elsewhere
    EXPECT_TRUE(keyboard.Read(keys) && mouse.Read(moves));
    // A release without a press gets a press put before it, so a reader sees a complete click.
    EXPECT_EQ(Text(moves), "+0 -0 ");
    EXPECT_TRUE(keys.empty());
}

TEST(Input, NoMoreThan512RecordsWaitButTheStateIsTrue)
{
    Keyboard& keyboard = Keyboard::Get();
    std::vector<KeyRecord> keys;
    // Presses and releases take turns, because a repeated press would leave no record. With B
    // there are 601 changes for 512 places; B must count as down whether or not its record was
    // kept.
    for (int i = 0; i < 600; ++i)
        keyboard.Push({KY_A, i % 2 == 0});
    keyboard.Push({KY_B, true});
    EXPECT_TRUE(keyboard.Read(keys));
    EXPECT_EQ(keys.size(), 512u);
    EXPECT_TRUE(keyboard.IsDown(KY_B));
}

TEST(Input, EveryNamedKeyHasAScanCode)
{
    const struct {
        SDL_Scancode system;
        int key;
    } cases[] = {
        {SDL_SCANCODE_Z, KY_Z},          {SDL_SCANCODE_0, KY_0},      {SDL_SCANCODE_GRAVE, KY_BACKQUOTE},
        {SDL_SCANCODE_NONUSHASH, 43},    {SDL_SCANCODE_F12, 88},      {SDL_SCANCODE_UP, KY_UP},
        {SDL_SCANCODE_KP_ENTER, 156},    {SDL_SCANCODE_KP_0, 82},     {SDL_SCANCODE_NONUSBACKSLASH, 86},
        {SDL_SCANCODE_RALT, KY_ALTGR},   {SDL_SCANCODE_RGUI, 220},    {SDL_SCANCODE_UNKNOWN, 0},
        {SDL_SCANCODE_PRINTSCREEN, 183}, {SDL_SCANCODE_AUDIONEXT, 0},
    };
    // Keys that have no number here, such as SDL_SCANCODE_AUDIONEXT, give 0.
    for (const auto& test : cases)
        EXPECT_EQ(KeyFromSystem(test.system), test.key) << test.system;
}

TEST(Input, JoysticksComeGoAndRest)
{
    EXPECT_FALSE(Joystick::Read(0));
    const int first = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, 3, 40, 1);
    const int second = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_UNKNOWN, 10, 2, 0);
    ASSERT_EQ(first, 0);
    ASSERT_EQ(second, 1);
    PassMessages();

    SDL_Joystick* device = SDL_JoystickOpen(first);
    SDL_JoystickSetVirtualAxis(device, 1, -32768);
    SDL_JoystickSetVirtualHat(device, 0, SDL_HAT_RIGHTDOWN);
    SDL_JoystickSetVirtualButton(device, 31, 1);
    SDL_JoystickSetVirtualButton(device, 32, 1);
    PassMessages();
    // The lowest axis value is raised by one, which makes the range symmetric. Right and down is
    // 135 degrees clockwise from up, in hundredths: 13500. Button 31 fills the last bit of the
    // mask, and button 32 is dropped.
    const JoystickState state = Joystick::Read(0).value();
    EXPECT_EQ(state.axesPresent, 0b111);
    EXPECT_EQ(state.axes[JoystickState::Y], -32767);
    EXPECT_EQ(state.hat, 13500);
    EXPECT_EQ(state.buttons, 1u << 31);
    // Ten axes are offered, but eight are reported, one bit for each.
    EXPECT_EQ(Joystick::Read(1)->axesPresent, 0xFF);
    EXPECT_FALSE(Joystick::Read(1)->hatPresent);

    SetFocus(false);
    // Without the focus the joystick is still present but reads as at rest. The hat is held all
    // the while, so its value returns with the focus.
    EXPECT_EQ(Joystick::Read(0)->hat, -1);
    EXPECT_EQ(Joystick::Read(0)->buttons, 0u);
    SetFocus(true);
    EXPECT_EQ(Joystick::Read(0)->hat, 13500);

    Joystick::Play(1, JoystickState{.buttons = 5});
    EXPECT_EQ(Joystick::Read(1)->buttons, 5u);
    Joystick::Play(1, {});
    SDL_JoystickClose(device);
    // SDL numbers its devices anew after a removal; the slots must not move with them.
    SDL_JoystickDetachVirtual(first);
    PassMessages();
    EXPECT_FALSE(Joystick::Read(0));
    EXPECT_TRUE(Joystick::Read(1)) << "the others keep their slots";
}
