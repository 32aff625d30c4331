#pragma once

#include "engine/scene/NiLight.h"
#include "ships/weapons/WeaponPayload.h"
#include "world/objects/PhysicsObjectClass.h"

class DamageableObject;

// The projectile of torpedo tubes and pulse weapons. A script module defines its kind: the module's `Create(torpedo)`
// gives it a model, damage, lifetime and guidance values, both at the launch and after a load.
//
// It homes on its target while its guidance lasts, and hits whatever its path since the last update has crossed, except
// for its parent. If shields only weaken it, it flies on inside them with the rest of its damage.
//
// The sources are split by subject: _Guidance, _Hit and _Net.
class Torpedo : public PhysicsObjectClass, public WeaponPayload {
    RK_CLASS(Torpedo, PhysicsObjectClass, CT_TORPEDO, Creatable{}, OwnHandlers{}, SecondBase<WeaponPayload>{},
             ClassFlags{KEPT_IN_CLASS_LISTS})

    static constexpr float MAX_LIFETIME = 60; // seconds

    explicit Torpedo(std::int32_t id = 0);
    // A new torpedo in no set, which starts to home after `homingDelay` seconds. If the module fails, it has default
    // values and no model.
    static Torpedo* Create(const char* module, const NiPoint3& position, std::uint8_t homingDelay = 0);
    bool IsDefined() const { return isDefined; } // The module's `Create` has succeeded.

    void Update(float time) override;
    void SetContainingSet(SetClass* set) override;
    void DetectCollision(ObjectClass& other) override;
    // It hits as a point, whatever its model is and also without one.
    BoundingBox GetBoundingBox() const override { return {GetWorldLocation(), GetWorldLocation()}; }

    // -- Module and model ---------------------------------------------------------------------------------------------
    const char* GetModuleName() const { return moduleName.Get(); }
    float GetLaunchSpeed() const;
    std::optional<std::string> GetLaunchSound() const;
    float GetPowerCost() const;

    // The glow lights the parent and the target while they are near, which is measured in core sizes.
    void SetTorpedoModel(NiAVObject& model, NiLight* glow, float coreSize);
    void SetBoltModel(NiAVObject& model); // It is kept pointing along the velocity.

    // -- Origin and target --------------------------------------------------------------------------------------------
    std::int32_t GetParentID() const override { return parentID; }
    void SetParent(std::int32_t id) { parentID = id; }
    // Who is credited with a kill: a player in a multiplayer game, otherwise the ID of the firing ship.
    std::int32_t GetPlayerID() const { return playerID; }
    void SetPlayerID(std::int32_t id) { playerID = id; }
    std::int32_t GetTargetID() const override { return targetID; }
    void SetTarget(std::int32_t id) { targetID = id; }
    const NiPoint3& GetTargetOffset() const { return targetOffset; } // In the target's model space.
    void SetTargetOffset(const NiPoint3& offset) { targetOffset = offset; }

    float GetDamage() const { return damage; }
    void SetDamage(float points) { damage = points; }
    float GetLifetime() const { return lifetime; } // Seconds left.
    void SetLifetime(float seconds) { lifetime = seconds; }

    // -- Guidance -----------------------------------------------------------------------------------------------------
    // The turn rate starts at this many radians a second, and falls to 0 as the guidance runs out.
    float GetMaxAngularAccel() const { return maxAngularAccel; }
    void SetMaxAngularAccel(float rate) { maxAngularAccel = rate; }
    float GetGuidanceLifeTime() const { return guidanceLifetime; } // As it was set, not what is left.
    void SetGuidanceLifetime(float seconds) { guidanceLifetime = remainingGuidance = seconds; }
    void Guide(float dt); // One step of homing. The speed stays the same.
    // For the copy of another machine's projectile, which starts late: it steers harder and longer or, if it has no
    // guidance, is aimed anew.
    void CompensateForLag();
    float TurnTowardOrientation(const NiPoint3& forward, const NiPoint3& up) override;

    // Always null: each machine flies its own copy.
    std::unique_ptr<RKMessage> BuildNetUpdateForPeer(const NetPeer& peer) override;

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    void WriteNetBody(RKFileStream& stream) override;
    bool ReadNetHeader(RKFileStream& stream) override;
    bool ReadNetBody(RKFileStream& stream, NetNames& names) override;

private:
    ObjectClass* FindInSet(std::int32_t id) const;
    void RunModule();
    void UpdateLighting();
    void DelayHoming(std::uint8_t seconds);
    void HandleStartHomingEvent(RKEvent* event);

    // _Guidance
    void OrientAlongVelocity();

    // _Hit
    void HitDamageable(DamageableObject& victim);
    void HitPlanet(ObjectClass& planet);
    void Vanish();

    OptionalText moduleName;
    bool isDefined = false, hasBoltModel = false;
    NiPointer<NiLight> light;
    float lightSize = 0;

    std::int32_t parentID = 0, playerID = 0, targetID = 0;
    NiPoint3 targetOffset;
    float damage = 100, lifetime = MAX_LIFETIME;

    float maxAngularAccel = 0.125f, guidanceLifetime = 4, remainingGuidance = 4;
    std::uint8_t homingDelay = 0;
    bool isHoming = true;
    NiPoint3 lastAimPoint; // Where a target that has cloaked was last seen.
    NiPoint3 lastPosition; // Before the last update: the start of the path that is tested for hits.
};
