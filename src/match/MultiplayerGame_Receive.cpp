// What this machine does with the messages of the others. Each is read and checked in full before it is relayed or
// changes anything.

#include "match/MultiplayerGame.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "match/GameMessages.h"
#include "network/PeerMessage.h"
#include "network/RKNetwork.h"
#include "network/RKPlayerEvent.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "screens/TopWindow.h"
#include "script/PyEmbed_Import.h"
#include "ships/ShipClass.h"
#include "ships/WarpEvent.h"
#include "ships/properties/ImpulseEngineProperty.h"
#include "ships/subsystems/ImpulseEngineSubsystem.h"
#include "ships/subsystems/RepairSubsystem.h"
#include "ships/weapons/LaunchMessage.h"
#include "ships/weapons/Torpedo.h"
#include "world/collision/CollisionEvent.h"
#include "world/objects/PeerNetState.h"
#include "world/sets/SetManager.h"

static bool IsFromClient(const RKMessage& message) { return message.fromID != RKNetwork::RKNETWORK_HOST_ID; }

static bool IsCreation(const RKMessage& message)
{
    const std::uint8_t opcode = message.GetData()[0];
    return opcode == CREATE_OBJECT_MESSAGE || opcode == CREATE_PLAYER_OBJECT_MESSAGE;
}

// A client speaks only for the ship that it flies. The host speaks for all.
static bool SpeaksFor(const RKMessage& message, const ShipClass* ship)
{
    return !IsFromClient(message) || (ship && ship->GetNetPlayerID() == message.fromID);
}

static bool IsLocalOnly(const RKObject* object) { return object && !PlayerSlot::IsSharedID(object->GetObjID()); }

template <class T> static T* FindSharedObject(std::int32_t id)
{
    return PlayerSlot::IsSharedID(id) ? RKObject::GetObjectByID<T>(id) : nullptr;
}

// The event with its references resolved. Those to objects that the machines do not share are cleared, and the
// destination then counts as lost.
static EventRef ReadEvent(const RKMessage& message)
{
    PeerMessage::Reader stream(message);
    const EventRef event = RKEvent::CreateFromStream(stream);
    if (!event || !RKObject::FixupNow(*event.Get()))
        return nullptr;
    if (IsLocalOnly(event->GetDestination()))
        event->SetDestination(INVALID_DESTINATION);
    if (IsLocalOnly(event->GetSource()))
        event->SetSource(nullptr);
    if (auto* const carrier = Cast<RKObjPtrEvent>(event.Get()); carrier && IsLocalOnly(carrier->GetValue()))
        carrier->SetValue({});
    return event;
}

// A client sends a script's event only to an object that waits for it. Without a destination all who listen to events
// of that type would hear it, such as the screens that show the end of a round. Scripts also listen to repair orders,
// on all machines, and rely on their form.
static bool MayKeepType(const RKEvent& event, const GameMessages::Rule& rule, bool isFromClient)
{
    constexpr std::int32_t hostEvents[] = {ET_ADD_TO_REPAIR_LIST, ET_REPAIR_COMPLETED, ET_REPAIR_CANNOT_BE_COMPLETED,
                                           ET_OBJECT_EXPLODING};
    if (rule.opcode == HOST_EVENT_MESSAGE && std::ranges::count(hostEvents, event.GetEventType()) > 0)
        return true;
    if (rule.eventType == ET_REPAIR_INCREASE_PRIORITY &&
        !(Cast<RepairSubsystem>(event.GetDestination()) && event.IsTypeOf(CT_RK_OBJ_PTR_EVENT)))
        return false;
    if (rule.eventType != GameMessages::Rule::ANY_SCRIPT_TYPE)
        return event.GetEventType() == rule.eventType;
    return event.GetEventType() >= ET_FIRST_SCRIPT_EVENT &&
           (!isFromClient || (event.GetDestination() && event.GetDestination()->HasHandlerFor(event.GetEventType())));
}

// The warp imports the module that the event names. Only the host sends ships out of the game, to no destination or for
// more than a minute.
static bool IsSafeWarp(RKEvent* event, const RKMessage& message)
{
    constexpr float longestWarp = 60; // seconds

    const auto* const warp = Cast<WarpEvent>(event);
    const char* const region = warp ? warp->GetDestinationSetName() : nullptr;
    if (IsFromClient(message) && (!region || warp->GetDuration() > longestWarp))
        return false;
    return !region || (GameMessages::IsRegionName(region) && PyEmbed_HasModule(region));
}

namespace {

// While it lives, new objects are numbered as on that player's machine.
class ForeignIDScope {
public:
    explicit ForeignIDScope(std::int32_t number) { localMachine.SetPlayerNumber(number); }
    ~ForeignIDScope()
    {
        localMachine.SetPlayerNumber(ownNumber);
        localMachine.SetUnusedClientID(ownNextID);
        if (RKObject::GetObjectByID(ownNextID)) // it was created by the last player who had this number
            localMachine.IncrementClientID();
    }

private:
    const std::int32_t ownNumber = localMachine.GetPlayerNumber(), ownNextID = localMachine.GetUnusedClientID();
};

} // namespace

void MultiplayerGame::ReceiveMessageHandler(RKEvent* event)
{
    const RKMessage* const message = GameMessages::Accept(event);
    if (!message || IsTerminating() || isFlooded)
        return;
    const GameMessages::ProcessingScope processing;
    const std::uint8_t opcode = message->GetData()[0];
    if (opcode == CLIENT_READY_MESSAGE)
        return ProcessClientReadyMessage(*message);
    if (!IsMissionRunning())
        return;
    if (!IsWithinLimit(*message))
        return Refuse(*message);

    switch (opcode) {
    case CREATE_OBJECT_MESSAGE:
    case CREATE_PLAYER_OBJECT_MESSAGE: return ProcessCreateObjectMessage(*message);
    case SELF_DESTRUCT_REQUEST_MESSAGE: return ProcessSelfDestructRequestMessage(*message);
    case DELETE_OBJECT_FROM_GAME_MESSAGE: return ProcessDeleteObjectFromGameMessage(*message);
    case CLIENT_COLLISION_MESSAGE: return ProcessClientCollisionMessage(*message);
    case NEW_PLAYER_IN_GAME_MESSAGE: return ProcessNewPlayerInGameMessage(*message);
    case DELETE_PLAYER_FROM_GAME_MESSAGE: return ProcessDeletePlayerFromGameMessage(*message);
    case CREATE_TORP_MESSAGE:
    case CREATE_PULSE_MESSAGE: return ProcessLaunchMessage(*message);
    case SHIP_UPDATE_MESSAGE: return ProcessShipUpdateMessage(*message);
    case VERIFY_ENTER_SET_MESSAGE:
    case VERIFY_EXITED_WARP_MESSAGE: return ProcessVerifyMessage(*message);
    case SEND_OBJECT_MESSAGE: return ProcessSendObjectMessage(*message);
    case DAMAGE_VOLUME_MESSAGE: DamageableObject::ApplyDamageVolumeMessage(*message); return;
    default:
        if (GameMessages::FindRule(opcode)->eventType != GameMessages::Rule::ANY_TYPE)
            ProcessEventMessage(*message);
    }
}

bool MultiplayerGame::IsWithinLimit(const RKMessage& message)
{
    const GameMessages::Rule& rule = *GameMessages::FindRule(message.GetData()[0]);
    const auto take = [&](std::map<std::uint8_t, RateLimit>& limits, double players) {
        return limits.try_emplace(rule.opcode, rule.limit->Times(players)).first->second.Take(Clock::Seconds());
    };
    if (!rule.limit)
        return true;
    if (!localMachine.IsHost())
        return IsCreation(message) || take(hostLimits, MAX_PLAYERS);
    PlayerSlot* const sender = IsFromClient(message) ? FindSlot(message.fromID) : nullptr;
    return !sender || take(sender->messageLimits, 1);
}

// Not to the sender, whose ship would fire twice at home.
void MultiplayerGame::Relay(std::unique_ptr<RKMessage> message, std::int32_t senderID)
{
    if (RKNetwork* const network = RKNetwork::GetCurrent())
        network->SendRKMessageToGroup(RELAY_GROUP, std::move(message), senderID);
}

void MultiplayerGame::Relay(const RKMessage& message)
{
    if (!IsFromClient(message) || !GameMessages::FindRule(message.GetData()[0])->isRelayed)
        return;
    auto copy = std::make_unique<RKMessage>();
    copy->SetData(message.GetData());
    copy->isGuaranteed = true;
    Relay(std::move(copy), message.fromID);
}

// -- Events -----------------------------------------------------------------------------------------------------------

void MultiplayerGame::Dispatch(RKEvent& event)
{
    const ObjRef<RKEvent> outer = std::exchange(receivedEvent, &event);
    g_kEventManager.DispatchEvent(&event);
    receivedEvent = outer;
}

void MultiplayerGame::ProcessEventMessage(const RKMessage& message)
{
    const GameMessages::Rule& rule = *GameMessages::FindRule(message.GetData()[0]);
    const EventRef event = ReadEvent(message);
    if (!event || event->HasLostDestination())
        return;
    // What a script's event may be addressed to is for its handlers to check.
    if (rule.eventType != GameMessages::Rule::ANY_SCRIPT_TYPE && !SpeaksFor(message, GetAddressedShip(*event.Get())))
        return;
    if (rule.replacesEventType)
        event->SetEventType(rule.eventType);
    else if (!MayKeepType(*event.Get(), rule, IsFromClient(message)))
        return;
    if (event->GetEventType() == ET_START_WARP) {
        const ShipClass* const ship = GetAddressedShip(*event.Get());
        if (!ship || ship->IsLocalPlayerShip() || !IsSafeWarp(event, message))
            return;
        EndWarpOf(*ship); // or they could be piled up
    }
    Relay(message);
    Dispatch(*event.Get());
}

void MultiplayerGame::ProcessNewPlayerInGameMessage(const RKMessage& message)
{
    const EventRef event = ReadEvent(message);
    if (const auto* const arrival = Cast<RKPlayerEvent>(event.Get()))
        Dispatch(*EventRef(NewPlayerEvent(ET_NEW_PLAYER_IN_GAME, this, arrival->GetPlayerID())).Get());
}

void MultiplayerGame::ProcessDeletePlayerFromGameMessage(const RKMessage& message)
{
    constexpr std::size_t longestName = 255;

    PeerMessage::Reader stream(message);
    const std::string name = stream.ReadCharacters(stream.ReadInt());
    if (!stream.GetError())
        ShowPlayerNotice("Delete Player", name.substr(0, longestName));
}

// In units a second. Nobody has to believe that what a player sends is faster than its engines make it.
static float GetTopSpeed(const ShipClass* ship)
{
    const auto* const engines = ship ? ship->GetImpulseEngineSubsystem() : nullptr;
    return engines && engines->GetProperty() ? engines->GetProperty()->maxSpeed * PoweredSubsystem::MAX_PERCENTAGE : 0;
}

// As far as this machine has seen it.
static float GetSpeedBeforeCollision(ShipClass& ship)
{
    constexpr float slack = 1;

    const float speed = ship.IsPlayerShip() && !ship.IsLocalPlayerShip()
                            ? std::min(ship.GetNetState().received.GetRecentSpeed(), GetTopSpeed(&ship))
                            : ship.GetVelocity().Length();
    return speed + slack;
}

// The force with which the two collide head-on. Without another ship: with something as fast and much heavier.
static float GetHardestBlow(ShipClass& ship, ShipClass* other)
{
    const float masses = other ? ship.GetMass() + other->GetMass() : 0;
    const float mass = masses > 0 ? ship.GetMass() * other->GetMass() / masses : ship.GetMass();
    return 2 * mass * (GetSpeedBeforeCollision(ship) + GetSpeedBeforeCollision(other ? *other : ship));
}

// Where two players' ships meet, both machines report it. Only the reports of the one that was first count.
bool MultiplayerGame::IsFirstToReport(const ShipClass& ship, const ShipClass& other)
{
    const double now = Clock::Seconds(), oldest = now - 3;
    std::erase_if(collisions, [oldest](const Collision& collision) { return collision.time < oldest; });
    const auto isReportedBy = [&](const ShipClass& reporter, const ShipClass& met) {
        return std::ranges::any_of(collisions, [&](const Collision& collision) {
            return collision.reporterID == reporter.GetObjID() && collision.otherID == met.GetObjID();
        });
    };
    if (isReportedBy(other, ship))
        return false;
    collisions.push_back({ship.GetObjID(), other.GetObjID(), now});
    return true;
}

// Each player reports the collisions of his own ship. A report says little more than that it has met another one: both
// take the same blow, which is no harder than they can have flown.
void MultiplayerGame::ProcessClientCollisionMessage(const RKMessage& message)
{
    constexpr float widestGap = 26; // between the hulls, which have moved on while the message was on its way

    const EventRef event = ReadEvent(message);
    auto* const collision = Cast<CollisionEvent>(event.Get());
    ShipClass* const ship = GetShipFromPlayerID(message.fromID);
    if (!collision || !ship || collision->GetDestination() != ship || collision->GetCollisionForce() < 0)
        return;
    auto* const other = Cast<ShipClass>(collision->GetSource());
    const auto canHaveMet = [&](const ShipClass& met) {
        return ship->SharesSetWith(&met) && (met.GetWorldLocation() - ship->GetWorldLocation()).Length() <
                                                widestGap + met.GetRadius() + ship->GetRadius();
    };
    if (other && (!canHaveMet(*other) || !IsFirstToReport(*ship, *other)))
        return;

    collision->PointsToWorld();
    const float force = std::min(collision->GetCollisionForce(), GetHardestBlow(*ship, other));
    const auto strike = [&](ShipClass& struck, ShipClass* by) {
        auto* const blow = NewEvent<CollisionEvent>(ET_HOST_OBJECT_COLLISION, by, &struck);
        blow->SetPoints(collision->GetPoints());
        blow->SetCollisionForce(force);
        g_kEventManager.AddEvent(blow);
    };
    strike(*ship, other);
    if (other && !other->IsLocalPlayerShip()) // whose collisions this machine sees itself
        strike(*other, ship);
}

void MultiplayerGame::ProcessSelfDestructRequestMessage(const RKMessage& message)
{
    if (ShipClass* const ship = GetShipFromPlayerID(message.fromID))
        ship->DestroySystem(ship->GetHull<ShipSubsystem>());
}

// -- Objects ----------------------------------------------------------------------------------------------------------

// The class type and the ID of the object that a creation message describes.
static std::pair<std::int32_t, std::int32_t> ReadTypeAndID(const RKMessage& message)
{
    PeerMessage::Reader stream(message);
    stream.ReadCharacters(stream.GetOpcode() == CREATE_PLAYER_OBJECT_MESSAGE ? 2 : 1);
    const std::int32_t classType = stream.ReadInt();
    return {classType, stream.ReadID()};
}

// A client creates objects in its own block, and no ship for another player.
bool MultiplayerGame::MayCreate(const RKMessage& message, std::int32_t number, std::int32_t ownerID) const
{
    constexpr std::ptrdiff_t most = 16; // objects of one player

    const bool isPlayerShip = message.GetData()[0] == CREATE_PLAYER_OBJECT_MESSAGE;
    const auto [classType, id] = ReadTypeAndID(message);
    if (number >= MAX_PLAYERS || !PlayerSlot::IsSharedID(id) || PlayerSlot::GetNumberFromID(id) != number ||
        (isPlayerShip && classType != CT_SHIP))
        return false;
    if (!IsFromClient(message))
        return true;
    const PlayerSlot* const sender = FindSlot(message.fromID);
    if (!sender || GetNumber(*sender) != number)
        return false;
    if (isPlayerShip)
        return ownerID == message.fromID;
    return classType != CT_TORPEDO &&
           most > std::ranges::count_if(GetAllObjects<PhysicsObjectClass>(), [&](auto* object) {
               return PlayerSlot::GetNumberFromID(object->GetObjID()) == number;
           });
}

// A guest leaves a host who fills its memory. What it creates by itself, such as asteroids, does not count.
void MultiplayerGame::CountReceived(PhysicsObjectClass* object)
{
    constexpr std::ptrdiff_t most = 1000, mostShips = 300; // an honest match has some hundred torpedoes and few ships

    if (localMachine.IsHost() || !object)
        return;
    fromOthers.emplace_back(object);
    std::erase_if(fromOthers, [](const auto& one) { return !one; });
    const auto isShip = [](const auto& one) { return one->IsTypeOf(CT_SHIP); };
    isFlooded = std::ssize(fromOthers) > most || std::ranges::count_if(fromOthers, isShip) > mostShips ||
                (isShip(fromOthers.back()) && !shipLimit.Take(Clock::Seconds()));
    if (isFlooded)
        RKNetwork::GetCurrent()->Disconnect();
}

// What the other machines do not get shall not be on the creator's either.
void MultiplayerGame::Refuse(const RKMessage& creation)
{
    if (!IsFromClient(creation) || !IsCreation(creation))
        return;
    if (const std::int32_t id = ReadTypeAndID(creation).second; !GetObjectByID(id))
        PeerMessage::SendTo(creation.fromID, MakeDeletionMessage(id));
}

// Within this call, so that its IDs are free.
static void DeleteNow(PhysicsObjectClass& object)
{
    const ObjectInUse inUse(&object);
    if (SetClass* const set = object.GetContainingSet())
        set->RemoveObjectByID(object.GetObjID());
    g_kEventManager.DispatchEvent(EventRef(NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, &object)));
    object.RequestDestroy(); // the event only queues the deletion
}

// IDs count up, and a new player's begin where his predecessor's did. Where messages come late and in heaps, that one's
// ships may not be gone yet. The new ship could then not be created, or its subsystems would get other IDs than
// elsewhere.
void MultiplayerGame::VacateIDsFrom(std::int32_t id)
{
    const std::vector<PhysicsObjectClass*> all = GetAllObjects<PhysicsObjectClass>();
    for (PhysicsObjectClass* old : std::vector<ObjRef<PhysicsObjectClass>>(all.begin(), all.end()))
        if (old && old->GetObjID() >= id && IsLeaving(*old) &&
            PlayerSlot::GetNumberFromID(old->GetObjID()) == PlayerSlot::GetNumberFromID(id))
            DeleteNow(*old);
}

// An object of a client keeps the name that it has there. But it takes none away from the other players or from what
// they and the host have created: missions find objects by name, and a ship cannot enter a region in which its name is
// taken. The creator's machine numbers its own object in the same way when it gets the one that has the name.
std::string MultiplayerGame::FindFreeName(const std::string& original, const PlayerSlot& creator) const
{
    const RKString shown = ToShownName(original);
    const std::string wanted = shown.GetLength() > 0 ? shown.GetCString() : "Unknown";
    RKNetwork* const network = RKNetwork::GetCurrent();
    const RKNetPlayer* const record = network ? network->GetPlayerList().GetPlayer(creator.netID) : nullptr;
    std::string name = wanted;
    const auto isTakenIn = [&](const auto& set) {
        BaseObjectClass* const namesake = set->GetObject(name);
        const auto* const object = Cast<ObjectClass>(namesake);
        // A dying ship does not keep its name: it may be this player's own, from before he left and came back.
        return namesake && !(object && (IsLeaving(*object) ||
                                        PlayerSlot::GetNumberFromID(object->GetObjID()) == GetNumber(creator)));
    };
    const auto isTaken = [&] {
        return (record && network->IsNameTaken(name, *record)) ||
               std::ranges::any_of(g_kSetManager.GetSets(), isTakenIn);
    };
    for (int i = 1; isTaken(); ++i)
        name = Format("%.100s - D%d", wanted.c_str(), i);
    return name;
}

void MultiplayerGame::ProcessCreateObjectMessage(const RKMessage& message)
{
    PeerMessage::Reader stream(message);
    const bool isPlayerShip = stream.GetOpcode() == CREATE_PLAYER_OBJECT_MESSAGE;
    const std::int32_t number = stream.ReadChar(), ownerID = isPlayerShip ? stream.ReadChar() : 0;
    if (!MayCreate(message, number, ownerID))
        return Refuse(message);
    VacateIDsFrom(ReadTypeAndID(message).second);
    const PlayerSlot* const sender = FindSlot(message.fromID); // only on the host
    PhysicsObjectClass::NameCheck check;
    if (sender)
        check = [&](PhysicsObjectClass::NetNames& names) {
            if (names.object)
                names.object = FindFreeName(*names.object, *sender).c_str();
            // In no region it would outlast the round, and new players would not be told of it.
            return names.set && g_kSetManager.GetSet(*names.set);
        };
    PhysicsObjectClass* const object = [&] {
        const ForeignIDScope scope(number);
        return PhysicsObjectClass::CreateFromNetState(stream, check);
    }();
    if (!object)
        return Refuse(message);

    if (isPlayerShip) {
        static_cast<ShipClass&>(*object).SetNetPlayerID(ownerID);
        if (PlayerSlot* const slot = FindSlot(ownerID))
            slot->shipID = object->GetObjID();
    } else if (sender) { // or it could be shot at the others
        const float speed = object->GetVelocity().Length(), topSpeed = GetTopSpeed(Cast<ShipClass>(object));
        if (speed > topSpeed)
            object->SetVelocity(object->GetVelocity() * (topSpeed / speed));
    }
    if (sender)
        Relay(MakeCreationMessage(*object, ownerID), message.fromID);
    if (!object->IsTypeOf(CT_TORPEDO) && (isPlayerShip || !localMachine.IsHost()))
        FollowUpdates(*object);
    CountReceived(object);
}

void MultiplayerGame::ProcessLaunchMessage(const RKMessage& message)
{
    const std::optional<LaunchMessage> launch = LaunchMessage::Read(message);
    auto* const weapon = launch ? FindSharedObject<ShipSubsystem>(launch->weaponID) : nullptr;
    if (!weapon || !SpeaksFor(message, weapon->GetParentShip()))
        return;
    if (IsFromClient(message)) {
        PlayerSlot* const sender = FindSlot(message.fromID);
        if (launch->playerID != message.fromID || !sender || !sender->launchLimits.Take(*weapon, Clock::Seconds()))
            return;
    }
    Relay(message);
    CountReceived(launch->Apply());
}

void MultiplayerGame::ProcessShipUpdateMessage(const RKMessage& message)
{
    auto* const object = FindSharedObject<PhysicsObjectClass>(PeerMessage::Reader(message).ReadID());
    if (!object || !SpeaksFor(message, Cast<ShipClass>(object)) ||
        object->ApplyNetUpdate(message) != PhysicsObjectClass::NetUpdateResult::SHIP_DATA_DIFFERS)
        return;
    if (const TopWindow* const top = TopWindow::GetTopWindow())
        g_kEventManager.AddEvent(
            NewPlayerEvent(ET_PLAYER_BOOT_EVENT, top->FindMainWindow(MWT_MULTIPLAYER), message.fromID));
}

void MultiplayerGame::ProcessDeleteObjectFromGameMessage(const RKMessage& message)
{
    if (auto* const object = FindSharedObject<ObjectClass>(PeerMessage::Reader(message).ReadID()))
        DeleteLocally(*object);
}

void MultiplayerGame::ProcessSendObjectMessage(const RKMessage& message)
{
    auto* const object = FindSharedObject<PhysicsObjectClass>(PeerMessage::Reader(message).ReadID());
    if (!object || !IsMirrored(*object))
        return;
    SendObject(*object, message.fromID);
    if (const auto* const hull = Cast<DamageableObject>(object))
        hull->SendDamageVolumes(message.fromID);
}

// A ship has entered a set on the host. A copy that is still warping will get there by itself.
void MultiplayerGame::ProcessVerifyMessage(const RKMessage& message)
{
    PeerMessage::Reader stream(message);
    const std::int32_t id = stream.ReadID();
    const std::optional<std::string> setName =
        stream.GetOpcode() == VERIFY_EXITED_WARP_MESSAGE ? stream.ReadSizedString() : std::optional<std::string>();
    if (stream.GetError() || !PlayerSlot::IsSharedID(id))
        return;
    const auto* const known = GetObjectByID<ObjectClass>(id);
    if (!known || IsLeaving(*known))
        return PeerMessage::Send(PeerMessage::Make(SEND_OBJECT_MESSAGE, [id](RKFileStream& out) { out.WriteID(id); }));

    auto* const ship = GetObjectByID<ShipClass>(id);
    SetClass* const set = setName ? g_kSetManager.GetSet(*setName) : nullptr;
    if (ship && set && !ship->IsWarping() && ship->GetContainingSet() != set)
        set->AddObjectToSet(ship, ship->GetName());
}
