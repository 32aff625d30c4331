/*
 * Builds the session's own messages (name change, connect, boot, disconnect) and reads them back.
 * Each New... function names the fields it has and lets New write them; ReadContent asks FieldsOf
 * which fields to expect and reads them in the same order. The bytes carry no field list, so the
 * masks passed to New must agree with FieldsOf, and both sides must keep the order player,
 * address, connect ID, text.
 */
#include "network/RKMessage.h"

#include "framework/streams/RKBufferStream.h"
#include "framework/texts/RKString.h"

#include <algorithm>

namespace system_messages {

enum Field { PLAYER = 1, ADDRESS = 2, CONNECT_ID = 4, TEXT = 8 };

// A connect message has two layouts under one type: the request brings address, connect ID and
// password, the reply only the player's ID. Other types give 0, and ReadContent then leaves the
// content as it was.
static int FieldsOf(const RKMessage& message)
{
    switch (message.GetType()) {
    case RKMESSAGE_NAME_CHANGE: return PLAYER | ADDRESS | TEXT;
    case RKMESSAGE_CONNECT: return IsConnectRequest(message) ? ADDRESS | CONNECT_ID | TEXT : PLAYER;
    case RKMESSAGE_BOOT_PLAYER: return PLAYER;
    case RKMESSAGE_DISCONNECT: return PLAYER | ADDRESS;
    default: return 0;
    }
}

// Text goes last because its length varies; a zero character ends it. A name change to "Bob" takes
// 1 byte for the player, 4 for the address and 4 * 2 for the text with its end, 13 in all.
template <std::size_t TYPE> static std::unique_ptr<RKMessage> New(int fields, const SystemContent& content)
{
    char memory[500];
    RKBufferStream stream(memory, sizeof memory);
    if (fields & PLAYER)
        stream.WriteChar(content.playerID);
    if (fields & ADDRESS)
        stream.WriteInt(static_cast<std::int32_t>(content.address));
    if (fields & CONNECT_ID)
        stream.WriteInt(content.connectID);
    if (fields & TEXT) {
        for (const char16_t character : content.text)
            stream.WriteWChar(character);
        stream.WriteWChar(0);
    }
    auto message = std::make_unique<SystemMessage<TYPE>>();
    message->SetDataFromStream(stream);
    return message;
}

} // namespace system_messages

std::unique_ptr<RKMessage> NewNameChange(std::int32_t playerID, std::uint32_t address, const RKString& name)
{
    using namespace system_messages;
    // Net IDs go from -1 to 126, so they survive the cast to one byte.
    return New<RKMESSAGE_NAME_CHANGE>(PLAYER | ADDRESS | TEXT, {.playerID = static_cast<std::int8_t>(playerID),
                                                                .address = address,
                                                                .text = name.GetText().substr(0, LONGEST_NAME)});
}

// Goes out each second until the host has it.
std::unique_ptr<RKMessage> NewConnectRequest(std::uint32_t address, std::int32_t connectID, const RKString& password)
{
    using namespace system_messages;
    auto message = New<RKMESSAGE_CONNECT>(
        ADDRESS | CONNECT_ID | TEXT,
        {.address = address, .connectID = connectID, .text = password.GetText().substr(0, LONGEST_PASSWORD)});
    message->backoffType = MessageForm::SAME;
    message->backoffTime = 1;
    return message;
}

std::unique_ptr<RKMessage> NewConnectReply(std::int32_t playerID)
{
    using namespace system_messages;
    return New<RKMESSAGE_CONNECT>(PLAYER, {.playerID = static_cast<std::int8_t>(playerID)});
}

std::unique_ptr<RKMessage> NewBoot(std::int32_t playerID, std::int32_t reason)
{
    using namespace system_messages;
    auto message = New<RKMESSAGE_BOOT_PLAYER>(PLAYER, {.playerID = static_cast<std::int8_t>(playerID)});
    // The reason is kept on the message and not in its data, so ReadContent does not return it.
    message->reason = reason;
    return message;
}

// The sender is about to leave and waits only a moment, so it comes again soon if it was lost.
std::unique_ptr<RKMessage> NewDisconnect(std::int32_t playerID, std::uint32_t address)
{
    using namespace system_messages;
    auto message = New<RKMESSAGE_DISCONNECT>(PLAYER | ADDRESS,
                                             {.playerID = static_cast<std::int8_t>(playerID), .address = address});
    message->backoffType = MessageForm::SAME;
    message->firstResendTime = message->backoffFactor = 0.1f;
    return message;
}

bool ReadContent(const RKMessage& message, SystemContent& content)
{
    using namespace system_messages;
    const int fields = FieldsOf(message);
    const std::span<const std::uint8_t> data = message.GetData();
    // It is only read.
    RKBufferStream stream(const_cast<std::uint8_t*>(data.data()), static_cast<std::int32_t>(data.size()));
    if (fields & PLAYER)
        content.playerID = stream.ReadChar();
    if (fields & ADDRESS)
        content.address = static_cast<std::uint32_t>(stream.ReadInt());
    if (fields & CONNECT_ID)
        content.connectID = stream.ReadInt();
    // Asked before the text is read: only the fixed fields decide the result. Five bytes of a name
    // change give player, address, an empty text and true.
    const bool isWhole = !stream.GetError();
    if (fields & TEXT) {
        content.text.clear();
        // Ends at the zero character or when less than one character is left, so a text without
        // its end is taken as far as it goes.
        while (stream.BytesLeft() >= 2)
            if (const char16_t character = stream.ReadWChar())
                content.text += character;
            else
                break;
    }
    return isWhole;
}
