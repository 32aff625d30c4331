/*
 * Turns key strokes into characters and posts them. Translate looks up the key in the list in
 * force, updates the held keys and the repeat, and sends the stroke through Combine, which holds
 * back an accent until it can be joined with a letter. ChooseList derives the list in force from
 * `held` and so has to follow a change there. Repeat posts the character of the key pressed last
 * and needs the same clock as Translate.
 */
#include "framework/input/KeyTranslator.h"

#include "framework/CharacterCodes.h"
#include "platform/input/KeyCodes.h"

#include <algorithm>
#include <utility>

namespace key_translator {

constexpr float REPEAT_DELAY = 0.5f, REPEAT_INTERVAL = 0.05f; // seconds

// Held keys are kept without their side, so a list for Shift or Ctrl must be registered under
// KY_SHIFT or KY_CTRL to come into force.
static std::int32_t WithoutSide(std::int32_t key)
{
    switch (key) {
    case KY_RSHIFT: return KY_SHIFT;
    case KY_RCTRL: return KY_CTRL;
    default: return key;
    }
}

// Whatever is held with them, these stay what they are.
static bool IsAlwaysPlain(std::int32_t key)
{
    constexpr std::int32_t plain[] = {KY_BACKSPACE, KY_SPACE, KY_UP, KY_LEFT, KY_RIGHT, KY_DOWN};
    return std::find(std::begin(plain), std::end(plain), key) != std::end(plain);
}

static std::int32_t Find(const HashMap<std::int32_t, std::int32_t>& map, std::int32_t key)
{
    const std::int32_t* value = map.Find(key);
    return value ? *value : 0;
}

} // namespace key_translator

void KeyTranslator::Clear()
{
    // List 0 is the plain one, with modifier 0. It must exist at all times, as GetCharacter and
    // ChooseList rely on it without a check.
    lists.assign(1, {});
    keys.Clear();
    std::fill(std::begin(deadKeys), std::end(deadKeys), DeadKey{});
    current = 0;
    held.clear();
    repeat = {};
    accent = {};
}

void KeyTranslator::Register(std::int32_t character, std::int32_t key, std::int32_t modifier)
{
    auto list = std::find_if(lists.begin(), lists.end(), [=](const KeyList& one) { return one.modifier == modifier; });
    if (list == lists.end())
        list = lists.insert(list, {modifier, {}});
    list->characters[key] = character;
    keys[character] = key;
}

void KeyTranslator::RegisterDeadKey(std::int32_t accentCharacter, std::int32_t character, std::int32_t result)
{
    // Zero marks a free place. A known pair gets the new result; when no place is left, nothing is
    // stored.
    for (DeadKey& deadKey : deadKeys) {
        if (deadKey.accent && deadKey.accent != accentCharacter)
            continue;
        for (Mapping& mapping : deadKey.mappings) {
            if (mapping.character && mapping.character != character)
                continue;
            deadKey.accent = accentCharacter;
            mapping = {character, result};
            return;
        }
    }
}

std::int32_t KeyTranslator::GetCharacter(std::int32_t key, bool useCurrentList) const
{
    return key_translator::Find(lists[useCurrentList ? current : 0].characters, key);
}

std::int32_t KeyTranslator::GetKey(std::int32_t character) const { return key_translator::Find(keys, character); }

bool KeyTranslator::IsHeld(std::int32_t key) const { return std::find(held.begin(), held.end(), key) != held.end(); }

void KeyTranslator::ChooseList()
{
    // The list registered first wins: if Shift's came before AltGr's, it is in force while both
    // are held.
    const auto list =
        std::find_if(lists.begin() + 1, lists.end(), [this](const KeyList& one) { return IsHeld(one.modifier); });
    current = list == lists.end() ? 0 : static_cast<std::size_t>(list - lists.begin());
}

void KeyTranslator::SetHeldKeys(const std::vector<std::int32_t>& down)
{
    held.clear();
    std::transform(down.begin(), down.end(), std::back_inserter(held), key_translator::WithoutSide);
    ChooseList();
    if (!IsHeld(repeat.key))
        repeat = {};
    // If the accent's release was lost, it counts as let go here and waits for its letter.
    accent.isHeld = accent.isHeld && IsHeld(accent.key);
}

void KeyTranslator::SetEnabled(bool on)
{
    enabled = on;
    if (!on)
        repeat = {};
}

void KeyTranslator::Release(std::int32_t key)
{
    // Removes one entry: with both Shift keys down, letting go of one leaves the other and its
    // list in force.
    if (const auto place = std::find(held.begin(), held.end(), key); place != held.end())
        held.erase(place);
    ChooseList();
    if (repeat.key == key)
        repeat = {};
}

bool KeyTranslator::Translate(std::int32_t key, std::int32_t data, std::int32_t action, float now)
{
    key = key_translator::WithoutSide(key);
    if (!enabled) {
        // Releases are still followed, or a key let go while disabled would count as held later.
        if (action == RELEASE) {
            Release(key);
            accent.isHeld = accent.isHeld && accent.key != key;
        }
        return false;
    }
    // The list is that of the keys held before: Shift's own press comes from the plain one.
    const std::int32_t character = GetCharacter(key, !key_translator::IsAlwaysPlain(key));
    switch (action) {
    case PRESS:
        held.push_back(key);
        ChooseList();
        repeat = {key, character, now, 0};
        break;
    case RELEASE: Release(key); break;
    case CHARACTER: break;
    default: return false;
    }
    Combine(key, {character, data, action});
    return true;
}

const KeyTranslator::DeadKey* KeyTranslator::FindDeadKey(std::int32_t character) const
{
    for (const DeadKey& deadKey : deadKeys)
        if (deadKey.accent && deadKey.accent == character)
            return &deadKey;
    return nullptr;
}

// An accent's own strokes are swallowed. It is known by its key: when Shift is let go first, the release arrives as
// another character.
void KeyTranslator::Combine(std::int32_t key, const Stroke& stroke)
{
    // An accent goes through three states: none, its key held, waiting for a letter. A letter
    // counts only after the accent's key is let go; strokes of other keys before that pass
    // unchanged.
    if (!accent.deadKey) {
        const DeadKey* deadKey = stroke.action == RELEASE ? nullptr : FindDeadKey(stroke.character);
        if (!deadKey)
            return post(stroke);
        accent = {deadKey, key, stroke.data, true};
        return;
    }
    if (accent.isHeld) {
        if (key != accent.key)
            return post(stroke);
        if (stroke.action == CHARACTER)
            accent.data = stroke.data;
        accent.isHeld = stroke.action != RELEASE;
        return;
    }
    // Modifiers pass without using up the accent, so that it can still meet a letter typed with
    // Shift.
    const bool isModifier = stroke.character >= WC_SHIFT && stroke.character <= WC_ALTGR;
    if (stroke.action != CHARACTER || isModifier)
        return post(stroke);
    // The accent is cleared before posting. A letter with a mapping gives one character, one
    // without gives the accent and then itself.
    const DeadKey& deadKey = *std::exchange(accent.deadKey, nullptr);
    for (const Mapping& mapping : deadKey.mappings)
        if (mapping.character && mapping.character == stroke.character)
            return post({mapping.result, stroke.data, CHARACTER});
    post({deadKey.accent, accent.data, CHARACTER});
    post(stroke);
}

void KeyTranslator::Repeat(float now)
{
    if (!repeat.character)
        return;
    // Pressed at 10 seconds, with a call at 10.48, the key repeats from 10.53 on. A late call
    // posts one character and does not make up for missed ones.
    if (now < repeat.start + key_translator::REPEAT_DELAY) {
        repeat.last = now;
    } else if (now >= repeat.last + key_translator::REPEAT_INTERVAL) {
        repeat.last = now;
        post({repeat.character, 0, CHARACTER});
    }
}
