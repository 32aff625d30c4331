/*
 * Gives scripts the keyboard map: binding keys to events, looking up keys, launching events and
 * reading or writing the mapping file. The table also carries the class's constants, so scripts
 * and program use the same numbers. AddKeyBindings registers the class and links the global map
 * under its own name, read-only.
 */
#include "framework/events/RKEventHandlerObject.h"
#include "script/binding/Bindings.h"
#include "widgets/KeyboardBinding.h"

namespace Bindings {

// Where char is signed, a character above 127 is negative. The cast through unsigned char turns
// -23 into 233, so BindKey gets a key code from 0 to 255.
static bool BindKeyChar(KeyboardBinding& map, char key, std::int32_t state, std::int32_t eventType, std::int32_t kind,
                        float value, std::int32_t change, bool save)
{
    return map.BindKey(static_cast<unsigned char>(key), state, eventType, kind, value, change, save);
}

// Defaults fill parameters from the end: BindKeyChar called without its last three gets value 0,
// change KBT_MANY_TO_MANY and save false.
constexpr ScriptFunction keyboardBindingFunctions[] = {
    method<&KeyboardBinding::BindKey>("BindKey", 0, KeyboardBinding::KBT_MANY_TO_MANY, false),
    method<&BindKeyChar>("BindKeyChar", 0, KeyboardBinding::KBT_MANY_TO_MANY, false),
    method<&KeyboardBinding::GetNumKeys>("GetNumKeys"),
    method<&KeyboardBinding::FindKey>("FindKey", 0),
    method<+[](const KeyboardBinding& map, RKString& text, std::int32_t eventType, std::int32_t kind, float value,
               char open, char separator, char close) {
        // The answer comes back through the text argument, whose former content is replaced. The
        // script method itself returns nothing.
        text = map.FindKeyString(eventType, kind, value, open, separator, close);
    }>("FindKeyString", '(', ',', ')'),
    method<&KeyboardBinding::ClearBinding>("ClearBinding", 0),
    method<&KeyboardBinding::LaunchEvent>("LaunchEvent", nullptr, false),
    method<&KeyboardBinding::RebuildMappingFromFile>("RebuildMappingFromFile", nullptr),
    method<&KeyboardBinding::GenerateMappingFile>("GenerateMappingFile"),
    method<&KeyboardBinding::SetMaxBoundKeys>("SetMaxBoundKeys"),
    {"GET_EVENT", KeyboardBinding::GET_EVENT},
    {"GET_INT_EVENT", KeyboardBinding::GET_INT_EVENT},
    {"GET_BOOL_EVENT", KeyboardBinding::GET_BOOL_EVENT},
    {"GET_FLOAT_EVENT", KeyboardBinding::GET_FLOAT_EVENT},
    {"KBT_MANY_TO_MANY", KeyboardBinding::KBT_MANY_TO_MANY},
    {"KBT_SINGLE_EVENT_TO_KEY", KeyboardBinding::KBT_SINGLE_EVENT_TO_KEY},
    {"KBT_SINGLE_KEY_TO_EVENT", KeyboardBinding::KBT_SINGLE_KEY_TO_EVENT},
    {"KBT_LOCKOUT_CHANGE", KeyboardBinding::KBT_LOCKOUT_CHANGE},
};

void AddKeyBindings()
{
    AddClass(scriptClass<KeyboardBinding>(keyboardBindingFunctions, SINGLETON));
    AddLinkedGlobals({
        linkedReadOnly(g_kKeyboardBinding, "g_kKeyboardBinding"),
    });
}

} // namespace Bindings
