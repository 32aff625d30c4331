/*
 * Links objects and save numbers in both directions: NumberOf leads from object to number, Find
 * from number to object. Both sides share one static table that Place fills, so Clear has to run
 * between uses, or old numbers would mix with new ones.
 */
#include "framework/objects/LoadPointerMap.h"

#include "engine/objects/FlatTable.h"

namespace {

struct SaveNumbers {
    FlatTable<std::int32_t> byObject;
    std::vector<NiPointer<NiObject>> byNumber; // number 1 first; held, so that no address comes back as another thing

    void Place(std::int32_t number, NiObject* object)
    {
        // Number 1 has index 0. Numbers may come in any order: with two entries, number 5 grows
        // the list to five and leaves 3 and 4 null.
        const auto index = static_cast<std::size_t>(number - 1);
        if (index >= byNumber.size())
            byNumber.resize(index + 1);
        byNumber[index] = object;
        byObject.Set(reinterpret_cast<std::uintptr_t>(object), number);
    }
};

} // namespace

static SaveNumbers saveNumbers;

std::int32_t LoadPointerMap::NumberOf(const NiObject* object)
{
    if (!object)
        return 0;
    if (const std::int32_t* number = saveNumbers.byObject.Find(reinterpret_cast<std::uintptr_t>(object)))
        return *number;
    const auto number = static_cast<std::int32_t>(saveNumbers.byNumber.size() + 1);
    saveNumbers.Place(number, const_cast<NiObject*>(object));
    return number;
}

void LoadPointerMap::Set(std::int32_t number, NiObject* object)
{
    // A number from a damaged file must not become the size of a table.
    constexpr std::int32_t largest = 1 << 22;
    if (number > 0 && number <= largest && object)
        saveNumbers.Place(number, object);
}

NiObject* LoadPointerMap::Find(std::int32_t number)
{
    const auto index = static_cast<std::size_t>(number) - 1;
    // For 0 the index has wrapped round; the test of `number` rejects it.
    return number > 0 && index < saveNumbers.byNumber.size() ? saveNumbers.byNumber[index].Get() : nullptr;
}

void LoadPointerMap::Clear() { saveNumbers = {}; }
