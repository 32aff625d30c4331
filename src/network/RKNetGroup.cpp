/*
 * Edits a group's members by net ID, copies the group with its name, and drops members whose
 * player is unknown or disconnected.
 */
#include "network/RKNetGroup.h"

#include "network/RKNetPlayer.h"

void RKNetGroup::AddPlayerToGroup(std::int32_t netID)
{
    members.Insert(std::make_unique<RKGroupPlayer>(RKGroupPlayer{netID}));
}

void RKNetGroup::Validate(const RKPlayerList& players)
{
    // Goes backwards, so that a removal shifts only entries that have been checked.
    for (std::int32_t i = members.GetCount(); i-- > 0;) {
        const RKNetPlayer* player = players.GetPlayer(members.At(i)->m_iNetID);
        if (!player || player->isDisconnected)
            members.RemoveAt(i);
    }
}

std::unique_ptr<RKNetGroup> RKNetGroup::Copy() const
{
    auto copy = std::make_unique<RKNetGroup>();
    copy->SetName(GetName());
    for (std::int32_t i = 0; i < members.GetCount(); ++i)
        copy->AddPlayerToGroup(members.At(i)->m_iNetID);
    return copy;
}
