/*
 * Drives the input code from two sides. The key tests turn a line of strokes into Translate and
 * Repeat calls and compare what comes back through the callback. The others push mouse moves,
 * virtual gamepad changes and focus messages, let Frame carry them through polling and the event
 * queue to a handler on the root pane, and compare the text that it writes to heard. The mouse is
 * shared and outlives a test, so a button pressed in one must be let go again. Event records are
 * also copied, saved and loaded.
 */
#include "tests/framework/EventProgram.h"

#include "engine/scene/NiCamera.h"
#include "framework/CharacterCodes.h"
#include "framework/GameClock.h"
#include "framework/input/RKIEvent.h"
#include "framework/input/RKInputManager.h"
#include "framework/streams/RKBufferStream.h"
#include "platform/Format.h"
#include "platform/WindowMessage.h"

#include <SDL.h>
#include <map>
#include <memory>
#include <numbers>
#include <sstream>

namespace {

// -- Keys -------------------------------------------------------------------------------------------------------------

constexpr std::int32_t ACCENT = '^', SHIFTED_ACCENT = '`';

const std::map<char, std::int32_t> keys = {
    {'a', KY_A},      {'e', KY_E},     {'x', KY_X},      {'^', KY_BACKQUOTE},
    {'`', KY_EQUALS}, {'S', KY_SHIFT}, {'R', KY_RSHIFT}, {'_', KY_SPACE},
};

void MapKeys(KeyTranslator& translator)
{
    for (const std::int32_t modifier : {0, int{KY_SHIFT}}) {
        translator.Register(modifier ? 'A' : 'a', KY_A, modifier);
        translator.Register(modifier ? 'E' : 'e', KY_E, modifier);
        translator.Register('x', KY_X, modifier);
        translator.Register('x', KY_Y, modifier); // the character's own key
        translator.Register(ACCENT, KY_BACKQUOTE, modifier);
        translator.Register(modifier ? SHIFTED_ACCENT : '=', KY_EQUALS, modifier);
        translator.Register(WC_SHIFT, KY_SHIFT, modifier);
    }
    // Has no entry for Shift, so a press with Shift held must fall back to this one.
    translator.Register(' ', KY_SPACE);
    translator.RegisterDeadKey(ACCENT, 'e', WC_E_CIRCUMFLEX);
    translator.RegisterDeadKey(SHIFTED_ACCENT, 'e', WC_E_GRAVE);
}

// Plays "+a -a 0.7 off on" on the keys and returns what was typed: the character and 1 pressed, 2 released, 3 typed.
std::string Type(const std::string& strokes)
{
    std::string typed;
    KeyTranslator translator([&](const KeyTranslator::Stroke& stroke) {
        const std::string name = stroke.character == WC_SHIFT ? "S"
                                 : stroke.character < 128     ? std::string(1, static_cast<char>(stroke.character))
                                                              : "#" + std::to_string(stroke.character) + ":";
        typed += (typed.empty() ? "" : " ") + name + std::to_string(stroke.action);
    });
    MapKeys(translator);
    std::istringstream words(strokes);
    float now = 10;
    for (std::string word; words >> word;) {
        if (word == "on" || word == "off") {
            translator.SetEnabled(word == "on");
        } else if (word[0] == '+' || word[0] == '-') {
            const std::int32_t key = keys.at(word[1]);
            translator.Translate(key, 0, word[0] == '+' ? KeyTranslator::PRESS : KeyTranslator::RELEASE, now);
            // A stroke down makes two calls, the press and then the character, so a plain key
            // gives a1 a3.
            if (word[0] == '+')
                translator.Translate(key, 0, KeyTranslator::CHARACTER, now);
        } else {
            for (const float end = now + std::stof(word); now < end; now += 0.01f)
                translator.Repeat(now);
        }
    }
    return typed;
}

// An accent key is silent when pressed and waits from its release: the next letter is joined with
// it, or follows it if the two do not combine. A letter typed while the accent key is down stays
// plain, so +^ +a -^ +e gives a3 and then #234:3. The accent is settled at the press, which is why
// letting go of Shift first still gives 232.
TEST(KeyTranslator, TypesWhatTheLayoutSays)
{
    const struct {
        // While switched off the translator reports nothing but still notes releases: after +S off
        // -S on, a is small again. In the repeat lines the second repeat falls between 0.56 and
        // 0.61 after the press, and letting go of x does not delay that of a.
        const char *about, *strokes, *typed;
    } cases[] = {
        {"a key", "+a -a", "a1 a3 a2"},
        {"Shift's own press comes from the plain list", "+S +a -a -S", "S1 S3 A1 A3 A2 S2"},
        {"right Shift is Shift", "+R +a -a -R", "S1 S3 A1 A3 A2 S2"},
        {"one of two Shifts is still held", "+S +R -S +a", "S1 S3 S1 S3 S2 A1 A3"},
        {"some keys are always plain", "+S +_ -_", "S1 S3  1  3  2"},
        {"accent and letter", "+^ -^ +e -e", "e1 #234:3 e2"},
        {"accent and a letter that takes none", "+^ -^ +a -a", "a1 ^3 a3 a2"},
        {"a letter while the accent is held", "+^ +a -^ +e", "a1 a3 e1 #234:3"},
        {"Shift let go before the accent's key", "+S +` -S -` +e -e", "S1 S3 S2 e1 #232:3 e2"},
        {"a release begins no accent", "+` +S -` -S +e", "=1 =3 S1 S3 `2 S2 e1 e3"},
        {"held keys repeat, of two keys too", "+x 0.62 -x 0.5", "x1 x3 x3 x3 x2"},
        {"the last key repeats", "+x +a 0.56 -x 0.05 -a 0.5", "x1 x3 a1 a3 a3 x2 a3 a2"},
        {"switched off, keys are let go all the same", "+S off -S +e on +a", "S1 S3 a1 a3"},
        {"switched off, nothing repeats", "+x off 1.0 on 1.0", "x1 x3"},
    };
    for (const auto& test : cases)
        EXPECT_EQ(Type(test.strokes), test.typed) << test.about;
}

// -- The manager ------------------------------------------------------------------------------------------------------

void NoteInput(RKEventHandlerObject*, RKEvent* event)
{
    if (const auto* mouse = Cast<RKMouseEvent>(event))
        heard += Format("%g,%g%s%s ", mouse->GetX(), mouse->GetY(),
                        mouse->GetFlags() & RKMouseEvent::MEF_BUTTON_DOWN ? " down" : "",
                        mouse->GetFlags() & RKMouseEvent::MEF_BUTTON_UP ? " up" : "");
    else if (const auto* pad = Cast<RKGamepadEvent>(event))
        heard += Format("%d:%d=%g/%d ", pad->GetInfo().device, pad->GetInfo().element, pad->GetInfo().value,
                        pad->GetInfo().state);
}

class Input : public EventProgram {
protected:
    Input()
    {
        g_kEventManager.GetHandlers().Register<&NoteInput>("NoteInput");
        root.AddInstanceHandler(ET_MOUSE, "NoteInput");
        root.AddInstanceHandler(ET_GAMEPAD, "NoteInput");
        manager.Init(RKInputManager::RK_GAMEPAD);
        SetFocus(true);
    }
    ~Input() override { SetFocus(true); }

    static void SetFocus(bool on) { PushMessage({.kind = WindowMessage::ACTIVATION, .active = on}); }
    // What the root pane hears of one frame.
    std::string Frame(float step = 0)
    {
        heard.clear();
        WindowMessage message;
        // Empties the window's messages first, so that a focus change is known before Poll reads
        // the devices. Poll and the glide then queue events, which ProcessEvents hands to
        // NoteInput before the text is returned.
        while (NextMessage(message)) {
        }
        manager.Poll();
        manager.UpdateGlide(step);
        g_kEventManager.ProcessEvents();
        return heard;
    }

    RKEventHandlerObject root{RKObject::ID_ROOT_PANE};
    RKInputManager manager;
};

TEST_F(Input, CursorFollowsTheMouse)
{
    Mouse& mouse = Mouse::Get();
    // The cursor starts at 0.5,0.5 on a screen of 640 by 480: 64/640 and 48/480 both add 0.1.
    mouse.PushMove(64, 48);
    EXPECT_EQ(Frame(), "0.6,0.6 ");
    EXPECT_EQ(manager.GetMouseDeltaX(), 64);
    for (int i = 0; i < 8; ++i)
        mouse.PushMove(400, 0);
    mouse.PushMove(-64, 0);
    Frame();
    // The position is cut to the screen after each move, not after their sum: eight moves of 400
    // stop at 1, and -64 then gives 0.9 at once. The delta stays uncut, 3200 - 64 = 3136.
    EXPECT_FLOAT_EQ(manager.GetMousePos().x, 0.9f) << "the screen's edge is not felt";
    EXPECT_EQ(manager.GetMouseDeltaX(), 8 * 400 - 64);
    EXPECT_EQ(Frame(), "");
    EXPECT_EQ(manager.GetMouseDeltaX(), 0) << "the hand has stopped";

    mouse.PushButton(0, true);
    EXPECT_EQ(Frame(), "0.9,0.6 down ");
    SetFocus(false);
    mouse.PushMove(64, 0);
    EXPECT_EQ(Frame(), "0.9,0.6 up ") << "what is held is let go with the focus";
    SetFocus(true);
    mouse.PushMove(-64, 0);
    EXPECT_EQ(Frame(), "0.8,0.6 ");
}

TEST_F(Input, CursorGlides)
{
    // The target 1.5 is cut to the screen's edge at 1. The button goes down where the cursor
    // stands and comes up at the target.
    manager.MoveMouseCursorTo(1.5f, 0.5f, 1.0f, RKInputManager::RK_LMBUTTON);
    EXPECT_EQ(Frame(), "0.5,0.5 down 0.5,0.5 ");
    Mouse::Get().PushMove(64, 48);
    Mouse::Get().PushButton(1, true);
    // Half the time covers sin 45° = 0.7071 of the way, not half of it: 0.5 + 0.5 * 0.7071 =
    // 0.853553.
    EXPECT_EQ(Frame(0.5f), Format("%g,0.5 ", 0.5 + 0.5 * std::numbers::sqrt2 / 2)) << "the mouse is ignored";

    manager.PauseMouseCursorMoveTo();
    manager.PauseMouseCursorMoveTo();
    Mouse::Get().PushMove(0, -48);
    EXPECT_TRUE(Frame(0.5f).find(" down ") != std::string::npos)
        << "the pause delivers the press that the glide held back";
    manager.ResumeMouseCursorMoveTo();
    EXPECT_EQ(Frame(0.5f), "") << "two pauses need two ends";
    manager.ResumeMouseCursorMoveTo();
    // The time spent in the pause does not count: 0.5 had passed before it, and this 0.5 completes
    // the glide of 1. The cursor is first put back to 0.853553, since the mouse moved it
    // meanwhile.
    EXPECT_EQ(Frame(0.5f), "0.853553,0.5 1,0.5 1,0.5 up ") << "back to where it paused, then to the end";
    Mouse::Get().PushButton(1, false);
    EXPECT_EQ(Frame(0.5f), "1,0.5 up ");

    manager.ResumeMouseCursorMoveTo();
    EXPECT_EQ(Frame(), "") << "no pause, no old place";
    // A glide of no duration does press, move and release in a single frame.
    manager.MoveMouseCursorTo(0.25f, 0.25f, 0, RKInputManager::RK_RMBUTTON);
    EXPECT_EQ(Frame(), "1,0.5 down 0.25,0.25 0.25,0.25 up ");

    manager.MoveMouseCursorTo(1, 1, 5, RKInputManager::RK_LMBUTTON);
    manager.MoveMouseCursorTo(0.25f, 0.25f, 0, RKInputManager::RK_NO_BUTTONS);
    Frame();
    Mouse::Get().PushButton(0, true);
    EXPECT_EQ(Frame(), "0.25,0.25 down ") << "a drag that was cut short does not swallow the next click";
    Mouse::Get().PushButton(0, false);
    Frame();
}

TEST_F(Input, GamepadsTellWhatChanged)
{
    Joystick::Read(0); // starts looking for devices
    const int first = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_UNKNOWN, 1, 2, 1);
    SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_UNKNOWN, 1, 1, 0);
    // Lets the manager find both devices before the first change, so that their arrival is not
    // part of a compared text.
    Frame();
    SDL_Joystick* pad = SDL_JoystickOpen(first);
    const auto after = [&](auto... changes) { return (changes(), ..., Frame()); };

    EXPECT_EQ(after([&] { SDL_JoystickSetVirtualAxis(pad, 0, -16384); }), "2:256=-0.5/0 ") << "no Y axis, no Y event";
    // The hat tells its direction as part of a full turn clockwise from up, 90/360 = 0.25 and
    // 135/360 = 0.375, or -1 at rest. Right and down also act as buttons, elements 33 and 34, so
    // the diagonal adds 34 while 33 stays down.
    EXPECT_EQ(after([&] { SDL_JoystickSetVirtualHat(pad, 0, SDL_HAT_RIGHT); }), "2:262=0.25/0 2:33=0.25/1 ");
    EXPECT_EQ(after([&] { SDL_JoystickSetVirtualHat(pad, 0, SDL_HAT_RIGHTDOWN); }), "2:262=0.375/0 2:34=0.375/1 ");
    EXPECT_EQ(after([&] { SDL_JoystickSetVirtualHat(pad, 0, SDL_HAT_CENTERED); }), "2:262=-1/0 2:33=-1/2 2:34=-1/2 ");
    EXPECT_EQ(after([&] { SDL_JoystickSetVirtualButton(pad, 1, 1); }), "2:1=1/1 ");
    EXPECT_EQ(Frame(), "") << "a held button tells once";
    SDL_Joystick* second = SDL_JoystickOpen(1);
    EXPECT_EQ(after([&] { SDL_JoystickSetVirtualButton(second, 0, 1); }), "3:0=1/1 ");
    SDL_JoystickClose(second);
    SDL_JoystickClose(pad);
    // The axis was still at -0.5 and button 1 down, so both are reset; the hat had come back to
    // rest and stays silent.
    EXPECT_EQ(after([&] { SDL_JoystickDetachVirtual(first); }), "2:256=0/0 2:1=0/2 ")
        << "pulled out, it lets everything go";
}

// -- Event records ----------------------------------------------------------------------------------------------------

template <class Event> std::unique_ptr<Event> SaveAndLoad(Event& event)
{
    RKBufferStream stream;
    stream.OpenBuffer(200);
    event.Serialize(stream);
    stream.Seek(2 * sizeof(std::int32_t), RKFileStream::FROM_START); // behind class and ID
    auto loaded = std::make_unique<Event>();
    EXPECT_TRUE(loaded->UnSerialize(stream));
    return loaded;
}

TEST_F(Input, EventsAreCopiedAndSaved)
{
    RKKeyboardEvent key(0x1E041, 7, RKKeyboardEvent::KS_KEYUP);
    const auto loadedKey = SaveAndLoad(key);
    EXPECT_EQ(loadedKey->GetUnicode(), 0xE041) << "characters have 16 bits in a file";
    EXPECT_EQ(loadedKey->GetKeyData(), 7);
    EXPECT_EQ(loadedKey->GetKeyState(), 2);

    RKMouseEvent mouse(0.25f, 0.5f, 0x0A03), copy;
    mouse.SetPrivate(true);
    mouse.SetHandled();
    EXPECT_TRUE(copy.Copy(mouse));
    const auto loadedCopy = SaveAndLoad(copy);
    // After Copy and the file, 0x0A03 has lost its two lowest bits and gained 0x0100, which makes
    // 0x0B00.
    EXPECT_EQ(loadedCopy->GetFlags(), 0x0B00);
    EXPECT_EQ(loadedCopy->GetButtonNum(), RKMouseEvent::MEF_BUTTON_LEFT);
    EXPECT_EQ(loadedCopy->GetX(), 0.25f);
    EXPECT_TRUE(loadedCopy->IsPrivate());

    EXPECT_TRUE(key.Copy(mouse));
    EXPECT_EQ(key.GetUnicode(), 0x1E041) << "from another kind only what all have";
}

TEST_F(Input, MouseEventPicks)
{
    const NiPointer<NiCamera> camera = new NiCamera;
    camera->Update(1);
    NiPoint3 origin, direction;
    // The middle of the screen looks along the x axis here. Screen y grows downwards, so 0 is the
    // top and must give a ray that rises.
    RKMouseEvent(0.5f, 0.5f, 0).GetPickRay(*camera, origin, direction);
    EXPECT_NEAR(direction.x, 1, 1e-6);
    RKMouseEvent(0.5f, 0, 0).GetPickRay(*camera, origin, direction);
    EXPECT_GT(direction.y, 0) << "the top of the screen is up";
}

} // namespace
