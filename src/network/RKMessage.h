#pragma once

#include "framework/ProgramConstants.h"
#include "network/ScriptHeld.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

class RKBufferStream;
class RKString;

// The wire format of one message type, and its default delivery options.
struct MessageForm : NiRTTI {
    // Each begins with its type. Then come a word with flags and length, a number if guaranteed, and the data; ...
    enum Header : std::uint8_t {
        DATA, // ... in data messages, which may be fragments of larger ones, also the fragment's index and their count
        SYSTEM,
        WITH_REASON, // ... and a byte of its own before the data
        ACK,         // number, flags and part of another message, nothing else
        BARE,        // nothing at all
    };
    enum Backoff : std::int32_t { SAME, LINEAR, DOUBLE };

    std::uint8_t type;
    Header header;
    bool isUrgent;                                // guaranteed, and ahead of others
    Backoff backoff = LINEAR;                     // how the wait before a resend grows
    float firstResendTime = 1, backoffFactor = 1; // seconds
};

inline constexpr MessageForm dataMessage{{"RKMessage"}, RKMESSAGE_STANDARD, MessageForm::DATA, false};
inline constexpr MessageForm systemMessages[] = {
    {{"RKNameChangeMessage", &dataMessage}, RKMESSAGE_NAME_CHANGE, MessageForm::SYSTEM, true},
    {{"RKAckMessage", &dataMessage}, RKMESSAGE_ACKNOWLEDGE, MessageForm::ACK, false, MessageForm::SAME, 0, 0.6666f},
    {{"RKDoNothingMessage", &dataMessage}, RKMESSAGE_DONOTHING, MessageForm::BARE, false},
    {{"RKConnectMessage", &dataMessage}, RKMESSAGE_CONNECT, MessageForm::SYSTEM, true},
    {{"RKBootPlayerMessage", &dataMessage}, RKMESSAGE_BOOT_PLAYER, MessageForm::WITH_REASON, true},
    {{"RKDisconnectMessage", &dataMessage}, RKMESSAGE_DISCONNECT, MessageForm::SYSTEM, true},
};

// A network message. Types below 50 are the transport's own system messages, the rest are the game's. Copies and
// fragments share their data, so a message to fifteen players costs fifteen headers.
//
// A message handed to the network belongs to the network, whatever status is returned.
class RKMessage : public ScriptHeld {
public:
    static constexpr const NiRTTI& ms_RTTI = dataMessage;
    const NiRTTI& GetRTTI() const override { return form; }

    RKMessage() : RKMessage(dataMessage) {}
    explicit RKMessage(const MessageForm& form_);

    std::uint8_t GetType() const { return type; }
    bool IsSystem() const { return type < RKMESSAGE_APP_START; }
    virtual std::unique_ptr<RKMessage> Copy() const { return std::make_unique<RKMessage>(*this); }

    // -- Data ---------------------------------------------------------------------------------------------------------
    std::span<const std::uint8_t> GetData() const { return {data.get() + start, length}; }
    void SetData(std::span<const std::uint8_t> bytes);
    void SetData(const void* bytes, std::size_t size) { SetData({static_cast<const std::uint8_t*>(bytes), size}); }
    void SetDataNoCopy(std::shared_ptr<const std::uint8_t[]> bytes, std::size_t size);
    void SetDataFromStream(const RKBufferStream& stream); // what was written so far
    // One stream for the whole program, which reads a copy of the data: good until the next call.
    RKBufferStream& GetBufferStream() const;

    // -- On the wire --------------------------------------------------------------------------------------------------
    std::int32_t GetBufferSpaceRequired() const { return GetHeaderSize() + static_cast<std::int32_t>(length); }
    // The number of bytes written; 0, with nothing written, when they do not fit.
    std::int32_t Serialize(std::span<std::uint8_t> to) const;
    // The first message of what came. Null when it is damaged, longer than what is there, or of no known type.
    static std::unique_ptr<RKMessage> UnSerialize(std::span<const std::uint8_t> bytes);
    static std::unique_ptr<RKMessage> UnSerializeAs(const MessageForm& form, std::span<const std::uint8_t> bytes);
    // Types of the game's own. Null: unknown again. The network's types and 50 stay as they are.
    using Reader = std::unique_ptr<RKMessage> (*)(std::span<const std::uint8_t> bytes);
    static void RegisterType(std::uint8_t type, Reader reader);

    // Fragmentation: returns the message itself if it fits into so many bytes, else guaranteed fragments that do.
    // System messages are never split. Returns nothing, and leaves the message, if there would be more than 255.
    static std::vector<std::unique_ptr<RKMessage>> BreakUp(std::unique_ptr<RKMessage>& message, std::int32_t largest);

    // -- Resend timing and back-off -----------------------------------------------------------------------------------
    std::int32_t GetNumRetries() const { return retries; }
    void SetNumRetries(std::int32_t count); // and the wait before the next one
    bool IsReadyToResend(double now) const { return now > timeStamp + backoffTime; }

    // -- Addressing, delivery and timing ------------------------------------------------------------------------------
    std::int32_t fromID = 0, toID = 0;
    std::int32_t fromAddress = 0;
    std::int32_t reason = 0; // of a boot message; whether an acknowledged message is a system message
    std::int32_t backoffType;
    float firstResendTime, backoffFactor, backoffTime = 0; // seconds
    double timeStamp = 0, firstSendTime = 0; // seconds on the platform's clock; of a received message its arrival
    std::uint32_t arrival = 0;               // received messages count on
    std::uint16_t sequenceNumber = 0;
    std::uint8_t part = 0, parts = 0; // this one's number, from 0; how many, known to the first
    bool isGuaranteed, isHighPriority;
    bool isMultiPart = false;
    bool isAggregate = true; // only one that is not goes into a datagram

private:
    std::int32_t GetHeaderSize() const;

    const MessageForm& form;
    std::uint8_t type;
    std::int32_t retries = 0;
    std::shared_ptr<const std::uint8_t[]> data;
    std::size_t start = 0, length = 0;
};

template <std::size_t TYPE> class SystemMessage : public RKMessage {
public:
    static constexpr const NiRTTI& ms_RTTI = systemMessages[TYPE];
    const NiRTTI& GetRTTI() const override { return ms_RTTI; }
    SystemMessage() : RKMessage(systemMessages[TYPE]) {}
    std::unique_ptr<RKMessage> Copy() const override { return std::make_unique<SystemMessage>(*this); }
};

// -- Payloads of system messages (RKMessage_System.cpp) ---------------------------------------------------------------

using RKNameChangeMessage = SystemMessage<RKMESSAGE_NAME_CHANGE>;
using RKAckMessage = SystemMessage<RKMESSAGE_ACKNOWLEDGE>;
using RKDoNothingMessage = SystemMessage<RKMESSAGE_DONOTHING>;
using RKConnectMessage = SystemMessage<RKMESSAGE_CONNECT>;
using RKBootPlayerMessage = SystemMessage<RKMESSAGE_BOOT_PLAYER>;
using RKDisconnectMessage = SystemMessage<RKMESSAGE_DISCONNECT>;

// The fields of all system messages, in wire order; those that a type lacks stay unchanged.
struct SystemContent {
    std::int8_t playerID = -1;
    std::uint32_t address = 0;
    std::int32_t connectID = 0;
    std::u16string text = {}; // name or password
};
inline constexpr std::size_t LONGEST_NAME = 20;      // the lists of a match show no more of it
inline constexpr std::size_t LONGEST_PASSWORD = 198; // a longer one does not fit into a datagram

std::unique_ptr<RKMessage> NewNameChange(std::int32_t playerID, std::uint32_t address, const RKString& name);
std::unique_ptr<RKMessage> NewConnectRequest(std::uint32_t address, std::int32_t connectID, const RKString& password);
std::unique_ptr<RKMessage> NewConnectReply(std::int32_t playerID);
std::unique_ptr<RKMessage> NewBoot(std::int32_t playerID, std::int32_t reason);
std::unique_ptr<RKMessage> NewDisconnect(std::int32_t playerID, std::uint32_t address);

// False when the data is too short for what messages of its type say. A connect message is a request or a reply.
bool ReadContent(const RKMessage& message, SystemContent& content);
inline bool IsConnectRequest(const RKMessage& message) { return message.GetData().size() > 1; }
