#pragma once

#include "world/sets/MemberList.h"

#include <map>

// The members of a set by class. Each is in the list of its own class and of every base that is marked
// KEPT_IN_CLASS_LISTS.
class ClassObjectLists {
public:
    void Add(BaseObjectClass& object);
    void Remove(const BaseObjectClass& object);
    void Strike(const BaseObjectClass& dying); // which no longer knows its own class

    const MemberList& FindClassEntry(std::int32_t type) const; // empty when there is none; it stays where it is
    BaseObjectClass* FindObject(std::int32_t type, std::int32_t id) const { return FindClassEntry(type).Find(id); }
    std::int32_t GetNumObjects(std::int32_t type) const { return FindClassEntry(type).GetCount(); }

private:
    std::map<std::int32_t, MemberList> lists;
};
