#pragma once

#include "framework/ProgramConstants.h"
#include "framework/containers/HashMap.h"

#include <cstdint>
#include <functional>
#include <vector>

// The keyboard layout: translates key presses into characters by tables that the key configuration fills, one for plain
// keys and one for each modifier (Shift, AltGr). It also handles dead keys and auto-repeat.
//
// Keys are told apart by their scan code (KY_*), characters by their code (WC_*). Nothing else is built in: a key that
// a list lacks types character 0 while that list is in force, but for a few keys that always come from the plain list.
class KeyTranslator {
public:
    enum Action : std::int32_t { PRESS = 1, RELEASE, CHARACTER };
    struct Stroke {
        std::int32_t character, data, action;
    };
    using Post = std::function<void(const Stroke&)>;

    explicit KeyTranslator(Post post_) : post(std::move(post_)) { Clear(); }

    // -- Layout -------------------------------------------------------------------------------------------------------

    // The key types this while the modifier key is held; 0: while none is. Of several keys for one character, the one
    // entered last counts as that character's key.
    void Register(std::int32_t character, std::int32_t key, std::int32_t modifier = 0);
    // After the accent's key, `character` becomes `result`.
    void RegisterDeadKey(std::int32_t accent, std::int32_t character, std::int32_t result);
    std::int32_t GetCharacter(std::int32_t key, bool useCurrentList = true) const; // 0: none
    std::int32_t GetKey(std::int32_t character) const;                             // 0: none
    void Clear();                                                                  // forgets all keys and what is held

    // -- Keys; times are seconds of real time -------------------------------------------------------------------------

    // False when nothing can come of it: the keyboard is switched off, or there is no such action.
    bool Translate(std::int32_t key, std::int32_t data, std::int32_t action, float now);
    // In every frame, after the keys.
    void Repeat(float now);
    // While disabled, keys are released but not pressed, and no events are sent.
    void SetEnabled(bool on);
    // Resynchronises the held keys after input was lost.
    void SetHeldKeys(const std::vector<std::int32_t>& keys);
    void ChooseList();

private:
    struct KeyList {
        std::int32_t modifier;
        HashMap<std::int32_t, std::int32_t> characters;
    };
    struct Mapping {
        std::int32_t character, result;
    };
    struct DeadKey {
        std::int32_t accent;
        Mapping mappings[MAX_DEAD_KEY_MAPPINGS];
    };

    bool IsHeld(std::int32_t key) const;
    void Release(std::int32_t key);
    void Combine(std::int32_t key, const Stroke& stroke);
    const DeadKey* FindDeadKey(std::int32_t character) const;

    Post post;
    std::vector<KeyList> lists; // the plain one, then the others by age
    std::size_t current = 0;
    HashMap<std::int32_t, std::int32_t> keys; // of characters
    DeadKey deadKeys[MAX_DEAD_KEYS];

    bool enabled = true;
    std::vector<std::int32_t> held; // left and right Shift count as one key, but each stands here
    struct {
        std::int32_t key, character; // 0: none
        float start, last;
    } repeat;
    struct {
        const DeadKey* deadKey; // null: none waits for its letter
        std::int32_t key, data;
        bool isHeld;
    } accent;
};
