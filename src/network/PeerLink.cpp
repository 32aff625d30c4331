/*
 * Carries messages to and from one peer over datagrams that may be lost, doubled or reordered.
 * Queue numbers messages and breaks them up, and Build fills a datagram with acknowledgements, at
 * most one resend and new messages. Receive ends what the peer has acknowledged and files what has
 * come, and TakeNextMessage hands it out. System messages and other guaranteed ones have a `Range`
 * each, with sequence numbers and windows of their own. The timer queues hold keys instead of
 * messages, so an entry whose message is gone is simply passed over.
 */
#include "network/PeerLink.h"

#include <algorithm>
#include <utility>

namespace peer_link {

// The first three go out even if the datagram holds nothing else. The other six only travel with
// something else, or when the link is ending.
constexpr int ACKS_ALONE = 3, ACKS_IN_ALL = 9; // how often one is sent
constexpr double ACK_WAIT = 0.6666;            // seconds between them
constexpr std::size_t MOST_NEW_ACKS = 4096, MOST_SENT_ACKS = 16384, MOST_OLD_ACKS = 1024;
constexpr std::size_t MOST_MESSAGES = 255; // in a datagram

// What a peer can make this machine keep until earlier messages have come: bytes, and states that are not guaranteed.
constexpr std::size_t MOST_MEMORY = 6 << 20, MOST_UNGUARANTEED = 4000;
constexpr std::size_t MESSAGE_OVERHEAD = 256; // bytes of memory beside the data

// What a system message takes of the message limit. An honest peer sends few, and each becomes an event at once, also
// while the game stands still.
constexpr double SYSTEM_COST = 20;

// A key identifies a reliable message or fragment: sequence number, fragment index and two flag bits.
constexpr std::uint32_t MULTI_PART = 1u << 24, SYSTEM = 1u << 25, ANY = 1u << 26;
static constexpr std::uint32_t Key(std::uint16_t number, std::uint8_t part, bool isMultiPart, bool isSystem)
{
    // Fragment 2 of message 5 gives 0x05020005. ANY keeps the key of message 0 from being 0, which
    // TakeAck returns for "none".
    return ANY | number | (isMultiPart ? MULTI_PART | static_cast<std::uint32_t>(part) << 16 : 0) |
           (isSystem ? SYSTEM : 0);
}
static std::uint16_t NumberOf(std::uint32_t key) { return static_cast<std::uint16_t>(key); }
static std::uint8_t PartOf(std::uint32_t key) { return static_cast<std::uint8_t>(key >> 16); }

// Most messages are acknowledgements, so no object is created for them. Returns the acknowledged key, or 0 if another
// kind of message is next.
static std::uint32_t TakeAck(std::span<const std::uint8_t>& bytes)
{
    if (bytes.size() < 4 || bytes[0] != RKMESSAGE_ACKNOWLEDGE)
        return 0;
    // Byte 3 holds the flags, and a fifth byte with the fragment index follows only if the first
    // flag is set. The number has its low byte first: 2C 01 is 300.
    const bool isMultiPart = bytes[3] & 1, isSystem = bytes[3] & 2;
    const std::size_t size = isMultiPart ? 5 : 4;
    if (size > bytes.size())
        return 0;
    const auto number = static_cast<std::uint16_t>(bytes[1] | bytes[2] << 8);
    const std::uint8_t part = isMultiPart ? bytes[4] : std::uint8_t{0};
    bytes = bytes.subspan(size);
    return Key(number, part, isMultiPart, isSystem);
}

// How far one sequence number is ahead of another, with wrap-around.
static int Difference(std::uint16_t number, std::uint16_t from) { return static_cast<std::int16_t>(number - from); }

// A connect request is a link's first message. A client that is refused sends its disconnect next.
static bool IsHandshake(const RKMessage& message)
{
    if (!message.isGuaranteed || message.isMultiPart)
        return false;
    return message.GetType() == RKMESSAGE_CONNECT
               ? message.sequenceNumber == 0
               : message.GetType() == RKMESSAGE_DISCONNECT && message.sequenceNumber <= 1;
}

} // namespace peer_link

// -- Sending ----------------------------------------------------------------------------------------------------------

class PeerLink::Writer {
public:
    explicit Writer(std::span<std::uint8_t> datagram_) : datagram(datagram_) {}

    bool IsFull() const { return count == peer_link::MOST_MESSAGES; }
    bool IsEmpty() const { return count == 0; }
    bool Add(const RKMessage& message)
    {
        return !IsFull() && Take(static_cast<std::size_t>(message.Serialize(datagram.subspan(size))));
    }
    bool AddAck(std::uint32_t key)
    {
        // One object serves for all of them, as they are so frequent.
        static RKAckMessage ack;
        ack.sequenceNumber = peer_link::NumberOf(key);
        ack.part = peer_link::PartOf(key);
        ack.isMultiPart = key & peer_link::MULTI_PART;
        // In an acknowledgement, `reason` tells whether a system message is meant.
        ack.reason = (key & peer_link::SYSTEM) != 0;
        return Add(ack);
    }
    std::size_t Finish()
    {
        // The first byte was left free for the count, which is why `size` starts at 1 and a
        // datagram holds no more than 255 messages. An empty one has size 0.
        datagram[0] = static_cast<std::uint8_t>(count);
        return count ? size : 0;
    }

private:
    bool Take(std::size_t written)
    {
        // Zero bytes mean that the message did not fit. Size and count then stay as they were, and
        // a smaller message can still be added.
        size += written;
        count += written > 0;
        return written > 0;
    }

    std::span<std::uint8_t> datagram;
    std::size_t size = 1, count = 0;
};

std::uint32_t PeerLink::KeyOf(const RKMessage& message)
{
    return peer_link::Key(message.sequenceNumber, message.part, message.isMultiPart, message.IsSystem());
}

std::unique_ptr<RKMessage>& PeerLink::Parts::At(std::size_t part)
{
    // Fragment 0 has its own place, so a whole message needs no vector. Fragment 3 is `others[2]`,
    // and asking for it makes the vector grow to three. Callers that must not grow it check the
    // size first.
    if (part == 0)
        return first;
    if (part > others.size())
        others.resize(part);
    return others[part - 1];
}

std::int32_t PeerLink::Queue(std::unique_ptr<RKMessage> message, std::int32_t datagramSize)
{
    auto parts = RKMessage::BreakUp(message, datagramSize - PART_MARGIN);
    if (parts.empty() || parts[0]->GetBufferSpaceRequired() > datagramSize - PART_MARGIN)
        return RKNETWORK_ERROR;
    // Each fragment counts as a pending send, so a large message can be refused where a small one
    // is still taken.
    if (sends.size() + parts.size() >= MAX_SENDS_PENDING)
        return RKNETWORK_ERROR_TOO_MANY_SENDS_PENDING;
    std::uint16_t number = 0;
    if (parts[0]->isGuaranteed) {
        Range& range = RangeOf(*parts[0]);
        // The next number follows those still held and wraps around: with 65534 the oldest of
        // three, it is 1.
        number = static_cast<std::uint16_t>(range.oldestSent + range.sent.size());
        // The place is reserved now, before anything is sent. `open` counts the fragments that are
        // not yet acknowledged or given up.
        range.sent.emplace_back().open = static_cast<std::int32_t>(parts.size());
    }
    for (auto& part : parts) {
        part->sequenceNumber = number;
        // The fragments of an urgent message end up in reverse order, which does no harm: the
        // receiver places them by index.
        if (part->isHighPriority)
            sends.push_front(std::move(part));
        else
            sends.push_back(std::move(part));
    }
    return RKNETWORK_OKAY;
}

void PeerLink::Challenge(std::uint32_t random, const PeerLink& present)
{
    // The challenge is a lone fragment with an index from 1 to 255, so it never forms a message.
    // Its number lies before the oldest one that `present` still holds: with 100 there and a
    // remainder of 3 it is 96. To the peer it looks like a late duplicate, to be acknowledged but
    // not delivered. Only an acknowledgement with the same number and index ends the challenge in
    // Receive.
    challenge = std::make_unique<RKMessage>();
    challenge->isGuaranteed = challenge->isMultiPart = true;
    challenge->part = static_cast<std::uint8_t>(1 + random % 255);
    challenge->sequenceNumber = static_cast<std::uint16_t>(present.data.oldestSent - 1 -
                                                           static_cast<int>(random >> 16) % MAX_SEQUENCE_DIFFERENCE);
}

std::size_t PeerLink::Build(std::span<std::uint8_t> datagram, double now, bool isEnding)
{
    Writer writer(datagram);
    // Receive sets the flag when a message comes during a challenge, so the challenge goes out in
    // answer to traffic, at most once in a datagram.
    if (std::exchange(isChallengeDue, false) && IsChallenged())
        writer.Add(*challenge);
    // Acknowledgements go before messages, since the peer resends what it believes lost. If the
    // new ones already fill the datagram, the repeated ones wait.
    if (SendAcks(newAcks, writer, now))
        SendAcks(sentAcks, writer, now);
    SendOneAgain(writer, now);
    SendNew(writer, now);
    if (!writer.IsEmpty() || isEnding)
        SendAcks(oldAcks, writer, now);
    return writer.Finish();
}

// False when the datagram is full.
bool PeerLink::SendAcks(std::deque<AckDue>& lane, Writer& writer, double now)
{
    using namespace peer_link;
    // The front is due first, because entries are added with the current time or a fixed wait
    // after it. One put back into the same lane is not due yet, so the loop ends.
    while (!lane.empty() && lane.front().due < now) {
        const AckDue due = lane.front();
        const Ack* ack = acks.Find(due.key);
        // Another round means that the message has come again and has a newer entry. This one is
        // then dropped unsent.
        if (ack && ack->round == due.round) {
            // The entry stays at the front for the next datagram.
            if (!writer.AddAck(due.key))
                return false;
            const int sent = ack->sends + 1;
            // After the first and second sending it goes to `sentAcks`, after the third to eighth
            // to `oldAcks`, and after the ninth it is forgotten.
            if (sent == ACKS_IN_ALL) {
                acks.Remove(due.key);
            } else {
                acks.Set(due.key, {sent, due.round});
                (sent < ACKS_ALONE ? sentAcks : oldAcks).push_back({now + ACK_WAIT, due.key, due.round});
            }
        }
        lane.pop_front();
    }
    DropOldAcks(sentAcks, MOST_SENT_ACKS);
    DropOldAcks(oldAcks, MOST_OLD_ACKS);
    return true;
}

// If one was lost all the same, the message comes again and gets a new one.
void PeerLink::DropOldAcks(std::deque<AckDue>& lane, std::size_t most)
{
    for (; lane.size() > most; lane.pop_front()) {
        const Ack* ack = acks.Find(lane.front().key);
        // The record is removed only if it belongs to this entry. Otherwise a newer round would
        // lose its acknowledgement.
        if (ack && ack->round == lane.front().round)
            acks.Remove(lane.front().key);
    }
}

// Resends the oldest message whose resend timer has expired.
void PeerLink::SendOneAgain(Writer& writer, double now)
{
    // Timers that have run out collect in `ready` and wait there for their turn, as only one
    // message is resent in a datagram.
    for (; !waiting.empty() && waiting.top().due < now; waiting.pop())
        ready.push(waiting.top());
    for (; !ready.empty(); ready.pop()) {
        Resend resend = ready.top();
        std::unique_ptr<RKMessage>* const place = FindSent(resend.key);
        // It has been acknowledged or given up since the timer was set.
        if (!place)
            continue;
        RKMessage& message = **place;
        // Without room the entry stays in `ready` for the next datagram.
        if (!writer.Add(message))
            return;
        ready.pop();
        // The message has just gone out one last time. EndSent destroys it, so `message` must not
        // be used after that, and no new timer is set.
        if (now - message.firstSendTime > sendTimeout) {
            EndSent(resend.key);
            return;
        }
        message.timeStamp = now;
        message.SetNumRetries(message.GetNumRetries() + 1);
        resend.due = now + message.backoffTime;
        waiting.push(resend);
        return;
    }
}

bool PeerLink::HasUnguaranteedToSend() const
{
    return std::ranges::any_of(sends,
                               [](const auto& message) { return !message->isGuaranteed && !message->IsSystem(); });
}

void PeerLink::SendNew(Writer& writer, double now)
{
    bool hasLoner = false;
    for (std::size_t i = 0; i < sends.size();) {
        const RKMessage& message = *sends[i];
        // The receiver drops what lies beyond its window. Behind an ordinary message, all others do too.
        const auto ahead = static_cast<std::uint16_t>(message.sequenceNumber - RangeOf(message).oldestSent);
        // The distance is right across the wrap: with 65530 the oldest, number 4 is 10 ahead.
        // Messages that are not guaranteed carry no real number, so it does not count for them.
        const bool isTooFarAhead = message.isGuaranteed && ahead >= MAX_SEQUENCE_DIFFERENCE;
        if (isTooFarAhead && !message.isHighPriority)
            return;
        // At most one message that is not `isAggregate` goes into a datagram. Those passed over
        // keep their place and are tried again in the next one.
        if (isTooFarAhead || (!message.isAggregate && hasLoner)) {
            ++i;
            continue;
        }
        if (!writer.Add(message))
            return;
        hasLoner |= !message.isAggregate;
        std::unique_ptr<RKMessage> sent = std::move(sends[i]);
        if (i == 0)
            sends.pop_front();
        else
            sends.erase(sends.begin() + static_cast<std::ptrdiff_t>(i));
        // Guaranteed messages are kept for resending. Others are destroyed here.
        if (sent->isGuaranteed)
            MarkSent(std::move(sent), now);
    }
}

void PeerLink::MarkSent(std::unique_ptr<RKMessage> message, double now)
{
    // Key, time and index are taken first, because the message is moved away below.
    const std::uint32_t key = KeyOf(*message);
    Range& range = RangeOf(*message);
    message->timeStamp = message->firstSendTime = now;
    message->SetNumRetries(0);
    const double due = now + message->backoffTime;
    const auto index = static_cast<std::uint16_t>(message->sequenceNumber - range.oldestSent);
    range.sent[index].At(message->part) = std::move(message);
    // Without a timeout nothing is resent, and the message counts as done once it is sent.
    if (sendTimeout > 0)
        waiting.push({due, orders++, key});
    else
        EndSent(key);
}

std::unique_ptr<RKMessage>* PeerLink::FindSent(std::uint32_t key)
{
    Range& range = key & peer_link::SYSTEM ? system : data;
    // A number before the oldest wraps to a large index and is rejected below: 99 with 100 the
    // oldest gives 65535.
    const auto index = static_cast<std::uint16_t>(peer_link::NumberOf(key) - range.oldestSent);
    if (index >= range.sent.size())
        return nullptr;
    Parts& parts = range.sent[index];
    const std::size_t part = peer_link::PartOf(key);
    // The size is checked first because At would enlarge the vector. Comparing the keys rejects an
    // acknowledgement whose flags do not fit the message.
    if (part > parts.others.size() || !parts.At(part) || KeyOf(*parts.At(part)) != key)
        return nullptr;
    return &parts.At(part);
}

// It has arrived or is given up.
void PeerLink::EndSent(std::uint32_t key)
{
    std::unique_ptr<RKMessage>* const message = FindSent(key);
    // A repeated acknowledgement ends here, so each fragment lowers `open` only once.
    if (!message)
        return;
    message->reset();
    Range& range = key & peer_link::SYSTEM ? system : data;
    --range.sent[static_cast<std::uint16_t>(peer_link::NumberOf(key) - range.oldestSent)].open;
    // The window moves only past numbers that are finished. If 11 and 12 are done but 10 is not,
    // it stays at 10, and then jumps to 13.
    for (; !range.sent.empty() && range.sent.front().open == 0; range.sent.pop_front())
        ++range.oldestSent;
}

bool PeerLink::IsStillSending(std::uint8_t type) const
{
    // A place is empty if its message is still in `sends` or has ended, hence the test for null.
    const auto isOne = [type](const auto& message) { return message && message->GetType() == type; };
    const auto hasOne = [&](const Parts& parts) { return isOne(parts.first); };
    return std::ranges::any_of(sends, isOne) || std::ranges::any_of(system.sent, hasOne) ||
           std::ranges::any_of(data.sent, hasOne);
}

// -- Receiving --------------------------------------------------------------------------------------------------------

bool PeerLink::Receive(std::span<const std::uint8_t> datagram, double now, std::uint32_t& arrivals, Peer peer)
{
    bool hasNewAcks = false;
    if (datagram.empty())
        return false;
    int count = datagram[0];
    for (std::span<const std::uint8_t> rest = datagram.subspan(1); count > 0; --count) {
        // Acknowledgements are dealt with before the checks below, so they take nothing from the
        // message limit and also count from a stranger.
        if (const std::uint32_t acknowledged = peer_link::TakeAck(rest)) {
            EndSent(acknowledged);
            if (challenge && acknowledged == KeyOf(*challenge))
                challenge = nullptr;
            continue;
        }
        std::unique_ptr<RKMessage> message = RKMessage::UnSerialize(rest);
        // The count in the first byte is only an upper bound. Behind an unreadable message the
        // start of the next one is unknown, so the rest is dropped.
        if (!message)
            break;
        rest = rest.subspan(static_cast<std::size_t>(message->GetBufferSpaceRequired()));
        if (peer == Peer::STRANGER && !peer_link::IsHandshake(*message))
            continue;
        // What is dropped here has not been acknowledged, so guaranteed messages come again later.
        if (!messageLimit.Take(now, message->IsSystem() ? peer_link::SYSTEM_COST : 1))
            break;
        isChallengeDue = IsChallenged();
        message->timeStamp = now;
        message->arrival = arrivals++;
        if (message->isGuaranteed) {
            // Negative for messages that were already delivered: with 65535 expected, 1 is 2 ahead
            // and 65533 is -2.
            const int ahead = peer_link::Difference(message->sequenceNumber, RangeOf(*message).expected);
            if (ahead >= MAX_SEQUENCE_DIFFERENCE || newAcks.size() >= peer_link::MOST_NEW_ACKS ||
                (ahead > 0 && !HasRoomFor(*message)))
                continue;
            if (!IsChallenged()) { // or else it comes again, and is acknowledged then
                QueueAck(*message, now);
                hasNewAcks = true;
            }
            // The peer has probably missed the acknowledgement, so a duplicate gets a new one
            // above but is not filed again.
            if (ahead < 0)
                continue;
        }
        // A departed peer still gets its acknowledgements, so that it stops resending, but nothing
        // is kept for the game.
        if (peer != Peer::DEPARTED)
            File(std::move(message));
    }
    if (unguaranteed.size() > peer_link::MOST_UNGUARANTEED) { // newer states follow the old ones
        const auto excess = static_cast<std::ptrdiff_t>(unguaranteed.size() - peer_link::MOST_UNGUARANTEED);
        // The oldest that are not urgent go first: of 4003 with 10 urgent ones, those at 10 to 12.
        // If too few others are left, the range moves forward and takes the last urgent ones too.
        const auto oldest = std::min(unguaranteed.begin() + CountUrgent(), unguaranteed.end() - excess);
        unguaranteed.erase(oldest, oldest + excess);
    }
    return hasNewAcks;
}

// What is not taken is not acknowledged either, so it comes again. The message that all others wait for always has
// room.
bool PeerLink::HasRoomFor(const RKMessage& message) const
{
    const Range& range = message.IsSystem() ? system : data;
    return range.size + message.GetData().size() <= peer_link::MOST_MEMORY;
}

std::unique_ptr<RKMessage> PeerLink::GetFirstContent(std::span<const std::uint8_t> datagram)
{
    if (datagram.empty())
        return nullptr;
    int count = datagram[0];
    // A view of its own, so the datagram itself is not used up and can still be given to Receive.
    std::span<const std::uint8_t> rest = datagram.subspan(1);
    while (count > 0 && peer_link::TakeAck(rest))
        --count;
    return count > 0 ? RKMessage::UnSerialize(rest) : nullptr;
}

void PeerLink::QueueAck(const RKMessage& message, double now)
{
    const std::uint32_t key = KeyOf(message);
    // Sending starts over at 0 under a new round, which makes older entries for the same key stale
    // in whatever lane they are.
    acks.Set(key, {0, ++rounds});
    newAcks.push_back({now, key, rounds});
}

void PeerLink::File(std::unique_ptr<RKMessage> message)
{
    if (message->isGuaranteed) {
        Range& range = RangeOf(*message);
        // Receive lets through only what lies from 0 up to the window's size ahead, which bounds
        // the index. With 10 expected, 13 gets index 3, and missing messages before it get empty
        // places.
        const auto index = static_cast<std::uint16_t>(message->sequenceNumber - range.expected);
        if (index >= range.received.size())
            range.received.resize(index + 1u);
        Parts& parts = range.received[index];
        // AddPart may add to the size of these parts or replace it, so the old size is taken off
        // and the new one added.
        range.size -= parts.size;
        AddPart(parts, std::move(message));
        range.size += parts.size;
        return;
    }
    if (message->IsSystem()) // it has said what it had to say by coming
        return;
    // Behind the other urgent ones but before the rest, so both groups stay in order of arrival.
    const auto place = message->isHighPriority ? unguaranteed.begin() + CountUrgent() : unguaranteed.end();
    unguaranteed.insert(place, std::move(message));
}

// They stand before the others.
std::ptrdiff_t PeerLink::CountUrgent() const
{
    const auto isUrgent = [](const auto& message) { return message->isHighPriority; };
    // The binary search relies on the order that File keeps.
    return std::ranges::partition_point(unguaranteed, isUrgent) - unguaranteed.begin();
}

// When the last fragment has arrived, the message is reassembled in the first one.
void PeerLink::AddPart(Parts& parts, std::unique_ptr<RKMessage> message)
{
    using peer_link::MESSAGE_OVERHEAD;
    if (!message->isMultiPart) {
        // A whole message replaces what was there, be it fragments or an earlier copy.
        parts = {};
        parts.size = MESSAGE_OVERHEAD + message->GetData().size();
        parts.first = std::move(message);
        return;
    }
    if (parts.first && !parts.first->isMultiPart) // it was complete already
        return;
    const std::size_t slots = parts.others.size();
    std::unique_ptr<RKMessage>& place = parts.At(message->part);
    if (place) // it came twice
        return;
    // On this side `open` counts the fragments that have come, not those outstanding as in
    // sending.
    ++parts.open;
    // The growth of the vector is counted too: if fragment 200 comes first, that is 200 pointers.
    parts.size += MESSAGE_OVERHEAD + message->GetData().size() + (parts.others.size() - slots) * sizeof(place);
    place = std::move(message);
    // Only fragment 0 is asked for the number of fragments, so nothing can be completed before it
    // has come.
    if (!parts.first || parts.first->parts == 0 || parts.open < parts.first->parts)
        return;

    const std::size_t count = parts.first->parts;
    std::size_t size = 0;
    for (std::size_t i = 0; i < count; ++i) {
        // The count alone proves nothing: with three expected, 0, 1 and 7 make three as well, but
        // 2 is missing.
        if (!parts.At(i)) // others came that it does not have
            return;
        size += parts.At(i)->GetData().size();
    }
    const auto whole = std::make_shared_for_overwrite<std::uint8_t[]>(size);
    std::uint8_t* to = whole.get();
    for (std::size_t i = 0; i < count; ++i)
        to = std::ranges::copy(parts.At(i)->GetData(), to).out;
    // The old data of the first fragment has been copied by now, so it can be replaced. Clearing
    // `isMultiPart` marks the message as complete for GetNext.
    parts.first->SetDataNoCopy(whole, size);
    parts.first->isMultiPart = false;
    parts.others.clear();
}

// -- Delivery to the game ---------------------------------------------------------------------------------------------

const RKMessage* PeerLink::Range::GetNext() const
{
    // A gap or an unfinished message at the front holds back all later ones, which keeps the
    // order.
    if (received.empty() || !received.front().first || received.front().first->isMultiPart)
        return nullptr;
    return received.front().first.get();
}

std::unique_ptr<RKMessage> PeerLink::Range::TakeNext()
{
    if (!GetNext())
        return nullptr;
    std::unique_ptr<RKMessage> message = std::move(received.front().first);
    size -= received.front().size;
    received.pop_front();
    // It moves together with the front, so the remaining messages keep matching their places, and
    // the window opens for one more number.
    ++expected;
    return message;
}

const RKMessage* PeerLink::GetNextMessage() const
{
    const RKMessage* const inOrder = data.GetNext();
    const RKMessage* const plain = unguaranteed.empty() ? nullptr : unguaranteed.front().get();
    // This is null if neither has a message. The `system` range is not looked at.
    return !inOrder || (plain && ComesBefore(*plain, *inOrder)) ? plain : inOrder;
}

std::unique_ptr<RKMessage> PeerLink::TakeNextMessage()
{
    const RKMessage* const next = GetNextMessage();
    // What is guaranteed can only have come from `data`. With nothing to take, TakeNext returns
    // null.
    if (!next || next->isGuaranteed)
        return data.TakeNext();
    std::unique_ptr<RKMessage> message = std::move(unguaranteed.front());
    unguaranteed.pop_front();
    return message;
}

bool PeerLink::ComesBefore(const RKMessage& a, const RKMessage& b)
{
    // An urgent message that is guaranteed does not overtake, as it must keep its place in the
    // sequence.
    const auto overtakes = [](const RKMessage& message) { return message.isHighPriority && !message.isGuaranteed; };
    if (overtakes(a) != overtakes(b))
        return overtakes(a);
    // Receive has set this to the time of arrival, so messages of one datagram are equal here and
    // are decided below.
    if (a.timeStamp != b.timeStamp)
        return a.timeStamp < b.timeStamp;
    // Exactly one of them is guaranteed, so this is true when `a` is the other one, which goes
    // first.
    if (a.isGuaranteed != b.isGuaranteed)
        return b.isGuaranteed;
    return a.arrival < b.arrival;
}
