// Damage volumes: where they come from, and how they reach other machines.

#include "world/objects/DamageableObject.h"
#include "framework/objects/Record.h"
#include "framework/streams/RKBufferStream.h"
#include "network/RKMessage.h"
#include "network/RKNetwork.h"
#include "world/collision/CollisionEvent.h"
#include "world/lod/ModelInstance.h"

#include <algorithm>
#include <cmath>

// -- New hits ---------------------------------------------------------------------------------------------------------

void DamageableObject::AddDamage(const NiAVObject& where, float radius, float strength)
{
    AddModelDamageVolume(ToModelSpace(where.GetWorld().translation), radius, strength);
}

void DamageableObject::AddModelDamageVolume(const NiPoint3& modelPoint, float radius, float strength)
{
    if (!instance)
        return;
    // Converts lengths from world units to those of the model file. With a node scale of 1, a
    // model scale of 0.01 and a modifier of 1, a radius of 0.5 becomes 50. A scale of zero or less
    // adds no volume, as the division would have no useful result.
    const float worldScale = GetNode()->GetWorld().scale * instance->GetScale();
    if (worldScale > 0)
        AddDamageVolume({instance->GetNode().GetLocal().ApplyInverse(modelPoint),
                         radius * damageRadiusModifier / worldScale, strength * damageStrengthModifier});
}

void DamageableObject::SetVisibleDamageRadiusModifier(float factor)
{
    // A NaN or infinite factor would spoil the radius of later hits, so the former one stays in
    // force.
    if (std::isfinite(factor))
        damageRadiusModifier = factor;
}

void DamageableObject::SetVisibleDamageStrengthModifier(float factor)
{
    if (std::isfinite(factor))
        damageStrengthModifier = factor;
}

// The more a collision changes the object's speed, the wider the dent at each point of contact.
void DamageableObject::CollisionEffectHandler(RKEvent* event)
{
    constexpr float smallestRadius = 0.1f, largestRadius = 0.5f, radiusPerSpeed = 0.1f, strength = 6000;

    if (const auto* const collision = Cast<CollisionEvent>(event)) {
        // The force of the event is a mass times a change of speed, so dividing by the mass gives
        // the speed; a massless object counts as unchanged.
        const float speedChange = GetMass() != 0 ? collision->GetCollisionForce() / GetMass() : 0;
        for (const NiPoint3& point : collision->GetPoints()) {
            const float share = speedChange / static_cast<float>(collision->GetPoints().size());
            // A change of speed of 6 over two points gives each a share of 3 and a radius of 0.1 +
            // 0.3 = 0.4. A change of 10 at one point would give 1.1 and is held at 0.5, while even
            // a contact without force leaves a dent of 0.1.
            AddModelDamageVolume(ToModelSpace(point), std::min(smallestRadius + share * radiusPerSpeed, largestRadius),
                                 strength);
        }
    }
    // Stands outside the condition, so that the remaining handlers get the event whatever its
    // class.
    CallNextHandler(event);
}

// -- The volumes of the model -----------------------------------------------------------------------------------------

void DamageableObject::AddDamageVolume(const MetaVolume& volume)
{
    if (!instance || !volume.IsValid())
        return;
    instance->AddDamageVolume(volume);
    // The volume is only recorded so far; the scheduled refresh cuts it into the meshes later.
    ScheduleDamageRefresh();
}

std::span<const MetaVolume> DamageableObject::GetDamageVolumes() const
{
    // The span owns nothing, so do not keep it while volumes are added or the model is replaced.
    return instance ? instance->GetDamageVolumes() : std::span<const MetaVolume>();
}

void DamageableObject::RemoveVisibleDamage()
{
    if (!instance || !instance->GetModel())
        return;
    // Holes are not filled one by one: a new instance of the same model takes the place of the
    // damaged one. Textures that were replaced on the old instance must then be applied again.
    InstallInstanceOf(*instance->GetModel());
    RefreshReplacedTextures();
    OnHolesChanged();
}

// -- Messages ---------------------------------------------------------------------------------------------------------

namespace {

struct DamageVolumeMessage {
    // MakeDamageVolumeMessages sizes its buffer by this, so it has to change along with the fields
    // in Transfer.
    static constexpr std::int32_t BYTES = 14;

    std::uint8_t opcode = 0;
    std::int32_t objectID = 0;
    NiPoint3 center;
    float radius = 0, strength = 0;

    // Serves both directions, so sender and receiver agree on the order of the fields. The result
    // is false if the record has failed, for instance on a message that is too short.
    bool Transfer(RKFileStream& stream, Record::Task task)
    {
        Record record(stream, task, Record::Form::MESSAGE);
        record.Values(opcode, objectID);
        record.PackedVector(center);
        record.PackedFloat(radius);
        record.PackedFloat(strength);
        return record.IsOk();
    }
};

} // namespace

// They share datagrams. A fight leaves hundreds of holes, and with one in each frame's datagram a new player would hear
// of no death or hit for many seconds, since all guaranteed messages that follow wait for them.
std::vector<std::unique_ptr<RKMessage>> DamageableObject::MakeDamageVolumeMessages() const
{
    std::vector<std::unique_ptr<RKMessage>> messages;
    for (const MetaVolume& volume : GetDamageVolumes()) {
        char bytes[DamageVolumeMessage::BYTES];
        RKBufferStream stream(bytes, sizeof bytes);
        DamageVolumeMessage{DAMAGE_VOLUME_MESSAGE, GetObjID(), volume.GetCenter(), volume.GetRadius(),
                            volume.GetStrength()}
            .Transfer(stream, Record::Task::SAVE);

        RKMessage& message = *messages.emplace_back(std::make_unique<RKMessage>());
        message.SetDataFromStream(stream);
        // Nothing here sends a volume a second time, so a lost message would leave the receiver
        // without that hole.
        message.isGuaranteed = true;
    }
    return messages;
}

void DamageableObject::SendDamageVolumes(std::int32_t netID) const
{
    // Without a current network nothing is sent. Otherwise each message is moved into the call
    // that sends it.
    if (RKNetwork* const network = RKNetwork::GetCurrent())
        for (std::unique_ptr<RKMessage>& message : MakeDamageVolumeMessages())
            network->SendRKMessage(netID, std::move(message));
}

bool DamageableObject::ApplyDamageVolumeMessage(const RKMessage& message)
{
    DamageVolumeMessage content;
    if (!content.Transfer(message.GetBufferStream(), Record::Task::LOAD) || content.opcode != DAMAGE_VOLUME_MESSAGE)
        return false;
    auto* const object = RKObject::GetObjectByID<DamageableObject>(content.objectID);
    const MetaVolume volume(content.center, content.radius, content.strength);
    // Checked here although AddDamageVolume tests the volume too, as that method drops a bad one
    // silently and the caller has to learn of it.
    if (!object || !volume.IsValid())
        return false;
    // The values are already in the units of the model file and include the sender's modifiers.
    // Going through AddModelDamageVolume would scale them twice.
    object->AddDamageVolume(volume);
    // This also holds for an object without a level-of-detail model, where AddDamageVolume has
    // changed nothing.
    return true;
}
