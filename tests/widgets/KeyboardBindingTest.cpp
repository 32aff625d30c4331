/*
 * Tests the table that ties keys to events: which bindings survive a new one, how bound keys are
 * shown as text, and what a key press sends. The suite first registers a few letters with
 * g_kInputManager, so that the table can tell which characters share a key. Each test then fills
 * its own KeyboardBinding and either asks it for keys or launches key events at a Ship, which
 * writes down what arrives.
 */
#include "widgets/KeyboardBinding.h"

#include "app/Modules.h"
#include "framework/events/EventModule.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKIEvent.h"
#include "framework/input/RKInputManager.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

// The values must stay consecutive, because Ship writes each type as its distance from FIRE: 0, 1
// and 2.
enum Fired : std::int32_t { FIRE = 0x900001, TURN, CLIMB };
constexpr std::int32_t DOWN = RKKeyboardEvent::KS_KEYDOWN, UP = RKKeyboardEvent::KS_KEYUP;

class Keys : public testing::Test {
protected:
    // Keys 1 to 9 type a to i, with Shift A to I.
    static void SetUpTestSuite()
    {
        ASSERT_TRUE(EnterAllClasses());
        EventModule::Get().Initialize();
        EventModule::Get().PostInitialize();
        // Both characters are registered for the same key number, which makes them two faces of
        // one key: 'b' and 'B' are both key 2.
        for (std::int32_t key = 1; key <= 9; ++key) {
            g_kInputManager.RegisterUnicodeKey('a' + key - 1, key, nullptr, nullptr);
            g_kInputManager.RegisterUnicodeKey('A' + key - 1, key, nullptr, nullptr, 100);
        }
    }
    static void TearDownTestSuite() { EventModule::Get().Terminate(); }

    // Asks for the first key, the second and so on until -1 says that there are no more. The
    // result is sorted, so it shows which keys are bound but not which is newest.
    std::string KeysOf(std::int32_t type, std::int32_t kind = KeyboardBinding::GET_EVENT, float value = 0) const
    {
        std::string text;
        for (std::int32_t i = 0, key; (key = map.FindKey(type, kind, value, i)) != -1; ++i)
            text += static_cast<char>(key);
        std::ranges::sort(text);
        return text;
    }

    KeyboardBinding map;
};

TEST_F(Keys, EventsKeepTheNewest)
{
    using K = KeyboardBinding;
    // Each step works on the bindings that the steps before it have left, so their order matters.
    // SINGLE_EVENT_TO_KEY takes b's other event away, and SINGLE_KEY_TO_EVENT takes TURN's other
    // key away. After LOCKOUT_CHANGE, d refuses a new event and BindKey returns false.
    const struct {
        char key;
        std::int32_t type, change;
        const char *fire, *turn; // the keys that they have then
        bool isBound;
    } steps[] = {
        {'a', FIRE, K::KBT_MANY_TO_MANY, "a", "", true},        {'b', FIRE, K::KBT_MANY_TO_MANY, "ab", "", true},
        {'c', FIRE, K::KBT_MANY_TO_MANY, "bc", "", true},  // two a time, the newest
        {'b', TURN, K::KBT_MANY_TO_MANY, "bc", "b", true}, // a key may have several events
        {'b', FIRE, K::KBT_MANY_TO_MANY, "b", "b", true},  // bound again: the event's other key goes
        {'b', TURN, K::KBT_SINGLE_EVENT_TO_KEY, "", "b", true}, {'c', TURN, K::KBT_SINGLE_KEY_TO_EVENT, "", "c", true},
        {'d', FIRE, K::KBT_LOCKOUT_CHANGE, "d", "c", true},     {'d', TURN, K::KBT_MANY_TO_MANY, "d", "c", false},
    };
    for (const auto& [key, type, change, fire, turn, isBound] : steps) {
        EXPECT_EQ(map.BindKey(key, DOWN, type, K::GET_EVENT, 0, change), isBound) << key;
        EXPECT_EQ(KeysOf(FIRE), fire) << key;
        EXPECT_EQ(KeysOf(TURN), turn) << key;
    }
    map.ClearBinding(TURN, K::GET_EVENT);
    EXPECT_EQ(map.GetNumKeys(TURN, K::GET_EVENT, 0), 0);
    map.ClearAllBindings();
    EXPECT_TRUE(map.BindKey('d', DOWN, TURN, K::GET_EVENT)); // no longer locked
    map.SetMaxBoundKeys(0);
    // A limit of 0 still lets the binding through, and the older key d goes.
    EXPECT_TRUE(map.BindKey('e', DOWN, TURN, K::GET_EVENT));
    EXPECT_EQ(KeysOf(TURN), "e"); // the newest is always kept
}

TEST_F(Keys, TextShowsTheNewestFirst)
{
    for (const char key : {'b', 'a'})
        map.BindKey(key, DOWN, FIRE, KeyboardBinding::GET_INT_EVENT, 3);
    const auto text = [&](float value) {
        return map.FindKeyString(FIRE, KeyboardBinding::GET_INT_EVENT, value).GetCString();
    };
    const std::string a = g_kInputManager.GetDisplayStringFromUnicode('a').GetCString();
    const std::string b = g_kInputManager.GetDisplayStringFromUnicode('b').GetCString();
    // Values are compared with a tolerance: 3.00005 finds what was bound with 3, while 4 finds
    // nothing.
    EXPECT_EQ(text(3.00005f), "( " + a + ", " + b + " )");
    EXPECT_EQ(text(4), "");
}

// Hears what is fired, and takes it when told to.
class Ship : public RKEventHandlerObject {
    RK_CLASS(Ship, RKEventHandlerObject, TYPE_OF_BASE)
    bool takes = false;
    // One digit for the type, then "on" or "off" for a bool or a colon and the number for an int.
    // "2:20" is thus CLIMB with 2, followed by FIRE.
    std::string heard;
    KeyboardBinding* rebinds = nullptr;

    bool ProcessEvent(RKEvent* event) override
    {
        heard += std::to_string(event->GetEventType() - FIRE);
        if (auto* held = Cast<RKBoolEvent>(event))
            heard += held->GetValue() ? "on" : "off";
        if (auto* number = Cast<RKIntEvent>(event))
            heard += ":" + std::to_string(number->GetValue());
        // An event without a destination counts as taken. LaunchEvent reports that and not the
        // result of this method, which is true in either case.
        if (takes)
            event->SetDestination(nullptr);
        if (rebinds)
            rebinds->ClearAllBindings();
        return true;
    }
};

TEST_F(Keys, FireTheirEvents)
{
    using K = KeyboardBinding;
    map.BindKey('a', DOWN, FIRE, K::GET_EVENT);
    // The value is cut off and not rounded: 2.9 arrives as 2.
    map.BindKey('a', DOWN, CLIMB, K::GET_INT_EVENT, 2.9f);
    map.BindKey('B', DOWN, TURN, K::GET_BOOL_EVENT, 1); // with or without Shift
    map.BindKey('B', UP, TURN, K::GET_BOOL_EVENT, 0);
    map.BindKey('B', DOWN, FIRE, K::GET_EVENT);
    map.BindKey(0xE0F0, DOWN, TURN, K::GET_BOOL_EVENT, 1); // a key that the layout lacks

    // 'b' reaches the bool events bound to 'B' but not its plain FIRE. A key held with Shift can
    // therefore still be released after Shift is let go, and TURN gets its "off".
    const struct {
        std::int32_t key, state;
        bool takes;
        const char* heard;
        bool consumed;
    } cases[] = {
        {'a', DOWN, false, "2:20", false}, // the newest first
        {'a', DOWN, true, "2:20", true},
        {'a', UP, true, "", false},
        {'b', DOWN, true, "1on", true},
        {'b', UP, true, "1off", true},
        {'B', DOWN, true, "01on", true}, // what only the shifted key has, then what
                                         // is held
        {'B', UP, true, "1off", true},   // one of both is enough
        {0xE0F0, DOWN, true, "1on", true},
        {0xE0F1, DOWN, true, "", false},
    };
    for (const auto& [key, state, takes, heard, consumed] : cases) {
        // A new ship for each case, so that it starts with nothing heard.
        Ship ship;
        ship.takes = takes;
        EXPECT_EQ(map.LaunchEvent(key, state, &ship), consumed) << key << ' ' << state;
        EXPECT_EQ(ship.heard, heard) << key << ' ' << state;
    }
    Ship ship;
    // The ship empties the table while the first event is being handled. LaunchEvent must have
    // collected the events before it sends one, or the second would be lost.
    ship.rebinds = &map;
    map.LaunchEvent('a', DOWN, &ship);
    EXPECT_EQ(ship.heard, "2:20"); // both, although the first handler has changed the keys
}

} // namespace
