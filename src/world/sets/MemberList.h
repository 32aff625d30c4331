#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

class BaseObjectClass;

// A non-owning list of objects by rising ID. It may change during an iteration: removed objects are skipped, and those
// added ahead of the cursor are still visited.
class MemberList {
public:
    // Walks may be nested; each ends before its list does.
    class Walk {
    public:
        explicit Walk(const MemberList& list_) : list(list_), number(list_.walks.size()) { list.walks.push_back(0); }
        ~Walk() { list.walks.pop_back(); }
        Walk(const Walk&) = delete;
        Walk& operator=(const Walk&) = delete;

        BaseObjectClass* Next()
        {
            std::size_t& next = list.walks[number];
            return next < list.members.size() ? list.members[next++] : nullptr;
        }

    private:
        const MemberList& list;
        const std::size_t number;
    };

    void Add(BaseObjectClass& member);          // behind those of the same ID
    bool Remove(const BaseObjectClass& member); // false when it was not in here

    BaseObjectClass* Find(std::int32_t id) const;
    int IndexOf(const BaseObjectClass* member) const; // -1 when it is not in here
    int GetCount() const { return static_cast<int>(members.size()); }
    BaseObjectClass* At(int index) const // null outside
    {
        return index >= 0 && index < GetCount() ? members[static_cast<std::size_t>(index)] : nullptr;
    }
    BaseObjectClass* First() const { return At(0); }
    BaseObjectClass* Last() const { return At(GetCount() - 1); }

    // For loops that change nothing.
    auto begin() const { return members.begin(); }
    auto end() const { return members.end(); }

private:
    using Place = std::vector<BaseObjectClass*>::const_iterator;
    Place LowerBound(std::int32_t id) const;
    void ShiftWalks(Place place, int by);

    std::vector<BaseObjectClass*> members;
    mutable std::vector<std::size_t> walks; // the next member of each one that runs
};

// The same list, of which one knows that all are Ts:
//
//   for (ShipClass* ship : set.GetClassObjects<ShipClass>())                  // changes nothing
//   for (MembersOf<ShipClass>::Walk walk(list); ShipClass* ship = walk.Next();)   // may run scripts, add and delete
template <class T> class MembersOf {
public:
    explicit MembersOf(const MemberList& list_) : list(&list_) {}

    struct Iterator {
        decltype(std::declval<const MemberList&>().begin()) at;
        T* operator*() const { return static_cast<T*>(*at); }
        Iterator& operator++()
        {
            ++at;
            return *this;
        }
        bool operator==(const Iterator&) const = default;
    };
    Iterator begin() const { return {list->begin()}; }
    Iterator end() const { return {list->end()}; }

    std::int32_t GetCount() const { return list->GetCount(); }
    T* First() const { return static_cast<T*>(list->First()); }
    T* Find(std::int32_t id) const { return static_cast<T*>(list->Find(id)); }

    class Walk {
    public:
        explicit Walk(const MembersOf& members) : walk(*members.list) {}
        T* Next() { return static_cast<T*>(walk.Next()); }

    private:
        MemberList::Walk walk;
    };

private:
    const MemberList* list;
};
