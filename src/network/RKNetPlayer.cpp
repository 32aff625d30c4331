/*
 * Cleans player names, counts traffic, and searches and re-sorts the player records. SetName
 * stores only what ToPlayerName leaves of a name. Traffic collects in pending counts, which
 * UpdateStatistics moves to the totals second by second. The list is sorted by net ID, so a search
 * by address or by record has to walk through it.
 */
#include "network/RKNetPlayer.h"

#include "platform/Clock.h"

#include <algorithm>

RKString ToShownName(const RKString& text)
{
    constexpr char16_t softHyphen = 0xAD;

    std::u16string name;
    bool isGap = false;
    for (const char16_t c : text.GetText()) {
        // Space and no-break space (0xA0) count as gaps. A run of gaps becomes one space, and none
        // is kept at either end: "  A \t B " gives "A B".
        const bool isShown = (c > 0x20 && c < 0x7F) || (c > 0xA0 && c < 0x100 && c != softHyphen);
        if (isShown && isGap && !name.empty())
            name += u' ';
        if (isShown)
            name += c;
        isGap = !isShown;
    }
    return RKString(name);
}

RKString ToPlayerName(const RKString& text)
{
    const std::u16string name = ToShownName(text).GetText().substr(0, LONGEST_NAME);
    // The cut can leave a space at the end. For an empty name the search gives npos, and npos + 1
    // is 0, so it stays empty.
    return RKString(name.substr(0, name.find_last_not_of(u' ') + 1));
}

// lastSendTime copies lastReceiveTime, which must therefore stay declared before it.
RKNetPlayer::RKNetPlayer() : lastReceiveTime(Clock::Seconds()), lastSendTime(lastReceiveTime) {}

void RKNetPlayer::SetName(const RKString& newName)
{
    if (const RKString shown = ToPlayerName(newName); shown.GetLength() > 0)
        name = shown;
}

void RKNetPlayer::Traffic::Add(std::size_t bytes, std::int32_t headerSize)
{
    pending += static_cast<double>(bytes);
    pendingWithHeader += static_cast<double>(bytes) + headerSize;
}

void RKNetPlayer::Traffic::Sample(double share)
{
    const auto part = [share](double& bytes) {
        const double moved = static_cast<double>(static_cast<std::int64_t>(bytes * share));
        bytes = static_cast<double>(static_cast<std::int64_t>(bytes * (1 - share)));
        return moved;
    };
    total += part(pending);
    const double withHeader = part(pendingWithHeader);
    totalWithHeader += withHeader;
    perSecond = static_cast<std::int32_t>(withHeader);
}

// Spreads what came since the last sample over the seconds that have passed.
void RKNetPlayer::UpdateStatistics(double now)
{
    // The first call only starts the clock; bytes counted until then wait for a later sample.
    if (sampleTime == 0)
        sampleTime = now;
    for (; now - sampleTime >= 1; sampleTime += 1, ++samples) {
        // Two seconds after the last sample, 1000 pending bytes are moved as 1/2 of 1000, then 1/1
        // of the remaining 500. The loop's condition keeps the share at 1 or less.
        const double share = 1 / (now - sampleTime);
        sent.Sample(share);
        received.Sample(share);
    }
}

// -- The list ---------------------------------------------------------------------------------------------------------

std::int32_t RKPlayerList::IndexOf(const RKNetPlayer& player) const
{
    for (std::int32_t i = 0; i < GetNumPlayers(); ++i)
        if (players.At(i) == &player)
            return i;
    return decltype(players)::NOT_FOUND;
}

RKNetPlayer* RKPlayerList::GetPlayerFromAddress(std::uint32_t address) const
{
    for (std::int32_t i = 0; i < GetNumPlayers(); ++i)
        if (players.At(i)->GetNetAddress() == address)
            return players.At(i);
    return nullptr;
}

std::vector<RKNetPlayer*> RKPlayerList::GetPlayerList() const
{
    // The pointers are copied, so the list may change while the caller walks through them, but it
    // still owns the records.
    std::vector<RKNetPlayer*> all;
    for (std::int32_t i = 0; i < GetNumPlayers(); ++i)
        all.push_back(players.At(i));
    return all;
}

void RKPlayerList::DeletePlayerByAddress(std::uint32_t address)
{
    if (const RKNetPlayer* player = GetPlayerFromAddress(address))
        DeletePlayer(*player);
}

bool RKPlayerList::ChangePlayerNetID(std::uint32_t address, std::int32_t netID)
{
    const RKNetPlayer* player = GetPlayerFromAddress(address);
    if (player)
        ChangePlayerNetID(*player, netID);
    return player;
}

void RKPlayerList::ChangePlayerNetID(const RKNetPlayer& player, std::int32_t netID)
{
    // The ID is the sort key, so the record leaves the list while it changes. The player must be
    // in this list; indexes of others may shift.
    std::unique_ptr<RKNetPlayer> record = players.RemoveAt(IndexOf(player));
    record->SetNetID(netID);
    players.Insert(std::move(record));
}
