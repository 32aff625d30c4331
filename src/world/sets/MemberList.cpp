/*
 * Keeps the members sorted by ID, so that lookups are binary searches, and corrects the cursor of
 * each running walk before the vector changes.
 */
#include "world/sets/MemberList.h"

#include "world/objects/BaseObjectClass.h"

#include <algorithm>

MemberList::Place MemberList::LowerBound(std::int32_t id) const
{
    return std::lower_bound(members.begin(), members.end(), id, [](const BaseObjectClass* member, std::int32_t wanted) {
        return member->GetObjID() < wanted;
    });
}

// Must run before the insert or erase, which invalidates the place. A cursor at 3 becomes 2 when
// index 1 goes; one equal to the index stays, so it meets the newcomer or the successor that
// slides in. For -1 the cast wraps, and the unsigned sum still subtracts.
void MemberList::ShiftWalks(Place place, int by)
{
    const auto index = static_cast<std::size_t>(place - members.begin());
    for (std::size_t& next : walks)
        if (index < next)
            next += static_cast<std::size_t>(by);
}

void MemberList::Add(BaseObjectClass& member)
{
    const auto isBefore = [](std::int32_t id, const BaseObjectClass* other) { return id < other->GetObjID(); };
    const Place place = std::upper_bound(members.begin(), members.end(), member.GetObjID(), isBefore);
    ShiftWalks(place, 1);
    members.insert(place, &member);
}

bool MemberList::Remove(const BaseObjectClass& member)
{
    Place place = LowerBound(member.GetObjID());
    if (place == members.end() || *place != &member) // it shares its ID, or got another one in here
        place = std::find(members.begin(), members.end(), &member);
    if (place == members.end())
        return false;
    ShiftWalks(place, -1);
    members.erase(place);
    return true;
}

BaseObjectClass* MemberList::Find(std::int32_t id) const
{
    const Place place = LowerBound(id);
    // The lower bound may have a higher ID, hence the second test.
    return place != members.end() && (*place)->GetObjID() == id ? *place : nullptr;
}

int MemberList::IndexOf(const BaseObjectClass* member) const
{
    const Place place = member ? LowerBound(member->GetObjID()) : members.end();
    return place != members.end() && *place == member ? static_cast<int>(place - members.begin()) : -1;
}
