// What this machine tells the others: events, new objects and state updates.

#include "match/MultiplayerGame.h"
#include "ai/NetworkAI.h"
#include "app/VeldanModule.h"
#include "framework/LocalMachine.h"
#include "match/lobby/MultiplayerWindow.h"
#include "network/PeerMessage.h"
#include "network/RKNetwork.h"
#include "ships/ObjectExplodingEvent.h"
#include "ships/ShipClass.h"
#include "world/objects/PeerNetState.h"
#include "world/sets/SetManager.h"

// -- Events -----------------------------------------------------------------------------------------------------------

void MultiplayerGame::SendEventMessage(std::uint8_t opcode, RKEvent* event)
{
    // The event held in receivedEvent is being replayed here on behalf of another machine. Sending
    // it again would make the machines echo it to one another.
    if (event != receivedEvent.Get())
        PeerMessage::Send(PeerMessage::Make(opcode, [event](RKFileStream& stream) { event->WriteToStream(stream); }));
}

// Events may be addressed to a ship or to one of its subsystems. Both lead to the ship, and any
// other destination, or none, gives null.
const ShipClass* MultiplayerGame::GetAddressedShip(const RKEvent& event)
{
    const auto* const subsystem = Cast<ShipSubsystem>(event.GetDestination());
    return subsystem ? subsystem->GetParentShip() : Cast<ShipClass>(event.GetDestination());
}

// Host and client take different paths. The host only passes the event on. A client sends nothing
// and plays the death itself, with the lifetime that the event carries.
void MultiplayerGame::ObjectExplodingHandler(RKEvent* event)
{
    if (localMachine.IsHost())
        return SendEventMessage(HOST_EVENT_MESSAGE, event);
    const auto* const explosion = Cast<ObjectExplodingEvent>(event);
    auto* const ship = Cast<ShipClass>(event->GetDestination());
    // A ship that is already dying keeps its course, so a second event neither resets its lifetime
    // nor runs the death script again.
    if (!explosion || !ship || ship->IsDeadOrDying())
        return;
    const ObjectInUse inUse(ship);
    ship->SetLifeTime(explosion->GetLifetime());
    ship->RunDeathScript();
}

// Clients that have missed the ship ask for it, and those that have it in another set move it.
void MultiplayerGame::EnterSetHandler(RKEvent* event)
{
    const auto* const ship = Cast<ShipClass>(event->GetDestination());
    // A ship with net type 0 is not shared with the others, so it counts as having no set and
    // nothing is sent.
    const SetClass* const set = ship && ship->GetNetType() != 0 ? ship->GetContainingSet() : nullptr;
    // Entering the warp set while warping is not announced. A ship that is still warping but
    // enters any other set is taken to be leaving warp.
    if (!set || (ship->IsWarping() && set->IsTypeOf(CT_WARP_SET)))
        return;
    const std::uint8_t opcode = ship->IsWarping() ? VERIFY_EXITED_WARP_MESSAGE : VERIFY_ENTER_SET_MESSAGE;
    PeerMessage::Send(PeerMessage::Make(opcode, [&](RKFileStream& stream) {
        stream.WriteID(ship->GetObjID());
        // The two messages differ in length: only the one for leaving warp carries the name of the
        // set after the ID. A reader must go by the opcode.
        if (ship->IsWarping())
            stream.WriteSizedString(set->GetName());
    }));
}

// -- Objects ----------------------------------------------------------------------------------------------------------

std::unique_ptr<RKMessage> MultiplayerGame::MakeCreationMessage(PhysicsObjectClass& object, std::int32_t ownerID)
{
    // A nonzero owner changes both the opcode and the layout, because the owner's byte stands
    // between the player number and the state. The two must be changed together.
    return PeerMessage::Make(ownerID ? CREATE_PLAYER_OBJECT_MESSAGE : CREATE_OBJECT_MESSAGE, [&](RKFileStream& stream) {
        // The number comes from the block in which the object's ID lies. An ID of GetFirstID(2) +
        // 5 gives 2, as the division drops the remainder.
        stream.WriteChar(static_cast<std::int8_t>(PlayerSlot::GetNumberFromID(object.GetObjID())));
        if (ownerID)
            stream.WriteChar(static_cast<std::int8_t>(ownerID));
        object.WriteNetState(stream);
    });
}

std::unique_ptr<RKMessage> MultiplayerGame::MakeDeletionMessage(std::int32_t id)
{
    return PeerMessage::Make(DELETE_OBJECT_FROM_GAME_MESSAGE, [id](RKFileStream& stream) { stream.WriteID(id); });
}

// It burns, or its deletion is queued. Until it is gone it can still be found by its ID.
bool MultiplayerGame::IsLeaving(const ObjectClass& object) { return object.IsDeadOrDying() || object.IsDeleteMe(); }

// The common test for what other machines are told about, used both when an object appears and
// when a whole world is sent. An object on its way out is left out, though it can still be found.
bool MultiplayerGame::IsMirrored(const PhysicsObjectClass& object)
{
    return object.GetNetType() != 0 && !IsLeaving(object);
}

// From now on another machine flies the object.
void MultiplayerGame::FollowUpdates(PhysicsObjectClass& object)
{
    // The received states start from where the object stands now. Physics goes off because its
    // movement is to come from updates and not from the local simulation.
    object.GetNetState().received.Start(object.GetTranslate());
    object.SetUsePhysics(false);
    object.SetAI(new NetworkAI(object));
}

// Projectiles are announced by their weapons.
void MultiplayerGame::ObjectCreatedHandler(RKEvent* event)
{
    const RKNetwork* const network = RKNetwork::GetCurrent();
    auto* const object = Cast<PhysicsObjectClass>(event->GetDestination());
    if (!network || !object || !IsMirrored(*object) || object->IsTypeOf(CT_TORPEDO))
        return;
    // Only this machine's own ship is announced with an owner. For the rest the owner is 0, which
    // selects the plain creation message.
    const bool isOwnShip = object == GetPlayer();
    // The slot has to learn the ship's ID, because SendStateUpdatesTo finds a player's ship, and
    // through it his set, by that ID.
    if (PlayerSlot* const slot = FindSlot(network->GetLocalID()); slot && isOwnShip)
        slot->shipID = object->GetObjID();
    PeerMessage::Send(MakeCreationMessage(*object, isOwnShip ? network->GetLocalID() : 0));
    // A client keeps control of its own ship only. Whatever else it creates is announced first and
    // then follows updates, while the host goes on flying what it creates.
    if (!isOwnShip && !localMachine.IsHost())
        FollowUpdates(*object);
}

void MultiplayerGame::SendObject(PhysicsObjectClass& object, std::int32_t netID)
{
    const auto* const ship = Cast<ShipClass>(&object);
    // A player's ship keeps its owner's net ID here, so a machine that gets it late receives the
    // same kind of message as those that saw it created. Objects that are not ships go with owner
    // 0.
    std::unique_ptr<RKMessage> message = MakeCreationMessage(object, ship ? ship->GetNetPlayerID() : 0);
    message->isAggregate = false;
    PeerMessage::SendTo(netID, std::move(message));
}

// Projectiles come after the ships that they are aimed at, and the holes in the hulls last.
void MultiplayerGame::SendWorld(std::int32_t netID)
{
    std::vector<PhysicsObjectClass*> objects;
    for (const auto& set : g_kSetManager.GetSets())
        for (PhysicsObjectClass* object : set->GetClassObjects<PhysicsObjectClass>())
            if (IsMirrored(*object))
                objects.push_back(object);
    // The partition is stable: within the torpedoes, and within the rest, objects keep the order
    // in which the sets gave them.
    std::ranges::stable_partition(objects, [](const RKObject* object) { return !object->IsTypeOf(CT_TORPEDO); });

    for (PhysicsObjectClass* object : objects)
        SendObject(*object, netID);
    for (PhysicsObjectClass* object : objects)
        if (const auto* const hull = Cast<DamageableObject>(object))
            hull->SendDamageVolumes(netID);
}

// -- State updates ----------------------------------------------------------------------------------------------------

NetPeer MultiplayerGame::DescribePeer(std::int32_t number, const ShipClass* ship, bool usesModem) const
{
    const bool isHost = localMachine.IsHost();
    const MultiplayerWindow* const lobby = MultiplayerWindow::Find();
    // Without a ship there is no target either, so both pointers are null. A host that is not also
    // a client counts as dedicated, and without a lobby window the host is taken not to use a
    // modem.
    return {number, ship, ship ? ship->GetTarget() : nullptr,
            UpdateRate::For({.isHost = isHost,
                             .isDedicated = isHost && !localMachine.IsClient(),
                             .hostUsesModem = lobby && lobby->IsHostUsingModem(),
                             .clientUsesModem = usesModem,
                             .players = GetNumberPlayersInGame()})};
}

// A frame's datagram holds about 13 states. While older ones still wait for a player none are built, or the queue would
// grow without end and he would see an ever older past.
void MultiplayerGame::SendStateUpdates()
{
    RKNetwork* const network = RKNetwork::GetCurrent();
    if (!network)
        return;
    // A client has one receiver, the host, described as number 0, and reports nothing but its own
    // ship. Without a ship, or when no update is due, it sends nothing.
    if (!localMachine.IsHost()) {
        if (ShipClass* const ship = GetPlayer())
            if (auto message = ship->BuildNetUpdateForPeer(DescribePeer(0, ship, g_kVeldanModule.IsModemConnection())))
                PeerMessage::Send(std::move(message));
        return;
    }

    const RKNetGroup* const group = network->GetGroup(PeerMessage::OTHER_PLAYERS);
    for (const PlayerSlot& slot : slots) {
        // A slot whose player is not in the group gets no record and is passed over. Without the
        // group that holds for all slots.
        const RKNetPlayer* const record =
            group && group->IsPlayerInGroup(slot.netID) ? network->GetPlayerList().GetPlayer(slot.netID) : nullptr;
        // The test is made for each player by himself, so one slow connection does not hold up the
        // updates of the others.
        if (record && !record->link.HasUnguaranteedToSend())
            SendStateUpdatesTo(slot);
    }
}

// A player without a ship may look anywhere.
void MultiplayerGame::SendStateUpdatesTo(const PlayerSlot& slot)
{
    // The ship is looked up afresh each time. Once its ID finds nothing, the player counts as
    // having no ship and gets updates from all sets.
    const auto* const ship = GetObjectByID<ShipClass>(slot.shipID);
    const NetPeer peer = DescribePeer(GetNumber(slot), ship, slot.usesModem);
    for (const auto& set : g_kSetManager.GetSets()) {
        if (ship && ship->GetContainingSet() != set.get())
            continue;
        // Each object decides for this peer whether it has something to tell. A null message means
        // that nothing is sent for it this time.
        for (PhysicsObjectClass* object : set->GetClassObjects<PhysicsObjectClass>())
            if (auto message = object->BuildNetUpdateForPeer(peer))
                PeerMessage::SendTo(slot.netID, std::move(message));
    }
}
