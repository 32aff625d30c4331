// A projectile in flight, for a player who joins a multiplayer game. Launches travel as a LaunchMessage instead.

#include "ships/weapons/Torpedo.h"
#include "framework/streams/RKFileStream.h"
#include "network/RKMessage.h"

void Torpedo::WriteNetBody(RKFileStream& stream)
{
    // ReadNetBody takes the fields in this same order and with the same widths, so the two must
    // change together.
    PhysicsObjectClass::WriteNetBody(stream);
    stream.WriteID(parentID);
    stream.WriteID(targetID);
    stream.WriteChar(static_cast<std::int8_t>(playerID));
    stream.WriteByte(homingDelay);
    const auto* const target = GetObjectByID<ObjectClass>(targetID);
    stream.WriteVectorByteLength(targetOffset, target ? target->GetRadius() : targetOffset.Length());
}

bool Torpedo::ReadNetHeader(RKFileStream& stream)
{
    // The base class has to read its header first, and a failure there skips the lookup of the
    // type.
    return PhysicsObjectClass::ReadNetHeader(stream) && InitFromNetType("Multiplayer.SpeciesToTorp");
}

bool Torpedo::ReadNetBody(RKFileStream& stream, NetNames& names)
{
    constexpr float smallestRadius = 0.01f;

    if (!PhysicsObjectClass::ReadNetBody(stream, names))
        return false;
    parentID = stream.ReadID();
    targetID = stream.ReadID();
    playerID = stream.ReadChar();
    const std::uint8_t delay = stream.ReadByte();
    const auto* const target = GetObjectByID<ObjectClass>(targetID);
    // The target's radius is the scale of the offset, so the target's ID has to be read before it.
    // The lower bound keeps the scale above zero.
    targetOffset = stream.ReadVectorByteLength(target ? std::max(target->GetRadius(), smallestRadius) : 1);
    if (stream.GetError())
        return false;

    // The next collision test then starts its path here and not at a stale position.
    lastPosition = GetWorldLocation();
    DelayHoming(delay);
    // Needs the location and the target's ID, so it comes after everything is read.
    CompensateForLag();
    return true;
}

std::unique_ptr<RKMessage> Torpedo::BuildNetUpdateForPeer(const NetPeer&) { return nullptr; }
