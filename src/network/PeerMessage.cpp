/*
 * Routes messages by role, since a client talks to the host alone while a host reaches the group
 * of other players, and reads text back out of received bytes. ReadText leaves the bounds check to
 * ReadCharacters, and input that either of them refuses yields an empty string.
 */
#include "network/PeerMessage.h"

#include "framework/LocalMachine.h"
#include "network/RKNetwork.h"

namespace PeerMessage {

void Send(std::unique_ptr<RKMessage> message)
{
    RKNetwork* const network = RKNetwork::GetCurrent();
    if (!network)
        return;
    if (localMachine.IsHost())
        network->SendRKMessageToGroup(OTHER_PLAYERS, std::move(message));
    else
        network->SendRKMessage(network->GetHostID(), std::move(message));
}

bool SendTo(std::int32_t netID, std::unique_ptr<RKMessage> message)
{
    RKNetwork* const network = RKNetwork::GetCurrent();
    return network && network->SendRKMessage(netID, std::move(message)) == RKNETWORK_OKAY;
}

void WriteText(RKFileStream& stream, std::string_view text)
{
    stream.WriteShort(static_cast<std::int16_t>(text.size()));
    stream.Write(text.data(), static_cast<std::int32_t>(text.size()));
}

// The base stream is set up before `opcode`, so reading the first byte here leaves the stream at
// the body.
Reader::Reader(const RKMessage& message)
    : RKBufferStream(const_cast<std::uint8_t*>(message.GetData().data()),
                     static_cast<std::int32_t>(message.GetData().size())),
      opcode(ReadByte())
{}

std::string Reader::ReadText()
{
    constexpr std::int32_t longest = 1023;

    const std::string text = ReadCharacters(ReadShort());
    if (std::ssize(text) > longest || text.find('\0') != text.npos)
        Refuse();
    return GetError() ? "" : text;
}

std::string Reader::ReadCharacters(std::int32_t count)
{
    // Checked before the string is allocated: with 10 bytes left, a count of 11 or -1 is refused
    // and costs no memory.
    if (count < 0 || count > BytesLeft()) {
        Refuse();
        return {};
    }
    std::string characters(static_cast<std::size_t>(count), '\0');
    Read(characters.data(), count);
    return characters;
}

} // namespace PeerMessage
