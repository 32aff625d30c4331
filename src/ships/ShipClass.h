#pragma once

#include "ships/ModelCopy.h"
#include "ships/ShipSubsystemTable.h"
#include "world/objects/DamageableObject.h"

class AtmosphereEffect;
class BlinkingLightProperty;
class CloakingSubsystem;
class CollisionEvent;
class HullClass;
class ImpulseEngineSubsystem;
class PhaserSystem;
class PowerSubsystem;
class PulseWeaponSystem;
class RepairSubsystem;
class SensorSubsystem;
class ShieldClass;
class ShieldPatchParticles;
class ShipProperty;
class TorpedoSystem;
class TractorBeamSystem;
class WarpEngineSubsystem;
class WeaponSystem;

// A ship or station: a damageable object that consists of subsystems and flies by helm orders.
//
// A new ship is empty. Put the properties of its hardpoint module into its property set and call `SetupProperties`
// once; that builds the subsystems. Whatever needs a subsystem that the ship lacks does nothing and reads 0, false or
// null.
//
// The sources are split by subject: _Build (subsystems from properties), _Helm (speed and turns), _InSystemWarp,
// _CloakAndWarp, _Targeting, _Command (weapon groups, alert level, AI), _Hits, _Damage, _Collisions, _Death, _Effects
// (sounds, shield glow, atmosphere), _Net (multiplayer) and _Record (saved games).
class ShipClass : public DamageableObject {
    RK_CLASS(ShipClass, DamageableObject, CT_SHIP, Creatable{}, OwnHandlers{}, ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit ShipClass(std::int32_t id = 0);
    explicit ShipClass(const char* model);
    ~ShipClass() override;

    void Update(float time) override;

    // -- Building -----------------------------------------------------------------------------------------------------
    // Takes ownership and schedules the subsystem, nothing more. Ignores one that has an owner already.
    void AddSubsystem(ShipSubsystem* subsystem) { subsystems.Add(subsystem); }
    ShipProperty* GetShipProperty() const;

    // -- Subsystems ---------------------------------------------------------------------------------------------------
    const ShipSubsystem::List& GetSubsystems() const { return subsystems.GetTopLevel(); }
    ShipSubsystemTable& GetSubsystemTable() { return subsystems; }
    const ShipSubsystemTable& GetSubsystemTable() const { return subsystems; }
    // Searches the top-level subsystems and their direct children.
    ShipSubsystem* GetSubsystemByProperty(const SubsystemProperty* property) const;

    // The principal subsystems. These are templates only so that this header need not include twelve others: call them
    // without arguments, and include the header of the class that you ask for.
    template <class T = PowerSubsystem> T* GetPowerSubsystem() const { return Get<T>(Principal::POWER); }
    template <class T = HullClass> T* GetHull() const { return Get<T>(Principal::HULL); }
    template <class T = ShieldClass> T* GetShields() const { return Get<T>(Principal::SHIELDS); }
    template <class T = TorpedoSystem> T* GetTorpedoSystem() const { return Get<T>(Principal::TORPEDOES); }
    template <class T = PhaserSystem> T* GetPhaserSystem() const { return Get<T>(Principal::PHASERS); }
    template <class T = PulseWeaponSystem> T* GetPulseWeaponSystem() const { return Get<T>(Principal::PULSE_WEAPONS); }
    template <class T = SensorSubsystem> T* GetSensorSubsystem() const { return Get<T>(Principal::SENSORS); }
    template <class T = ImpulseEngineSubsystem> T* GetImpulseEngineSubsystem() const
    {
        return Get<T>(Principal::IMPULSE_ENGINES);
    }
    template <class T = WarpEngineSubsystem> T* GetWarpEngineSubsystem() const
    {
        return Get<T>(Principal::WARP_ENGINE);
    }
    template <class T = TractorBeamSystem> T* GetTractorBeamSystem() const { return Get<T>(Principal::TRACTOR_BEAMS); }
    template <class T = RepairSubsystem> T* GetRepairSubsystem() const { return Get<T>(Principal::REPAIR); }
    template <class T = CloakingSubsystem> T* GetCloakingSubsystem() const { return Get<T>(Principal::CLOAK); }

    // -- Helm: speed. Orders need impulse engines; values that are not finite are ignored -----------------------------
    // Holds `level` (-1 to 1) times the current top speed along the direction, until another order replaces it.
    void SetImpulse(float level, const NiPoint3& direction, DirectionType frame);
    // Stores the speed as a share of the present top speed, so the ship slows down when it loses power later.
    void SetSpeed(float speed, const NiPoint3& direction, DirectionType frame);
    float GetImpulse() const { return impulse.level; }
    bool IsReverse() const;
    // Replaces the impulse order by a constant acceleration within the engines' limit. No top speed applies.
    void SetAccelerationXYZ(float x, float y, float z);
    void SetDisabledEngineDeceleration(float deceleration); // How fast the ship coasts to a stop without engines.
    void CompleteStop();

    // -- Helm: turning. Angular velocities and rotations are turn vectors, see Turn.h ---------------------------------
    // Holds that angular velocity until a planned turn replaces it. The order keeps the angular direction type that the
    // ship has at this moment, and planned turns and hits leave that at world space: set it first.
    void SetTargetAngularVelocityDirect(const NiPoint3& velocity);
    void SetTargetAngularVelocityFraction(const NiPoint3& fraction); // Of the engines' maximum.
    RKPoint3 GetTargetAngularVelocityRK() const;                     // As such a fraction.

    // Planned turns, in world space. Each ends at rest and returns its duration in seconds.
    float TurnTowardLocation(const NiPoint3& location);
    float TurnTowardDirection(const NiPoint3& direction);
    float TurnTowardOrientation(const NiPoint3& forward, const NiPoint3& up) override;
    // If either up vector is zero, both are ignored.
    float TurnDirectionsToDirections(const NiPoint3& currentForward, const NiPoint3& wantedForward,
                                     const NiPoint3& currentUp, const NiPoint3& wantedUp);
    float TurnTowardDifference(const NiPoint3& rotation);

    // -- In-system warp: ET_IN_SYSTEM_WARP reports its start and end --------------------------------------------------
    // Flies straight to `distance` from the destination's surface. The warp ends 50 units from any hull on the way, and
    // does not start that close to one; the result is then false. If the bow points elsewhere, the ship only starts to
    // turn at full impulse and the result is true: call again until it is on course.
    bool InSystemWarp(ObjectClass* destination, float distance);
    void StopInSystemWarp();
    bool IsDoingInSystemWarp() const { return inSystemWarp.isActive; }

    // -- Cloak, and warp between sets ---------------------------------------------------------------------------------
    bool IsCloaked() const;
    bool IsCloakEngaged() const; // Cloaked, cloaking or decloaking.
    void StopCloaking();         // Does nothing unless the ship is cloaked or cloaking.
    bool IsWarping() const override;
    void UpdateHidden(); // All but the player's are hidden while they are cloaked, and in the warp set.
    ModelCopy& GetModelCopy() { return modelCopy; }
    void RefreshNode() override;
    // An AI that is given during a warp starts on arrival.
    std::int32_t SetAI(ArtificialIntelligence* ai, bool keepOld = true, bool notify = true) override;
    void ClearAI(bool deleteIt = true, ArtificialIntelligence* ai = nullptr) override;

    // -- Sensors ------------------------------------------------------------------------------------------------------
    bool SharesSetWith(const ObjectClass* other) const
    {
        return other && GetContainingSet() && other->GetContainingSet() == GetContainingSet();
    }
    bool CanSee(const ObjectClass& other) const override;
    bool IsObjectKnown(const ObjectClass& other) const override;
    bool CanTargetObject(const ObjectClass* other) const override;

    // -- Targeting: ET_TARGET_WAS_CHANGED, ET_TARGETED_SUBSYSTEM_CHANGED and ET_TARGET_OFFSET_CHANGED report changes --
    ObjectClass* GetTarget() const; // Forgets a target that has left the ship's set.
    bool IsTargeting(const ObjectClass& other) const override { return target.Get() == &other; }
    // A new target stops all weapons. The same one only sets the target subsystem. An object needs a name to be a
    // target.
    void SetTargetObject(ObjectClass* object, ShipSubsystem* subsystem = nullptr);
    void SetTarget(const char* name); // Both clear the target if the ship's set has no such object.
    void SetTargetByID(std::int32_t id);
    ObjectClass* GetNextTarget(); // Makes the next object that can be targeted the target. Null if there is none.

    ShipSubsystem* GetTargetSubsystem() const { return targetSubsystem; }
    void SetTargetSubsystem(ShipSubsystem* subsystem); // Null stands for the target's hull.
    // The aim point in the target's model space: the target subsystem's damage point, unless an offset is in use.
    RKPoint3 GetTargetOffsetRK();
    void UseTargetOffsetRK(bool use, const NiPoint3* offset = nullptr);

    // -- Weapon systems -----------------------------------------------------------------------------------------------
    // Phasers, torpedoes, pulse weapons and tractor beams. On a ship without phasers the pulse weapons are primary.
    enum WeaponGroup : std::int32_t { WG_INVALID, WG_PRIMARY, WG_SECONDARY, WG_TERTIARY, WG_TRACTOR };

    std::array<WeaponSystem*, 4> GetPrincipalWeaponSystems() const; // In that order; null for those that it lacks.
    WeaponSystem* GetWeaponSystemGroup(std::int32_t group) const;
    WeaponGroup GetWeaponGroupForSystem(const WeaponSystem* system) const;
    void StopFiringWeapons(const WeaponSystem* except = nullptr);
    void UpdateBeams(float dt) override;

    // -- Alert level and AI -------------------------------------------------------------------------------------------
    enum AlertLevel : std::int32_t { GREEN_ALERT, YELLOW_ALERT, RED_ALERT };

    AlertLevel GetAlertLevel() const { return alertLevel; }
    void SetAlertLevel(std::int32_t level); // Shields are on from yellow alert, weapons at red. Ignores other values.
    // When its AI is done the ship stops and ceases fire. Each call spares it one such stop; it still ceases fire.
    void IncrementAIDoneIgnore() { ++aiDoneIgnoreCount; }

    // -- Shape --------------------------------------------------------------------------------------------------------
    struct Ellipsoid { // Along the ship's axes, relative to its origin, in world units.
        NiPoint3 center, semiAxes;
    };
    Ellipsoid GetShieldEllipsoid() const; // Encloses the model's box. Zero without a model.
    BoundingBox GetBoundingBox() const override;

    // -- State --------------------------------------------------------------------------------------------------------
    bool IsPlayerShip() const override; // In a multiplayer game: any player's.
    bool IsLocalPlayerShip() const;
    std::int32_t GetNetPlayerID() const { return netPlayerID; } // 0: no player flies it.
    void SetNetPlayerID(std::int32_t id) { netPlayerID = id; }
    std::int32_t GetAffiliation() const { return affiliation; }
    void SetAffiliation(std::int32_t team) { affiliation = team; }
    bool IsDocked() const { return docked; }
    void SetDocked(bool on) { docked = on; }
    bool IsTargetable() const override { return targetable; }
    void SetTargetable(bool on); // The player loses a target that can no longer be targeted.
    const char* GetEngineSound() const override;
    // The projectors whose beams touch this ship. Those that have died read as null.
    const std::vector<ObjRef<ShipSubsystem>>& GetTractorBeamsHitting() const { return tractorBeamsHitting; }

    // -- Hits and damage. Anything that deals damage can run the death script -----------------------------------------
    // Unless `modelOnly` is set, the test notes the shield facing that it has met. The next `WeaponHit` uses that note
    // up: with it the hit goes to the facing, without it to the hull.
    bool SegmentHitTest(const NiPoint3& start, const NiPoint3& end, NiPoint3& point, NiPoint3& normal,
                        bool modelOnly = false) override;
    std::int32_t GetLastShieldFacingHit() const { return lastShieldFacingHit; } // -1 for none.
    void SetLastShieldFacingHit(std::int32_t facing) { lastShieldFacingHit = facing; }
    bool WeaponHit(const NiPoint3& start, const NiPoint3& end, const NiPoint3& point, const NiPoint3& normal,
                   float& damage, const WeaponPayload& payload, RKObject* weapon, ObjectClass* firingObject) override;
    // Damages the subsystems within the radius. What they cannot absorb is the strength of the hole.
    void AddDamage(const NiAVObject& where, float radius, float strength) override;
    void TakeSplash(const NiPoint3& modelCenter, float damage, float radius, DamageableObject* source) override;
    bool TestCollision(DamageableObject& other, CollisionRecord& record) override;
    bool TestCollisionWith(const CollisionParticipant& participant, CollisionRecord& record) override;

    // Both return the damage that the subsystem could not absorb. The loss of a critical one explodes the ship.
    float DamageSystem(ShipSubsystem* subsystem, float damage, RKObject* attacker = nullptr, bool destroy = false);
    float DestroySystem(ShipSubsystem* subsystem);
    void DestroyLostHull(); // If damage has left no solid part of it, because nothing could hit the ship any more.
    // Appends those that can be targeted and are not destroyed, and then the hull, which is always in range.
    void GetSubsystemsInRadius(const NiPoint3& modelPoint, float radius, std::vector<ShipSubsystem*>& found) const;
    // Each of them takes the full damage, which is then replaced by the sum of what they could not absorb. Without
    // `includeHull` the hull is spared, unless nothing else is in range.
    void DamageSubsystemsInRadius(const NiPoint3& modelPoint, float& damage, float radius, RKObject* attacker,
                                  bool includeHull);

    // -- Death --------------------------------------------------------------------------------------------------------
    // Silences the weapons, runs the death script, which sets the lifetime, and posts ET_OBJECT_EXPLODING.
    void Explode(RKObject* attacker);
    bool RunDeathScript(); // Effects.ObjectExploding, if the ship has none. Returns whether the call succeeded.
    bool IsBeingDestroyed() const { return isBeingDestroyed; } // Its destructor runs: do not show it to scripts.

    // -- Sounds and effects -------------------------------------------------------------------------------------------
    // Plays a sound that follows the ship and is heard in its set. Returns its handle, or 0 if it cannot play.
    std::int32_t PlaySound(const char* name, std::optional<float> priority = {}, bool isLooping = false) const;
    void SetContainingSet(SetClass* set) override;

    // -- Protection ---------------------------------------------------------------------------------------------------
    bool IsInvincible() const { return invincible; }
    void SetInvincible(bool on); // Ignored on a multiplayer client. A value set during a warp outlasts it.
    bool IsHurtable() const { return hurtable; }
    void SetHurtable(bool on); // Ignored on a multiplayer client.
    bool IsDestroyBrokenSystems() const { return destroyBrokenSystems; }
    void SetDestroyBrokenSystems(bool on) { destroyBrokenSystems = on; }
    bool IsCollisionDamageDisabled() const { return collisionDamageDisabled; }
    void DisableCollisionDamage(bool disable) { collisionDamageDisabled = disable; }

    // -- Scripts; null for none ---------------------------------------------------------------------------------------
    const char* GetScript() const { return script.Get(); } // The module that defines the ship's class.
    void SetScript(const char* module) { script = module; }
    const char* GetDeathScript() const { return deathScript.Get(); } // "Module.Function"
    void SetDeathScript(const char* function) { deathScript = function; }

    // -- Multiplayer --------------------------------------------------------------------------------------------------
    std::unique_ptr<RKMessage> BuildNetUpdateForPeer(const NetPeer& peer) override;
    NetUpdateResult ApplyNetUpdate(const RKMessage& message) override;
    NetMotion GetNetMotion() const override;
    void RespondToCollision(const CollisionRecord& record, DamageableObject& other, int index) override;

    // -- Saved games --------------------------------------------------------------------------------------------------
    void Fields(Record& record) override;
    void FixupPtrs() override;

    static ClassHandlers Handlers();

protected:
    void SetupProperty(RKModelProperty& property) override;
    void LinkProperties() override;
    void WriteNetBody(RKFileStream& stream) override;
    bool ReadNetHeader(RKFileStream& stream) override;
    bool ReadNetBody(RKFileStream& stream, NetNames& names) override;
    void OnHullChanged() override;
    void OnHolesChanged() override;

private:
    template <class T> T* Get(Principal which) const { return subsystems.GetPrincipal<T>(which); }

    // _Build
    void ApplyShipProperty(ShipProperty& property);
    void LinkSubsystem(ShipSubsystem& subsystem);
    void AddBlinkingLight(const BlinkingLightProperty& property);
    void RebuildBlinkingLights();
    void RemoveBlinkingLights();

    // _Helm and _InSystemWarp
    void UpdateMotion();
    void ContinueInSystemWarp();
    void StartInSystemWarpSound();
    void StopInSystemWarpSound();

    // _CloakAndWarp
    void StartWarpHandler(RKEvent* event);

    // _Targeting and _Command
    void SetTargetHandler(RKEvent* event);
    void HandleChangeAlertLevel(RKEvent* event);
    void SetNoAIState(RKEvent* event);

    // _Hits and _Damage
    bool IsImmune() const; // Not hurtable, or the player's ship in god mode.
    ShieldClass* GetRaisedShields() const;
    float HitShield(std::int32_t facing, float& damage);
    void HitHull(const NiPoint3& worldPoint, float& damage, const WeaponPayload& payload, RKObject* weapon);
    void WeaponHitHandler(RKEvent* event);
    void ShowHullHit(WeaponHitEvent& hit);
    void ShowShieldHit(WeaponHitEvent& hit);
    void EnvironmentDamageHandler(RKEvent* event);
    void Erode(float shieldDamage, float hullDamage);

    // _Collisions and _Death
    void CollisionEffectHandler(RKEvent* event);
    void HostCollisionEffectHandler(RKEvent* event);
    void TakeCollisionDamage(const CollisionEvent& collision, bool isBlow);
    void PlanetCollisionHandler(RKEvent* event);
    void Destroyed(RKEvent* event);

    // _Effects
    void ShowShieldGlow(const NiPoint3& modelNormal, float strength);
    void RemoveShieldGlow();
    void ShowAtmosphere(float intensity, const NiPoint3& airflow);
    void RemoveAtmosphere();
    void ExpireAtmosphere();

    void HandleTractorHitStart(RKEvent* event);
    void HandleTractorHitStop(RKEvent* event);

    ShipSubsystemTable subsystems;
    HeldProperty shipProperty;
    ModelCopy modelCopy{*this};
    std::vector<NiPointer<NiNode>> blinkingLights;

    struct ImpulseOrder {
        bool isSet = false;
        float level = 0;
        NiPoint3 direction;
        DirectionType frame = Spin::MODEL_SPACE;
    } impulse;
    struct AngularOrder {
        bool isSet = false;
        NiPoint3 velocity;
        DirectionType frame = Spin::MODEL_SPACE;
    } angularOrder;
    struct InSystemWarpOrder {
        bool isActive = false;
        ObjRef<ObjectClass> destination;
        float distance = 0;
    } inSystemWarp;
    bool ownsWarpSound = false; // This ship started the loop, and has to stop it.
    float disabledEngineDeceleration = 0.1f;

    mutable ObjRef<ObjectClass> target;
    ObjRef<ShipSubsystem> targetSubsystem;
    bool useTargetOffset = false;
    NiPoint3 targetOffset; // In the target's model space.
    AlertLevel alertLevel = RED_ALERT;
    std::int32_t aiDoneIgnoreCount = 0;

    std::int32_t lastShieldFacingHit = -1;
    bool isExploding = false, isBeingDestroyed = false;
    NiPointer<ShieldPatchParticles> shieldGlow; // Both are made when first needed.
    NiPointer<AtmosphereEffect> atmosphereGlow;
    std::int32_t atmosphereSound = 0; // The handle of a playing loop.
    std::int32_t updatesSinceAtmosphere = 0;
    std::vector<ObjRef<ShipSubsystem>> tractorBeamsHitting;

    std::int32_t affiliation = 0, netPlayerID = 0;
    bool docked = false, targetable = true;
    bool invincible = false, hurtable = true, destroyBrokenSystems = true, collisionDamageDisabled = false;
    OptionalText script, deathScript;
};
