#pragma once

#include "framework/objects/RKObject.h"
#include "framework/streams/RKFileStream.h"

#include <optional>
#include <vector>

// Saves a list of objects that have records of their own: each one stores the ID of the next, and the list's owner
// stores the first, the last and their number. Objects that are not saved are left out.
class SavedChain {
public:
    // Before the objects are saved, and again for the owner's part.
    template <class T> static SavedChain Link(const std::vector<T*>& objects)
    {
        SavedChain chain;
        for (std::size_t i = objects.size(); i-- > 0;) {
            T& object = *objects[i];
            object.storedNext = chain.first;
            if (!object.IsSaved())
                continue;
            chain.first = object.GetObjID();
            if (++chain.count == 1)
                chain.last = chain.first;
        }
        return chain;
    }

    void SaveToStream(RKFileStream& stream) const
    {
        stream.WriteID(first);
        stream.WriteID(last);
        stream.WriteInt(count);
    }
    void LoadFromStream(RKFileStream& stream)
    {
        first = stream.ReadID();
        last = stream.ReadID();
        count = stream.ReadInt();
    }

    // The objects as they were linked; none when one is missing.
    template <class T> std::optional<std::vector<T*>> Find() const
    {
        std::vector<T*> objects;
        for (std::int32_t id = first, left = count; left != 0; --left) {
            T* object = RKObject::GetObjectByID<T>(id);
            if (!object || objects.size() == RKObject::GetObjectCount())
                return {};
            objects.push_back(object);
            id = object->storedNext;
        }
        return objects;
    }

private:
    std::int32_t first = 0, last = 0, count = 0;
};
