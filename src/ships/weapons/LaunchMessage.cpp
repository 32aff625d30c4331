/*
 * Packs a launch into a network message, unpacks it on the receiving machine and has the local
 * copy of the weapon fire it. Opcode, weapon and player come first, then a part whose layout
 * depends on the opcode. Each part's reader must take the fields in the order and under the
 * conditions of its writer, or the later fields are misread.
 */
#include "ships/weapons/LaunchMessage.h"

#include "framework/ProgramConstants.h"
#include "framework/streams/RKBufferStream.h"
#include "network/PeerMessage.h"
#include "ships/ShipClass.h"
#include "ships/weapons/PulseWeapon.h"
#include "ships/weapons/TorpedoTube.h"

// The bits of the flags byte.
constexpr unsigned PLAYS_SOUND = 1;
// The value 2 means one thing for a torpedo and another for a bolt, so the opcode must be known
// before the flags are read.
constexpr unsigned TORPEDO_IS_SKEWED = 2, TORPEDO_HAS_NO_TARGET = 4;
constexpr unsigned BOLT_HAS_TARGET = 2;

static void WriteTorpedoPart(const LaunchMessage& launch, const ShipClass* target, RKFileStream& stream)
{
    stream.WriteByte(static_cast<std::uint8_t>((launch.withSound ? PLAYS_SOUND : 0) |
                                               (launch.isSkewed ? TORPEDO_IS_SKEWED : 0) |
                                               (target ? 0 : TORPEDO_HAS_NO_TARGET)));
    stream.WriteUnitVector(launch.direction);
    if (!target)
        return;
    stream.WriteID(launch.targetID);
    // Writer and reader each pass the radius of their own copy of the target; the two have to
    // match for the offset to come out the same.
    stream.WriteVectorByteLength(launch.targetOffset, target->GetRadius());
}

static void ReadTorpedoPart(LaunchMessage& launch, RKFileStream& stream)
{
    constexpr float smallestRadius = 0.01f;

    const unsigned flags = stream.ReadByte();
    launch.withSound = flags & PLAYS_SOUND;
    launch.isSkewed = flags & TORPEDO_IS_SKEWED;
    launch.direction = stream.ReadUnitVector();
    if (flags & TORPEDO_HAS_NO_TARGET)
        return;
    const auto* const target = RKObject::GetObjectByID<ObjectClass>(stream.ReadID());
    // Even if the target does not exist here, its offset must still be read to keep the stream in
    // step, with 1 as the radius. The launch then has no target.
    const float radius = target ? target->GetRadius() : 1;
    launch.targetID = target ? target->GetObjID() : 0;
    launch.targetOffset = stream.ReadVectorByteLength(radius > 0 ? radius : smallestRadius);
}

static void WriteBoltPart(const LaunchMessage& launch, const ShipClass* target, RKFileStream& stream)
{
    // Direction comes before the flags here, the reverse of the torpedo part.
    stream.WriteUnitVector(launch.direction);
    stream.WriteByte(static_cast<std::uint8_t>((launch.withSound ? PLAYS_SOUND : 0) | (target ? BOLT_HAS_TARGET : 0)));
    if (target)
        stream.WriteID(launch.targetID);
}

static void ReadBoltPart(LaunchMessage& launch, RKFileStream& stream)
{
    launch.direction = stream.ReadUnitVector();
    const unsigned flags = stream.ReadByte();
    launch.withSound = flags & PLAYS_SOUND;
    if (flags & BOLT_HAS_TARGET)
        launch.targetID = stream.ReadID();
}

std::unique_ptr<RKMessage> LaunchMessage::Write() const
{
    return PeerMessage::Make(opcode, [this](RKFileStream& stream) {
        stream.WriteID(weaponID);
        stream.WriteChar(playerID);
        // A target that is gone or is no ship counts as none, and its ID is not sent.
        const auto* const target = RKObject::GetObjectByID<ShipClass>(targetID);
        (opcode == CREATE_TORP_MESSAGE ? WriteTorpedoPart : WriteBoltPart)(*this, target, stream);
    });
}

std::optional<LaunchMessage> LaunchMessage::Read(const RKMessage& message)
{
    RKBufferStream& stream = message.GetBufferStream();
    LaunchMessage launch;
    launch.opcode = stream.ReadByte();
    if (launch.opcode != CREATE_TORP_MESSAGE && launch.opcode != CREATE_PULSE_MESSAGE)
        return std::nullopt;
    launch.weaponID = stream.ReadID();
    launch.playerID = stream.ReadChar();
    (launch.opcode == CREATE_TORP_MESSAGE ? ReadTorpedoPart : ReadBoltPart)(launch, stream);
    // One check covers all the reads above: a launch filled from a message that was too short is
    // dropped here.
    return stream.GetError() ? std::nullopt : std::optional(launch);
}

Torpedo* LaunchMessage::Apply() const
{
    if (opcode == CREATE_TORP_MESSAGE) {
        auto* const tube = RKObject::GetObjectByID<TorpedoTube>(weaponID);
        return tube ? tube->FireFromNetwork(*this) : nullptr;
    }
    auto* const weapon = RKObject::GetObjectByID<PulseWeapon>(weaponID);
    return weapon ? weapon->FireFromNetwork(*this) : nullptr;
}
