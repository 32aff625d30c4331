/*
 * Maps key codes to lists of events and fires them. BindKey changes the table and, when asked,
 * writes it out as a script; RebuildMappingFromFile runs such a script, whose calls go through
 * BindKey again. HandleKey passes a keyboard event to LaunchEvent, which dispatches what is bound
 * to the key and then the bool events of its plain form. Two notions of the same event are in use:
 * BindKey compares the state and the exact value, while lookups by event and ClearBinding ignore
 * the state and allow the value a small tolerance.
 */
#include "widgets/KeyboardBinding.h"

#include "framework/ProgramConstants.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKIEvent.h"
#include "framework/input/RKInputManager.h"
#include "framework/math/ToInt.h"
#include "framework/streams/RKFileStream.h"
#include "framework/texts/ScriptWriter.h"
#include "platform/Format.h"
#include "platform/files/File.h"
#include "script/PyEmbed_Import.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

KeyboardBinding g_kKeyboardBinding;

// -- The table --------------------------------------------------------------------------------------------------------

template <class Test> std::vector<KeyboardBinding::BoundKey> KeyboardBinding::Find(Test test) const
{
    // The results are copies, so callers may remove from the table while they walk them.
    std::vector<BoundKey> found;
    for (const auto& [key, bindings] : keys)
        for (const Binding& binding : bindings)
            if (test(binding))
                found.push_back({key, binding});
    return found;
}

template <class Test> void KeyboardBinding::Remove(Test test)
{
    // Emptied keys are collected and removed after the loop, as removing one inside it would
    // change the table being walked. This keeps the rule that no key has an empty list.
    std::vector<std::int32_t> free;
    for (auto& [key, bindings] : keys) {
        std::erase_if(bindings, [&](const Binding& binding) { return test(key, binding); });
        if (bindings.empty())
            free.push_back(key);
    }
    for (const std::int32_t key : free)
        keys.Remove(key);
}

auto KeyboardBinding::IsFor(std::int32_t eventType, std::int32_t kind, float value) const
{
    return [=](const Binding& binding) {
        // The tolerance lets 0.50005 match 0.5, but not 0.501.
        return binding.eventType == eventType && binding.kind == kind && std::abs(binding.value - value) <= 0.0001f;
    };
}

// The key's code without Shift and the like; a key that the layout lacks keeps its own.
static std::int32_t GetPlainKey(std::int32_t key)
{
    const std::int32_t scanCode = g_kInputManager.GetScanCode(key);
    const std::int32_t plain = scanCode ? g_kInputManager.GetUnicodeKey(scanCode, false) : 0;
    return plain ? plain : key;
}

// -- Binding ----------------------------------------------------------------------------------------------------------

bool KeyboardBinding::BindKey(std::int32_t key, std::int32_t state, std::int32_t eventType, std::int32_t kind,
                              float value, std::int32_t change, bool save)
{
    // Bool events are stored under the plain key because LaunchEvent also looks for them there
    // when Shift changes the code. The lock below is then checked for the plain key too.
    if (kind == GET_BOOL_EVENT)
        key = GetPlainKey(key);
    if (std::ranges::count(lockedKeys, key))
        return false;

    const Binding binding{kind, eventType, state, value, ++lastAge};
    const auto isTheSame = [&binding](const Binding& other) { return other.SaysTheSameAs(binding); };
    // The same event on key down and on key up counts as two here, so only bindings with the new
    // one's state are cleared.
    if (change & KBT_SINGLE_KEY_TO_EVENT)
        Remove([&](std::int32_t, const Binding& other) { return isTheSame(other); });

    std::vector<Binding> bindings{binding};
    std::int32_t dropped = 0;
    if (const std::vector<Binding>* older = keys.Find(key))
        for (const Binding& other : *older) {
            if ((change & KBT_SINGLE_EVENT_TO_KEY) || isTheSame(other))
                ++dropped;
            else
                bindings.push_back(other);
        }
    keys.Remove(key); // it comes back in front

    // The newest of the event's other keys stay; what this key has lost counts as one of them.
    std::vector<BoundKey> others = Find(isTheSame);
    std::ranges::stable_sort(others, std::greater(), [](const BoundKey& other) { return other.binding.age; });
    // With maxKeys 2 and nothing dropped the loop starts at 2 - 0 - 1 = 1, so one other key stays
    // beside the new one. With one dropped it starts at 0 and all the others go. The max keeps the
    // start from falling below 0 when more were dropped: for three it gives 4 - 3 - 1 = 0.
    for (std::size_t i = static_cast<std::size_t>(std::max(maxKeys, dropped + 1) - dropped - 1); i < others.size(); ++i)
        Remove(
            [&](std::int32_t otherKey, const Binding& other) { return otherKey == others[i].key && isTheSame(other); });

    // Stored only now, since the search above would otherwise have found the new binding among the
    // event's other keys.
    keys[key] = std::move(bindings);
    if (change & KBT_LOCKOUT_CHANGE)
        lockedKeys.push_back(key);
    // The binding already holds if writing the file throws.
    if (save)
        GenerateMappingFile();
    return true;
}

void KeyboardBinding::ClearBinding(std::int32_t eventType, std::int32_t kind, float value)
{
    // Locked keys stay locked; ClearAllBindings is what frees them.
    Remove([test = IsFor(eventType, kind, value)](std::int32_t, const Binding& binding) { return test(binding); });
}

void KeyboardBinding::ClearAllBindings()
{
    keys.Clear();
    lockedKeys.clear();
}

// -- Looking up -------------------------------------------------------------------------------------------------------

std::int32_t KeyboardBinding::GetNumKeys(std::int32_t eventType, std::int32_t kind, float value) const
{
    return static_cast<std::int32_t>(Find(IsFor(eventType, kind, value)).size());
}

std::int32_t KeyboardBinding::FindKey(std::int32_t eventType, std::int32_t kind, float value, std::int32_t n) const
{
    const std::vector<BoundKey> found = Find(IsFor(eventType, kind, value));
    // Here n counts in the table's order, not by age as in FindKeyString.
    return n >= 0 && static_cast<std::size_t>(n) < found.size() ? found[static_cast<std::size_t>(n)].key : -1;
}

bool KeyboardBinding::HasOtherTask(std::int32_t key, std::span<const std::int32_t> eventTypes) const
{
    const std::vector<Binding>* const bound = keys.Find(key);
    // An unbound key has no other task. A key bound to types 5 and 7 has one if the span holds
    // only 5.
    return bound && std::ranges::any_of(*bound, [eventTypes](const Binding& binding) {
               return std::ranges::find(eventTypes, binding.eventType) == eventTypes.end();
           });
}

RKString KeyboardBinding::FindKeyString(std::int32_t eventType, std::int32_t kind, float value, char open,
                                        char separator, char close) const
{
    std::vector<BoundKey> found = Find(IsFor(eventType, kind, value));
    if (found.empty())
        return {};
    std::ranges::stable_sort(found, std::greater(), [](const BoundKey& bound) { return bound.binding.age; });
    // The braces make a string of these two characters; parentheses would take the first as a
    // count.
    RKString text(std::string{open, ' '});
    for (std::size_t i = 0; i < found.size(); ++i) {
        if (i > 0)
            text.Append(std::string{separator, ' '});
        text.Append(g_kInputManager.GetDisplayStringFromUnicode(found[i].key));
    }
    text.Append(std::string{' ', close});
    return text;
}

// -- Firing -----------------------------------------------------------------------------------------------------------

static RKEvent* NewBoundEvent(std::int32_t kind, std::int32_t type, float value, RKObject* source,
                              RKEventHandlerObject* destination)
{
    // Values are stored as floats and converted here: 3.0 goes out as the int 3, and a bool is
    // true for anything but 0. An unknown kind gets an event without a value.
    switch (kind) {
    case KeyboardBinding::GET_INT_EVENT: return NewEvent<RKIntEvent>(type, source, destination, ToInt(value));
    case KeyboardBinding::GET_BOOL_EVENT: return NewEvent<RKBoolEvent>(type, source, destination, value != 0);
    case KeyboardBinding::GET_FLOAT_EVENT: return NewEvent<RKFloatEvent>(type, source, destination, value);
    default: return NewEvent(type, source, destination);
    }
}

bool KeyboardBinding::LaunchEvent(std::int32_t key, std::int32_t state, RKEventHandlerObject* destination,
                                  RKObject* source, bool onlyBoolEvents)
{
    bool consumed = false;
    const ObjRef<RKEventHandlerObject> receiver(destination);
    const std::vector<Binding>* const bound = keys.Find(key);
    for (const Binding& binding : bound ? std::vector(*bound) : std::vector<Binding>()) { // handlers may bind keys
        if (binding.state != state || (onlyBoolEvents && binding.kind != GET_BOOL_EVENT))
            continue;
        const EventRef event = NewBoundEvent(binding.kind, binding.eventType, binding.value, source, receiver);
        g_kEventManager.DispatchEvent(event);
        consumed |= !event->GetDestination();
    }
    const std::int32_t plainKey = GetPlainKey(key);
    // The plain key is tried even when something was consumed, as the call stands before the "or".
    // On a common layout 'A' first fires its own events, then the bool events of 'a', whose plain
    // key is itself, so the recursion ends there.
    return (plainKey != key && LaunchEvent(plainKey, state, receiver, source, true)) || consumed;
}

bool KeyboardBinding::HandleKey(RKEvent* event, RKEventHandlerObject* destination)
{
    auto* key = Cast<RKKeyboardEvent>(event);
    // An event that is already handled fires nothing but still returns true.
    if (key && !key->EventHandled() && LaunchEvent(key->GetUnicode(), key->GetKeyState(), destination))
        key->SetHandled();
    return key && key->EventHandled();
}

// -- Files ------------------------------------------------------------------------------------------------------------

void KeyboardBinding::RebuildMappingFromFile(const char* module)
{
    const std::string name = module ? module : "KeyboardBinding";
    // A compiled module is enough only when a name is given; the player's own needs its source
    // file.
    if (!FileExists("scripts/" + name + ".py") && !(module && FileExists("scripts/" + name + ".pyc")))
        return;
    PyEmbed_ForgetFolders(); // the program may have written it just now
    // The copy includes the locks, the key limit and the age counter, so a script that fails
    // halfway leaves no change in them.
    KeyboardBinding before = *this;
    ClearAllBindings();
    if (PyEmbed_ImportAnew(name) && PyEmbed_CallFunction(name, "Initialize") && keys.GetCount() > 0)
        return;
    *this = std::move(before);
    std::fprintf(stderr, "The script module %s binds no keys or fails, so the keys stay as they were.\n", name.c_str());
}

void KeyboardBinding::GenerateMappingFile() const
{
    // States and kinds index these arrays by number, so the order must follow the enums. Bindings
    // whose number has no name here are left out of the file.
    static constexpr const char* states[] = {"KS_NORMAL", "KS_KEYDOWN", "KS_KEYUP"};
    static constexpr const char* kinds[] = {"GET_EVENT", "GET_INT_EVENT", "GET_BOOL_EVENT", "GET_FLOAT_EVENT"};
    const std::string rule(79, '#');
    ScriptWriter script;
    script.Line(rule);
    script.Line("#\tKeyboardBinding.py\n#\t");
    script.Line("#\tThe player's keys, as the game wrote them. Without this file the default keys hold.");
    script.Line(rule + "\n\n\nimport App\n");
    script.Line("g_pcVersion = " + ScriptWriter::Quote(GAME_VERSION));
    script.Line(rule);
    script.Line("#\tInitialize()\n#\t");
    script.Line("#\tSets up keyboard bindings for use by the game\n#\t");
    script.Line("#\tArgs:\tnone\n#\t");
    script.Line("#\tReturn:\tnone");
    script.Line(rule);
    script.Line("def Initialize():");

    const auto isNamed = [](std::int32_t number, const auto& names) {
        return number >= 0 && number < std::ssize(names);
    };
    std::vector<BoundKey> all =
        Find([&](const Binding& binding) { return isNamed(binding.state, states) && isNamed(binding.kind, kinds); });
    // The oldest first: so they have the same order when they are read.
    std::ranges::sort(all, {}, [](const BoundKey& bound) { return bound.binding.age; });
    // The calls leave out the change flag, so they are read back as KBT_MANY_TO_MANY, and locks
    // are not kept in the file.
    for (const auto& [key, binding] : all)
        script.Line(
            Format("\tApp.g_kKeyboardBinding.BindKey(%d, App.RKKeyboardEvent.%s, %d, App.KeyboardBinding.%s, %s)", key,
                   states[binding.state], binding.eventType, kinds[binding.kind],
                   ScriptWriter::Number(binding.value).c_str()));
    // Python needs a body for the function. Such a file binds no keys, and RebuildMappingFromFile
    // then keeps the map it had.
    if (all.empty())
        script.Line("\tpass");
    script.Line();
    if (!ReplaceFile("scripts/KeyboardBinding.py", script.GetText()))
        throw RKStreamException(RKFileStream::WRITE_ERROR);
}
