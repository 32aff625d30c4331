#pragma once

#include "engine/objects/NiObject.h"

#include <unordered_map>
#include <vector>

// Maps originals to their copies during one `Clone`.
class NiCloneMap {
public:
    void Set(const NiObject& original, NiObject& copy) { copyOf[&original] = &copy, copies.push_back(&copy); }

    // The copy of an object of the same tree; null when it was not copied.
    NiObject* Find(const NiObject* original) const
    {
        const auto it = copyOf.find(original);
        return it == copyOf.end() ? nullptr : it->second;
    }
    // What a link of the copy points to: the other copy, or the original when it lies outside the tree.
    template <class T> T* Replace(T* original) const
    {
        NiObject* copy = Find(original);
        return copy ? static_cast<T*>(copy) : original;
    }
    // Copies an object once, however many others hold it. One that cannot be copied is shared.
    template <class T> NiPointer<T> Copy(const NiPointer<T>& part)
    {
        if (!part)
            return nullptr;
        if (NiObject* copy = Find(part))
            return static_cast<T*>(copy);
        const NiPointer<NiObject> copy = part->CreateClone(*this);
        return copy ? static_cast<T*>(copy.Get()) : part.Get();
    }

    const std::vector<NiObject*>& GetCopies() const { return copies; }

private:
    std::unordered_map<const NiObject*, NiObject*> copyOf;
    std::vector<NiObject*> copies;
};

// Defines `CreateClone` for a default-constructible class with a `CopyMembers` that calls its base's and copies its own
// members. A class without it is cloned as its nearest base that has it.
#define NI_CREATE_CLONE(Self)                                                                                          \
    NiPointer<NiObject> Self::CreateClone(NiCloneMap& copies) const                                                    \
    {                                                                                                                  \
        const NiPointer<Self> copy = new Self;                                                                         \
        copies.Set(*this, *copy);                                                                                      \
        copy->CopyMembers(*this, copies);                                                                              \
        return copy;                                                                                                   \
    }
