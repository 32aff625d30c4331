#pragma once

#include "framework/streams/RKBufferStream.h"
#include "network/RKMessage.h"

#include <memory>

// Guaranteed messages by which ships tell the other machines of a multiplayer game about launches and collisions.
namespace PeerMessage {

// The opcode, followed by whatever `writeBody` writes to the stream.
std::unique_ptr<RKMessage> Make(std::uint8_t opcode, auto writeBody)
{
    char bytes[1024];
    RKBufferStream stream(bytes, sizeof bytes);
    stream.WriteByte(opcode);
    writeBody(stream);

    auto message = std::make_unique<RKMessage>();
    message->SetDataFromStream(stream);
    message->isGuaranteed = true;
    return message;
}

// A host sends it to all other players, a client to the host. Without a network it is dropped.
void Send(std::unique_ptr<RKMessage> message);

} // namespace PeerMessage
