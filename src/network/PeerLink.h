#pragma once

#include "engine/objects/FlatTable.h"
#include "network/RKMessage.h"
#include "network/RateLimit.h"

#include <deque>
#include <queue>

// The reliable-delivery layer for one peer: packs messages into datagrams and unpacks them again. A guaranteed message
// arrives exactly once, whole and in order, whatever the network loses, duplicates or reorders.
//
// Guaranteed messages get sequence numbers, separately for system and game messages, and are resent until the peer has
// acknowledged them. RKMessage holds the timing and back-off of resends. Acknowledgements are sent three times on their
// own, then six times piggybacked on other content.
//
// It knows no socket, clock or player: seconds and bytes go in, bytes and messages come out.
class PeerLink {
public:
    // Nobody on the other side can flood this machine, and some get less of its attention.
    enum class Peer {
        STRANGER, // has not been admitted: only a connect request and a disconnect are kept
        PLAYER,   // or the host
        DEPARTED, // has left or was thrown out: messages are acknowledged, so that the resends stop, and dropped
    };
    static constexpr std::size_t MAX_SENDS_PENDING = 32768;
    static constexpr std::int32_t PART_MARGIN = 100;      // bytes of a datagram that fragments leave free
    static constexpr int MAX_SEQUENCE_DIFFERENCE = 16384; // the window: how far ahead of the oldest missing number

    // -- Sending ------------------------------------------------------------------------------------------------------
    // 0, or why it was refused: too much waits, or it is too large.
    std::int32_t Queue(std::unique_ptr<RKMessage> message, std::int32_t datagramSize);
    // Builds the next datagram: a byte with the number of messages, then the messages. Returns its length; 0 if there
    // is nothing to send. Old acknowledgements go out alone only when the connection is about to end.
    std::size_t Build(std::span<std::uint8_t> datagram, double now, bool isEnding = false);
    void SetSendTimeout(float seconds) { sendTimeout = seconds; } // then a message is given up; 0: it is sent once
    bool IsStillSending(std::uint8_t type) const;                 // one is queued or not acknowledged
    // The same of the first guaranteed system message, at no cost, however much is queued.
    bool IsStillSendingFirst() const { return system.oldestSent == 0 && !system.sent.empty(); }
    bool HasUnguaranteedToSend() const; // one of the game's is still queued

    // Asks for a random number back, which nobody can know who does not get what is sent to the peer's address. Until
    // it has come, this end answers whatever it gets with that question only, and delivers nothing. Every peer answers
    // without knowing: the number comes as that of an old message's fragment, which it acknowledges and drops.
    // `present` is the link that the peer has now, if it is asked at a new address, or else this one.
    void Challenge(std::uint32_t random, const PeerLink& present);
    bool IsChallenged() const { return challenge != nullptr; } // it has not answered yet

    // -- Receiving ----------------------------------------------------------------------------------------------------
    // Messages are stamped with the time and a number that counts on. True when something has to be acknowledged.
    bool Receive(std::span<const std::uint8_t> datagram, double now, std::uint32_t& arrivals, Peer peer = Peer::PLAYER);
    // The first message of a datagram that is no acknowledgement; null when it has none or is damaged.
    static std::unique_ptr<RKMessage> GetFirstContent(std::span<const std::uint8_t> datagram);
    // The next message to deliver, or null: one function for system messages, one for the game's.
    const RKMessage* GetNextSystemMessage() const { return challenge ? nullptr : system.GetNext(); }
    const RKMessage* GetNextMessage() const;
    std::unique_ptr<RKMessage> TakeNextSystemMessage() { return system.TakeNext(); }
    std::unique_ptr<RKMessage> TakeNextMessage();
    // Whether the first of two deliverable messages, from one peer or two, comes first.
    static bool ComesBefore(const RKMessage& a, const RKMessage& b);

private:
    // A message or its fragments, being sent or reassembled.
    struct Parts {
        std::unique_ptr<RKMessage>& At(std::size_t part);
        std::unique_ptr<RKMessage> first;
        std::vector<std::unique_ptr<RKMessage>> others;
        std::int32_t open = 0; // sending: how many are not acknowledged; receiving: how many came
        std::size_t size = 0;  // receiving: the bytes of memory that they take
    };
    struct Range { // the sequence window of system messages, or of the game's
        const RKMessage* GetNext() const;
        std::unique_ptr<RKMessage> TakeNext();

        std::uint16_t oldestSent = 0, expected = 0; // numbers of the first elements below
        std::deque<Parts> sent, received;
        std::size_t size = 0; // of all that were received
    };
    struct Resend {
        double due;
        std::uint32_t order; // in which messages were sent first
        std::uint32_t key;
    };
    struct IsLater {
        bool operator()(const Resend& a, const Resend& b) const { return a.due > b.due; }
    };
    struct IsYounger {
        bool operator()(const Resend& a, const Resend& b) const { return a.order > b.order; }
    };
    struct Ack {
        std::int32_t sends = 0;
        std::uint32_t round = 0; // counts how often it began anew
    };
    struct AckDue {
        double due;
        std::uint32_t key, round;
    };
    class Writer;

    static std::uint32_t KeyOf(const RKMessage& message);
    Range& RangeOf(const RKMessage& message) { return message.IsSystem() ? system : data; }
    std::unique_ptr<RKMessage>* FindSent(std::uint32_t key);
    void EndSent(std::uint32_t key);
    void MarkSent(std::unique_ptr<RKMessage> message, double now);

    bool SendAcks(std::deque<AckDue>& lane, Writer& writer, double now);
    void SendOneAgain(Writer& writer, double now);
    void SendNew(Writer& writer, double now);

    void DropOldAcks(std::deque<AckDue>& lane, std::size_t most);
    bool HasRoomFor(const RKMessage& message) const;
    void QueueAck(const RKMessage& message, double now);
    void File(std::unique_ptr<RKMessage> message);
    std::ptrdiff_t CountUrgent() const; // of those that are not guaranteed
    static void AddPart(Parts& parts, std::unique_ptr<RKMessage> message);

    Range system, data;
    std::deque<std::unique_ptr<RKMessage>> sends;        // new ones
    std::deque<std::unique_ptr<RKMessage>> unguaranteed; // received
    std::unique_ptr<RKMessage> challenge;                // null: there was none, or the peer has passed it
    bool isChallengeDue = false;
    float sendTimeout = 360;            // seconds
    RateLimit messageLimit{4000, 4000}; // of what is read

    // The resend timers: those still running, and those that have expired. Entries of acknowledged messages are dropped
    // lazily.
    std::priority_queue<Resend, std::vector<Resend>, IsLater> waiting;
    std::priority_queue<Resend, std::vector<Resend>, IsYounger> ready;
    std::uint32_t orders = 0;

    // By their due time: sent less than three times, and more often. One that began anew has left its old place.
    FlatTable<Ack> acks;
    std::deque<AckDue> newAcks, sentAcks, oldAcks;
    std::uint32_t rounds = 0;
};
