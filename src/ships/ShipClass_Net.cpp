// What a ship adds to the creation message and the state updates of a multiplayer game. The host tells conditions,
// and a client tells the power settings of its own ship.

#include "ships/ShipClass.h"
#include "framework/LocalMachine.h"
#include "framework/math/ToInt.h"
#include "network/PeerMessage.h"
#include "ships/ShipDataChecksum.h"
#include "ships/subsystems/CloakingSubsystem.h"
#include "world/objects/PeerNetState.h"

// Full power is sent as 204, so one step of the byte is 1/204 of full power.
constexpr float FULL_POWER_BYTE = 204; // 255 is 125 %

// Both sections go round the subsystems and stop once they have this many bytes. The next message goes on from there.
constexpr std::int32_t CONDITION_BYTES = 10, POWER_BYTES = 6;
constexpr std::size_t MOST_INDEXED_SUBSYSTEMS = 128;

// `cursor` must be a valid index unless the list is empty. It advances only after `write` returns,
// so the callback can use it as the index of the subsystem at hand.
static void WalkSubsystems(const ShipSubsystem::List& subsystems, std::size_t& cursor, RKFileStream& stream,
                           std::int32_t end, auto write)
{
    // `left` keeps a short list from being sent twice in one message: five subsystems from cursor
    // 3 go as 3, 4, 0, 1, 2. The limit is checked before each write, so the last one may run past
    // `end`.
    for (std::size_t left = subsystems.size(); left > 0 && stream.GetPos() < end; --left) {
        write(*subsystems[cursor]);
        cursor = cursor + 1 < subsystems.size() ? cursor + 1 : 0;
    }
}

static void WriteConditions(const ShipSubsystem::List& subsystems, PeerNetState& state, bool peerOwnsShip,
                            RKFileStream& stream)
{
    const std::int32_t end = stream.GetPos() + CONDITION_BYTES;
    // The starting index goes out before the walk moves the cursor, as the reader needs it to know
    // whose data comes first. It counts toward the ten bytes.
    stream.WriteByte(static_cast<std::uint8_t>(state.conditionCursor));
    WalkSubsystems(subsystems, state.conditionCursor, stream, end,
                   [&](ShipSubsystem& subsystem) { subsystem.WriteNetStateTimed(stream, peerOwnsShip); });
}

static void ReadConditions(const ShipSubsystem::List& subsystems, float time, RKFileStream& stream)
{
    std::size_t index = stream.ReadByte();
    // No count is sent, so this reads until the message ends, and nothing may follow the section.
    // An index beyond the list, or an empty list, stops the loop before the modulo is reached.
    for (; index < subsystems.size() && !stream.Eof(); index = (index + 1) % subsystems.size())
        subsystems[index]->ReadNetStateTimed(stream, time);
}

static void WritePowerSettings(const ShipSubsystem::List& subsystems, PeerNetState& state, RKFileStream& stream)
{
    // New entries start as not sent, so an emptied list makes the settings go out afresh.
    state.powerBytes.resize(subsystems.size(), PeerNetState::NOT_SENT);
    WalkSubsystems(subsystems, state.powerCursor, stream, stream.GetPos() + POWER_BYTES, [&](ShipSubsystem& subsystem) {
        const auto* const consumer = Cast<PoweredSubsystem>(&subsystem);
        if (!consumer)
            return;
        // A wanted power of 0.5 becomes 102, while 1.5 would be 306 and is held at 255.
        const auto byte = static_cast<std::uint8_t>(
            std::clamp(ToInt(consumer->GetPowerPercentageWanted() * FULL_POWER_BYTE), 0, 255));
        // Remembers the new byte and skips the setting if it is the same as last time. Unchanged
        // settings take no room, so the walk gets past them to those that changed.
        if (std::exchange(state.powerBytes[state.powerCursor], byte) == byte)
            return;
        // Each setting is an index and a value, so six bytes hold three of them.
        stream.WriteByte(static_cast<std::uint8_t>(state.powerCursor));
        stream.WriteByte(byte);
    });
}

static void ReadPowerSettings(const ShipSubsystem::List& subsystems, float time, RKFileStream& stream)
{
    // Only whole pairs are read. A byte of 102 gives back 0.5.
    while (stream.BytesLeft() >= 2) {
        const std::size_t index = stream.ReadByte();
        const float percentage = static_cast<float>(stream.ReadByte()) / FULL_POWER_BYTE;
        // An index out of range ends the section, since the pairs after it cannot be relied on
        // either.
        if (index >= std::min(subsystems.size(), MOST_INDEXED_SUBSYSTEMS))
            return;
        if (auto* const consumer = Cast<PoweredSubsystem>(subsystems[index].get()))
            consumer->SetPowerPercentageWantedTimed(percentage, time);
    }
}

// -- Creation ---------------------------------------------------------------------------------------------------------

void ShipClass::WriteNetBody(RKFileStream& stream)
{
    DamageableObject::WriteNetBody(stream);
    // Neither a count nor names are sent, so both machines must have the same subsystems in the
    // same order.
    for (const auto& subsystem : GetSubsystems())
        subsystem->WriteNetState(stream);
}

bool ShipClass::ReadNetHeader(RKFileStream& stream)
{
    return DamageableObject::ReadNetHeader(stream) && InitFromNetType("Multiplayer.SpeciesToShip");
}

bool ShipClass::ReadNetBody(RKFileStream& stream, NetNames& names)
{
    if (!DamageableObject::ReadNetBody(stream, names))
        return false;
    for (const auto& subsystem : GetSubsystems())
        subsystem->ReadNetState(stream);
    // The subsystems report no failures one by one; the stream's error flag is checked once for
    // all of them.
    return !stream.GetError();
}

// -- State updates ----------------------------------------------------------------------------------------------------

NetMotion ShipClass::GetNetMotion() const
{
    NetMotion motion = DamageableObject::GetNetMotion();
    // The sign of the speed tells the receiver that the ship is flying backward.
    if (IsReverse())
        motion.speed = -motion.speed;
    return motion;
}

// The other player's machine has to see this ship arrive, or it would miss the collision that has just bounced it away.
void ShipClass::RespondToCollision(const CollisionRecord& record, DamageableObject& other, int index)
{
    // Has to be taken before the base class responds, as that changes the motion.
    // `BuildNetUpdateForPeer` then sends it in place of the current one.
    if (localMachine.IsMultiplayer() && IsLocalPlayerShip() && other.IsPlayerShip())
        GetNetState().snapshot = GetNetMotion();
    DamageableObject::RespondToCollision(record, other, index);
}

std::unique_ptr<RKMessage> ShipClass::BuildNetUpdateForPeer(const NetPeer& peer)
{
    if (!NeedsNetUpdateForPeer(peer))
        return nullptr;
    const ObjectInUse inUse(this); // The checksum asks scripts for the names of the ammo types.
    // True only on the host. The owner's machine flies the ship itself, so the host sends it
    // neither motion nor cloak.
    const bool isHost = localMachine.IsHost(), peerOwnsShip = isHost && peer.ship == this;
    PeerNetState& state = GetPeerState(peer.number);
    StateUpdate update{.objectID = GetObjID(), .time = gameClock.gameTime};
    const bool isFull = state.Begin(update.time);

    if (!peerOwnsShip && IsDoingNetUpdate()) {
        // The exchange empties the snapshot, so it is used once and later updates carry the
        // current motion again.
        state.AddMotion(update, std::exchange(GetNetState().snapshot, {}).value_or(GetNetMotion()), isFull);
        if (const CloakingSubsystem* const cloak = GetCloakingSubsystem()) {
            update.isCloakOn = cloak->IsOn();
            // The exchange stands before `isFull` so that `wasCloakOn` is brought up to date even
            // when a full update sends the cloak anyway.
            if (std::exchange(state.wasCloakOn, update.isCloakOn) != update.isCloakOn || isFull)
                update.Add(StateUpdate::CLOAK);
        }
    }
    if (!isHost) {
        update.Add(StateUpdate::POWER);
        if (isFull) // The message with a change may have been lost.
            state.powerBytes.clear();
        // Tied to the position, so that updates with power alone stay small. The host compares it
        // in `ApplyNetUpdate`.
        if (update.Has(StateUpdate::POSITION))
            update.checksum = FoldShipDataChecksum(ComputeShipDataChecksum(*this));
    } else if (!peer.rate.isBusy || isFull) {
        // A busy connection gets conditions only with full updates. Only the host adds this
        // section and only a client adds power, so a message never holds both.
        update.Add(StateUpdate::CONDITIONS);
    }
    if (!update.sections)
        return nullptr;

    auto message = PeerMessage::Make(SHIP_UPDATE_MESSAGE, [&](RKFileStream& stream) {
        update.Write(stream, StateUpdate::Form::SHIP);
        if (update.Has(StateUpdate::CONDITIONS))
            WriteConditions(GetSubsystems(), state, peerOwnsShip, stream);
        if (update.Has(StateUpdate::POWER))
            WritePowerSettings(GetSubsystems(), state, stream);
    });
    // A lost message is made good later: conditions keep going round, and full updates repeat the
    // rest.
    message->isGuaranteed = false;
    return message;
}

PhysicsObjectClass::NetUpdateResult ShipClass::ApplyNetUpdate(const RKMessage& message)
{
    const ObjectInUse inUse(this);
    const bool isHost = localMachine.IsHost();
    PeerMessage::Reader stream(message);
    StateUpdate update;
    if (!update.Read(stream, StateUpdate::Form::SHIP))
        return NetUpdateResult::MALFORMED;
    // Checked before anything is applied, so an update from a ship with different data leaves this
    // one unchanged.
    if (isHost && update.checksum && *update.checksum != FoldShipDataChecksum(ComputeShipDataChecksum(*this)))
        return NetUpdateResult::SHIP_DATA_DIFFERS;

    GetNetState().received.Apply(update, GetVelocity(), GetAcceleration());
    if (CloakingSubsystem* const cloak = GetCloakingSubsystem(); cloak && update.Has(StateUpdate::CLOAK))
        update.isCloakOn ? cloak->StartCloaking() : cloak->StopCloaking();
    if (update.Has(StateUpdate::CONDITIONS)) { // It takes the rest of the message.
        // The host skips the section, because conditions are its own to decide.
        if (!isHost)
            ReadConditions(GetSubsystems(), update.time, stream);
    } else if (update.Has(StateUpdate::POWER)) {
        ReadPowerSettings(GetSubsystems(), update.time, stream);
    }
    return NetUpdateResult::APPLIED;
}
