// How an object is mirrored on the other machines of a multiplayer game: its creation, and its state updates.

#include "world/objects/PhysicsObjectClass.h"
#include "engine/math/NiQuaternion.h"
#include "framework/GameClock.h"
#include "framework/LocalMachine.h"
#include "framework/objects/Record.h"
#include "network/PeerMessage.h"
#include "platform/Format.h"
#include "script/PyEmbed.h"
#include "world/objects/PeerNetState.h"
#include "world/sets/SetManager.h"

// The state is allocated on first use, so an object that takes no part in network traffic carries
// only a null pointer. ForgetPeer tests that pointer itself, because calling this would allocate.
ObjectNetState& PhysicsObjectClass::GetNetState()
{
    if (!netState)
        netState = std::make_unique<ObjectNetState>();
    return *netState;
}

// -- Creation ---------------------------------------------------------------------------------------------------------

void PhysicsObjectClass::WriteNetState(RKFileStream& stream)
{
    // CreateFromNetState reads the type and ID, ReadNetHeader the net type and ReadNetBody the
    // rest. A change to the order or width of a value here has to be made there too.
    stream.WriteInt(GetObjType());
    stream.WriteID(GetObjID());
    stream.WriteChar(static_cast<std::int8_t>(netType));
    WriteNetBody(stream);
}

void PhysicsObjectClass::WriteNetBody(RKFileStream& stream)
{
    Record record(stream, Record::Task::SAVE);
    NiPoint3 translation = GetTranslate();
    NiQuaternion rotation = NiQuaternion::FromMatrix(GetRotation());
    record.Values(translation, rotation.w, rotation.x, rotation.y, rotation.z);
    // The engines of a copy could not slow it down from the speed of a warp.
    stream.WriteVector(IsWarping() ? NiPoint3() : GetVelocity(), false);

    // An object outside a set sends a null set name, and the receiver then only names its copy.
    NetNames names{GetName(), GetContainingSet() ? GetContainingSet()->GetName() : nullptr};
    record.ShortText(names.object);
    record.ShortText(names.set);
}

// Nothing in the world changes before the whole message has been read.
PhysicsObjectClass* PhysicsObjectClass::CreateFromNetState(RKFileStream& stream, const NameCheck& check)
{
    // These tests come before anything is built. The type must be known, creatable and derived
    // from this class, or the static_cast below would be wrong, and the ID must be positive and
    // still free on this machine.
    const ClassRecord* const type = ClassTable::FindByType(stream.ReadInt());
    const std::int32_t id = stream.ReadID();
    if (stream.GetError() || !type || !type->create || !type->IsKindOf(ms_RTTI) || id <= 0 || GetObjectByID(id))
        return nullptr;

    // Owned keeps the object until release, so a refused header, body or name does not leave a
    // half-read copy behind.
    Owned<PhysicsObjectClass> object(static_cast<PhysicsObjectClass*>(type->create(id)));
    NetNames names;
    // The order matters: the header byte precedes the body in the stream, and the check can judge
    // the names only once the body has filled them in.
    if (!object->ReadNetHeader(stream) || !object->ReadNetBody(stream, names) || (check && !check(names)))
        return nullptr;
    const ObjRef<PhysicsObjectClass> created = object.release();
    created->EnterSetUnder(names);
    return created;
}

bool PhysicsObjectClass::ReadNetHeader(RKFileStream& stream)
{
    // Zero is refused because it marks an object that is not mirrored: NeedsNetUpdateForPeer turns
    // such an object down at once.
    netType = stream.ReadChar();
    return !stream.GetError() && netType != 0;
}

bool PhysicsObjectClass::InitFromNetType(const char* module)
{
    constexpr std::int32_t refused = -1;
    // A call that yields no value counts as -1, so a script error and a refusal look the same to
    // the caller. Another result, even 0, is success.
    return PyEmbed_CallFunction<std::int32_t>(module, "InitObject", this, netType).value_or(refused) != refused;
}

bool PhysicsObjectClass::ReadNetBody(RKFileStream& stream, NetNames& names)
{
    constexpr float roundingError = 0.01f;

    Record record(stream, Record::Task::LOAD, Record::Form::MESSAGE);
    NiPoint3 translation;
    NiQuaternion rotation;
    record.Values(translation, rotation.w, rotation.x, rotation.y, rotation.z);
    const NiPoint3 velocity = stream.ReadVector(false);
    record.ShortText(names.object);
    record.ShortText(names.set);
    // The comparison is false for NaN, so a vector with such a component is refused along with one
    // that is too long.
    const auto isPossible = [](const NiPoint3& vector) { return vector.Length() < NetMotion::LONGEST_VECTOR; };
    if (!record.IsOk() || !isPossible(translation) || !isPossible(velocity) ||
        std::abs(rotation.Dot(rotation) - 1) > roundingError)
        return false;

    // From here on the values have passed, so a refused body leaves the object's transform and
    // velocity untouched.
    SetTranslate(translation);
    SetMatrixRotation(rotation.ToMatrix());
    SetVelocity(velocity);
    UpdateNodeOnly();
    // A later update may carry only a DELTA, which counts from an earlier position, so the
    // received state starts with this one.
    GetNetState().received.Start(translation);
    return true;
}

// The newcomer keeps its name, by which the other machines know it. An object that has that name gives way.
void PhysicsObjectClass::EnterSetUnder(const NetNames& names)
{
    // Naming objects and adding them to sets can run handlers, so the object is marked as in use
    // until this method ends.
    const ObjectInUse inUse(this);
    const char* const name = names.object.Get();
    const ObjRef<SetClass> set = names.set ? g_kSetManager.GetSet(*names.set) : nullptr;
    if (BaseObjectClass* const namesake = set && name ? set->GetObject(name) : nullptr) {
        std::string unused;
        // The empty string makes the loop run at least once. If "Drone" and "Drone - D1" are both
        // taken, the older "Drone" becomes "Drone - D2".
        for (int number = 1; unused.empty() || set->GetObject(unused); ++number)
            unused = Format("%s - D%d", name, number);
        namesake->SetName(unused.c_str());
    }
    // Without a set, or if the set refuses the object, it still gets its name.
    if (!set || !set->AddObjectToSet(this, name))
        SetName(name);
}

// -- State updates ----------------------------------------------------------------------------------------------------

bool PhysicsObjectClass::NeedsNetUpdateForPeer(const NetPeer& peer)
{
    constexpr float gapWithoutShip = 1; // seconds

    if (netType == 0)
        return false;
    float gap = gapWithoutShip;
    // This test precedes the comparison of sets, so a peer's target is still sent while it is in a
    // different set from the peer's ship.
    if (this == peer.ship || this == peer.target)
        gap = peer.rate.interval;
    else if (peer.ship && peer.ship->GetContainingSet() != GetContainingSet())
        return false;
    else if (peer.ship)
        gap = peer.rate.GetGap((GetWorldLocation() - peer.ship->GetWorldLocation()).Length());
    // Objects in another set return earlier and do not reach TakeTurn. The fixed gap of one second
    // is left for a peer without a ship, where there is no distance to measure.
    return GetPeerState(peer.number).TakeTurn(gameClock.gameTime, gap, peer.rate);
}

PeerNetState& PhysicsObjectClass::GetPeerState(std::int32_t number)
{
    // The peer's number is the index, so it must lie within the range of peers.
    return GetNetState().peers[static_cast<std::size_t>(number)];
}

void PhysicsObjectClass::ForgetPeer(std::int32_t number)
{
    // Resetting the slot lets the next peer with this number start afresh.
    if (netState)
        GetPeerState(number) = {};
}

NetMotion PhysicsObjectClass::GetNetMotion() const
{
    // The speed is the length of the velocity, so it is not negative here, although NetMotion
    // allows that.
    return {GetWorldLocation(), GetWorldForward(), GetWorldUp(), GetVelocity().Length()};
}

std::unique_ptr<RKMessage> PhysicsObjectClass::BuildNetUpdateForPeer(const NetPeer& peer)
{
    if (!NeedsNetUpdateForPeer(peer))
        return nullptr;
    PeerNetState& state = GetPeerState(peer.number);
    StateUpdate update{.objectID = GetObjID(), .time = gameClock.gameTime};
    state.AddMotion(update, GetNetMotion(), state.Begin(update.time));
    // This sets a section bit, so the host sends a message even if the motion added nothing.
    // Another machine returns null in that case.
    if (localMachine.IsHost())
        update.Add(StateUpdate::CONDITIONS); // empty, for an object without subsystems
    if (!update.sections)
        return nullptr;

    auto message = PeerMessage::Make(SHIP_UPDATE_MESSAGE,
                                     [&](RKFileStream& stream) { update.Write(stream, StateUpdate::Form::OBJECT); });
    // A DELTA does not build on the DELTA before it, so losing a message that carries nothing else
    // does not spoil the later ones.
    message->isGuaranteed = false;
    return message;
}

PhysicsObjectClass::NetUpdateResult PhysicsObjectClass::ApplyNetUpdate(const RKMessage& message)
{
    PeerMessage::Reader stream(message);
    StateUpdate update;
    // The message is read into a local update first, so a malformed one changes nothing in the
    // object.
    if (!update.Read(stream, StateUpdate::Form::OBJECT))
        return NetUpdateResult::MALFORMED;
    GetNetState().received.Apply(update, GetVelocity(), GetAcceleration());
    return NetUpdateResult::APPLIED;
}
