#pragma once

#include "engine/objects/NiRTTI.h"
#include "framework/containers/HashMap.h"
#include "framework/texts/RKString.h"

#include <vector>

class RKEvent;
class RKEventHandlerObject;
class RKObject;

// The key map: which key fires which game event. Content binds the default keys in `DefaultKeyboardBinding`. The
// player's changes are written as a module of the same form, `scripts/KeyboardBinding.py`, which replaces them at the
// next start.
//
// An event is identified by its type, kind and value, and keeps the keys that were bound to it last. A key may have
// several events, the newest first, each fired on key down, key up or typing.
class KeyboardBinding {
public:
    static constexpr NiRTTI ms_RTTI{"KeyboardBinding", nullptr};

    enum Kind : std::int32_t { GET_EVENT, GET_INT_EVENT, GET_BOOL_EVENT, GET_FLOAT_EVENT }; // what the event carries
    enum Change : std::int32_t {
        KBT_MANY_TO_MANY = 1,
        KBT_SINGLE_EVENT_TO_KEY = 2, // the key loses its other events
        KBT_SINGLE_KEY_TO_EVENT = 4, // the event loses its other keys
        KBT_LOCKOUT_CHANGE = 8       // the key cannot be bound again
    };

    // Keys are WC_*, states RKKeyboardEvent::KS_*. False for a locked key. `save` writes the file.
    bool BindKey(std::int32_t key, std::int32_t state, std::int32_t eventType, std::int32_t kind, float value = 0,
                 std::int32_t change = KBT_MANY_TO_MANY, bool save = false);
    void ClearBinding(std::int32_t eventType, std::int32_t kind, float value = 0);
    void ClearAllBindings();                                      // and unlocks all keys
    void SetMaxBoundKeys(std::int32_t count) { maxKeys = count; } // of one event; from the next binding on

    // What is bound to an event, whatever the key's state.
    std::int32_t GetNumKeys(std::int32_t eventType, std::int32_t kind, float value) const;
    std::int32_t FindKey(std::int32_t eventType, std::int32_t kind, float value, std::int32_t n = 0) const; // or -1
    // For display, the newest first: "( F3, F2 )". Empty if there is no key.
    RKString FindKeyString(std::int32_t eventType, std::int32_t kind, float value, char open = '(',
                           char separator = ',', char close = ')') const;

    // Dispatches the key's events at once. True if one of them was consumed, which its handler signals by clearing the
    // destination.
    bool LaunchEvent(std::int32_t key, std::int32_t state, RKEventHandlerObject* destination,
                     RKObject* source = nullptr, bool onlyBoolEvents = false);
    // The same for a keyboard event, which is marked handled when the key did something. Returns whether it is handled.
    bool HandleKey(RKEvent* event, RKEventHandlerObject* destination);

    // Runs `Initialize` of a script module over an empty map; without a name, of the player's own. When there is no
    // such module, or when it fails or leaves the map empty, the map stays as it is.
    void RebuildMappingFromFile(const char* module = nullptr);
    void GenerateMappingFile() const; // throws RKStreamException

private:
    struct Binding {
        std::int32_t kind, eventType, state;
        float value;
        std::uint32_t age; // counts up: the newest binding has the largest

        bool SaysTheSameAs(const Binding& other) const
        {
            return kind == other.kind && eventType == other.eventType && state == other.state && value == other.value;
        }
    };
    struct BoundKey {
        std::int32_t key;
        Binding binding;
    };

    template <class Test> std::vector<BoundKey> Find(Test test) const; // in the table's order
    template <class Test> void Remove(Test test);
    auto IsFor(std::int32_t eventType, std::int32_t kind, float value) const;

    HashMap<std::int32_t, std::vector<Binding>> keys; // none has an empty list
    std::vector<std::int32_t> lockedKeys;
    std::int32_t maxKeys = 2;
    std::uint32_t lastAge = 0;
};

extern KeyboardBinding g_kKeyboardBinding;
