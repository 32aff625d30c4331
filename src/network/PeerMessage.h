#pragma once

#include "framework/streams/RKBufferStream.h"
#include "network/RKMessage.h"

#include <memory>

// Writes, sends and reads the messages of a multiplayer game, each of which begins with an opcode (*_MESSAGE).
// match/GameMessages.h says who may send which.
namespace PeerMessage {

// The host's group of all other players in the game.
inline constexpr char OTHER_PLAYERS[] = "NoMe";

// A guaranteed message: the opcode, followed by whatever `writeBody` writes to the stream.
template <std::int32_t LARGEST = 1024> std::unique_ptr<RKMessage> Make(std::uint8_t opcode, auto writeBody)
{
    char bytes[LARGEST];
    RKBufferStream stream(bytes, LARGEST);
    stream.WriteByte(opcode);
    writeBody(stream);

    auto message = std::make_unique<RKMessage>();
    message->SetDataFromStream(stream);
    message->isGuaranteed = true;
    return message;
}
inline std::unique_ptr<RKMessage> Make(std::uint8_t opcode)
{
    return Make(opcode, [](RKFileStream&) {});
}

// A host sends it to all other players, a client to the host. Without a network it is dropped.
void Send(std::unique_ptr<RKMessage> message);
// False if the network has refused it, or there is none.
bool SendTo(std::int32_t netID, std::unique_ptr<RKMessage> message);

// A 16-bit length, then the characters.
void WriteText(RKFileStream& stream, std::string_view text);

// Reads what follows the opcode. It works on the message's own data, so the message must outlive it.
class Reader : public RKBufferStream {
public:
    explicit Reader(const RKMessage& message);

    std::uint8_t GetOpcode() const { return opcode; }
    // The counterpart of `WriteText`. More than 1023 characters, or a zero among them, is an error.
    std::string ReadText();
    std::string ReadCharacters(std::int32_t count);

private:
    std::uint8_t opcode;
};

} // namespace PeerMessage
