#pragma once

#include "framework/objects/LoadPointerMap.h"

#include <utility>

// A counted pointer to an engine object that a save keeps as a number. After a load it is null until `Resolve`.
template <class T> class SavedPointer : public NiPointer<T> {
public:
    using NiPointer<T>::NiPointer;
    SavedPointer() = default;
    SavedPointer(const NiPointer<T>& other) : NiPointer<T>(other) {}

    std::int32_t GetNumber() const { return LoadPointerMap::NumberOf(this->Get()); }
    void SetStoredNumber(std::int32_t number)
    {
        NiPointer<T>::operator=(nullptr);
        stored = number;
    }
    void Resolve()
    {
        if (const std::int32_t number = std::exchange(stored, 0))
            NiPointer<T>::operator=(NiDynamicCast<T>(LoadPointerMap::Find(number)));
    }

private:
    std::int32_t stored = 0;
};
