#pragma once

#include "framework/GameClock.h"
#include "framework/objects/ObjRef.h"
#include "framework/objects/Ownership.h"
#include "framework/properties/RKModelPropertySet.h"
#include "framework/texts/OptionalText.h"
#include "world/objects/PhysicsObjectClass.h"

#include <memory>
#include <optional>
#include <span>
#include <vector>

class CollisionRecord;
struct CollisionParticipant;
class LODModel;
class MetaVolume;
class ModelInstance;
class OBBModel;
class RKMessage;
class RKModelProperty;
class RKTimer;
class TimeSliceProcess;
class WeaponHitEvent;
class WeaponPayload;

// A physics object with a hull: it shows a level-of-detail model, collides with other hulls, keeps the damage it takes
// and can die. Ships derive from it.
//
// An object is alive, then dying (a lifetime has been set), then dead. When the lifetime runs out it deals its splash
// damage and receives ET_OBJECT_DESTROYED, which deletes it. If the player can see that happen, a nameless wreck (a
// "dead hulk") takes over its scene node, model and motion, and drifts on until the player loses sight of it.
//
// Hits leave damage volumes, which are cut into the model over the next frames. A part that they cut off becomes a
// nameless piece: a dead object that collides with nothing, and drifts for as long as its set exists. A saved game has
// it if the hull that it comes from is still there, as the model is cut out of that hull again.
//
// "Model space" is the space of the object's scene node, in world units. The model hangs below that node with a scale
// of its own, usually 0.01, so its vertices and bounding boxes are in the units of the model file.
class DamageableObject : public PhysicsObjectClass {
    RK_CLASS(DamageableObject, PhysicsObjectClass, CT_DAMAGEABLE_OBJECT, Creatable{}, OwnHandlers{},
             ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit DamageableObject(std::int32_t id = 0); // without a model; with a property set only in multiplayer
    explicit DamageableObject(const char* model);   // with that model and an empty property set
    ~DamageableObject() override;

    void Update(float time) override;

    // -- Model (_Model) -----------------------------------------------------------------------------------------------
    // Takes the name of a model of g_kLODModelManager, and starts without damage. Any other name is tried as a model
    // file, which is only shown: it neither collides nor takes damage. An unknown name leaves the present model in
    // place.
    void SetupModel(const char* name) override;
    const char* GetModelName() const { return modelName.Get(); }
    ModelInstance* GetModelInstance() const { return instance.get(); } // null without a level-of-detail model
    // The finest level that has bounding-box trees; null when there is nothing to hit.
    OBBModel* GetCollisionRoot() const;

    NiPoint3 ToModelSpace(const NiPoint3& worldPoint) const { return GetNode()->GetWorld().ApplyInverse(worldPoint); }
    bool IsInsideHull(const NiPoint3& modelPoint) const;
    bool IsCutAway(const NiPoint3& place) const override;
    // The same point, unless damage has removed the hull there. Then it is one nearby, inside what is left; nothing if
    // the whole hull is lost.
    std::optional<NiPoint3> FindPointOnHull(const NiPoint3& modelPoint) const;
    bool PickSegment(const NiPoint3& start, const NiPoint3& offset, NiPick& pick) override;
    bool PickRay(const NiPoint3& origin, const NiPoint3& direction, NiPick& pick) override;

    void ApplyGlowTextures(); // dead objects stay dark
    void DisableGlowAlphaMaps();
    void SetSpecularKs(float ks);

    // While at least one request is open, `GetNiObject` is a private copy of the level on screen, whose vertices and
    // vertex colours effects may change (cloak, warp stretch). Hits and collisions still use the real model.
    void BeginClonedModel();
    void EndClonedModel();
    bool HasClonedModel() const { return savedModel != nullptr; }
    std::int32_t GetClonedModelCount() const { return clonedModelRequests; }
    float GetClonedModelRadius() const; // of the real model; 0 without a clone

    // -- Properties ---------------------------------------------------------------------------------------------------
    RKModelPropertySet* GetPropertySet() const { return propertySet.get(); }
    void SetupProperties(); // `SetupProperty` for each property in the set's order, then `LinkProperties`

    // -- Weapon hits --------------------------------------------------------------------------------------------------
    // Finds the first point of the segment on the object; everything is in world space. Ships also test their shields,
    // unless `modelOnly` is set.
    virtual bool SegmentHitTest(const NiPoint3& start, const NiPoint3& end, NiPoint3& point, NiPoint3& normal,
                                bool modelOnly = false);
    // Applies a hit that `SegmentHitTest` has found. `damage` is reduced to what the object did not absorb, and the
    // result is true when nothing is left. A plain damageable object absorbs everything.
    virtual bool WeaponHit(const NiPoint3& start, const NiPoint3& end, const NiPoint3& point, const NiPoint3& normal,
                           float& damage, const WeaponPayload& payload, RKObject* weapon, ObjectClass* firingObject);
    // A new ET_WEAPON_HIT event for this object, which the caller completes and dispatches. Defined with the weapons.
    WeaponHitEvent* MakeWeaponHitEvent(const NiPoint3& modelPoint, const NiPoint3& modelNormal, float damage,
                                       const WeaponPayload& payload, RKObject* weapon, ObjectClass* firingObject);

    // -- Visible damage (_Damage) -------------------------------------------------------------------------------------
    // New hits. Radius and strength are scaled by the two modifiers; values that are not finite are ignored.
    virtual void AddDamage(const NiAVObject& where, float radius, float strength); // at the node's world position
    void AddModelDamageVolume(const NiPoint3& modelPoint, float radius, float strength);
    void SetVisibleDamageRadiusModifier(float factor);
    void SetVisibleDamageStrengthModifier(float factor);

    // A finished volume in the units of the model file, as saved games and messages hold it.
    void AddDamageVolume(const MetaVolume& volume);
    std::span<const MetaVolume> GetDamageVolumes() const;
    void DamageRefresh(bool allLevels); // cuts the damage in at once; else only in the finest level and the one shown
    void RemoveVisibleDamage();         // without effect on a piece

    // One DAMAGE_VOLUME_MESSAGE for each volume. Applying one fails when it is malformed or its object is unknown.
    std::vector<std::unique_ptr<RKMessage>> MakeDamageVolumeMessages() const;
    void SendDamageVolumes(std::int32_t netID) const;
    static bool ApplyDamageVolumeMessage(const RKMessage& message);

    // Graphics options for all objects: cut damage into meshes, line the holes, let pieces break off. A model
    // keeps those that it was set up with.
    static bool IsDamageGeometryEnabled() { return damageGeometryEnabled; }
    static void SetDamageGeometryEnabled(bool on) { damageGeometryEnabled = on; }
    static bool IsVolumeDamageGeometryEnabled() { return volumeDamageGeometryEnabled; }
    static void SetVolumeDamageGeometryEnabled(bool on) { volumeDamageGeometryEnabled = on; }
    static bool IsBreakableComponentsEnabled() { return breakableComponentsEnabled; }
    static void SetBreakableComponentsEnabled(bool on) { breakableComponentsEnabled = on; }

    // -- Death and wrecks (_Wreck) ------------------------------------------------------------------------------------
    float GetLifeTime() const { return lifeTime; } // seconds of game time; INFINITE_LIFE while it is alive
    void SetLifeTime(float seconds);
    bool IsDying() const { return lifeTime < INFINITE_LIFE; }
    bool IsDead() const { return dead; }
    void SetDead() { dead = true; } // only marks it: no event, no splash damage
    bool IsDeadOrDying() const override { return dead || IsDying(); }

    // Dealt to the living ships around when the lifetime runs out. It falls linearly to 0 at the radius.
    void SetSplashDamage(float damage, float radius);
    float GetSplashDamage() const { return splashDamage; }
    float GetSplashDamageRadius() const { return splashRadius; }
    // Called on each of those ships with its share. The blast's centre and radius are in the ship's own model space.
    virtual void TakeSplash(const NiPoint3& /*modelCenter*/, float /*damage*/, float /*radius*/,
                            DamageableObject* /*source*/)
    {}

    // Asked of the player's ship, to decide whether a wreck is left and how long it stays.
    virtual bool IsTargeting(const ObjectClass& /*other*/) const { return false; }
    virtual bool CanSee(const ObjectClass& /*other*/) const { return false; } // with its sensors

    // -- Collisions (_Collision) --------------------------------------------------------------------------------------
    bool CanCollide(const DamageableObject* other) const;        // consults this object's exclusion list only
    void EnableCollisionsWith(DamageableObject& other, bool on); // changes the lists of both
    void SetCollisionsOn(bool on) { collisionsOn = on; }

    virtual bool TestCollision(DamageableObject& other, CollisionRecord& record);
    virtual bool TestCollisionWith(const CollisionParticipant& participant, CollisionRecord& record);
    // Bounces off at the first contact and is pushed away while the contact lasts; posts ET_OBJECT_COLLISION. `index`
    // is this object's body in the record.
    virtual void RespondToCollision(const CollisionRecord& record, DamageableObject& other, int index);
    bool IsInContactWith(const DamageableObject& other) const; // they touched before this object's last update

    // -- Saved games --------------------------------------------------------------------------------------------------
    bool IsSaved() const override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    virtual void SetupProperty(RKModelProperty& /*property*/) {}
    virtual void LinkProperties() {}
    virtual void OnHullChanged() {}  // a part of the hull has broken off; not called again after a load
    virtual void OnHolesChanged() {} // damage has cut holes into it without a break, or a refit has closed them all

private:
    // _Model
    void InstallInstanceOf(LODModel& model);
    void InstallModelNode(NiAVObject& node);
    void HideBehindClone(NiAVObject& model);

    // _Damage
    void CollisionEffectHandler(RKEvent* event);

    // _Refresh
    class RefreshProcess;
    void ScheduleDamageRefresh();
    void RefreshDamageSlice(double deadline);
    bool BringLevelUpToDate(int level);
    void RestoreDamage(std::span<const MetaVolume> volumes, std::span<const std::int32_t> cuts);
    bool CutHull();
    bool SplitPieces();
    void ShowPiece(std::unique_ptr<ModelInstance> model);
    DamageableObject* SpawnPiece(std::unique_ptr<ModelInstance> model, const NiPoint3& hullPoint, float share);

    // _Wreck
    void CountDownLifeTime(float time);
    void DealSplashDamage();
    bool IsWorthKeeping() const;
    void BecomeWreckOf(DamageableObject& destroyed);
    void ObjectDestroyedHandler(RKEvent* event);
    void ConvertToDeadHulk(RKEvent* event);
    void DeadObjectRemovalCheck(RKEvent* event);

    // _Collision
    CollisionParticipant AsParticipant() const;

    OptionalText modelName;
    std::unique_ptr<ModelInstance> instance;
    std::unique_ptr<TimeSliceProcess> refreshProcess; // while damage waits to be cut in
    NiPointer<NiAVObject> savedModel;                 // the real model while a clone stands in for it
    std::int32_t clonedModelRequests = 0;
    std::vector<ObjRef<DamageableObject>> pieces; // all that have broken off, in their order; null when one is gone
    std::size_t cutPieces = 0;                    // so many of them have been cut out of the present model
    ObjRef<DamageableObject> brokenFrom;          // of a piece: the hull from which it has broken off
    float specularKs = 1;
    float damageRadiusModifier = 1, damageStrengthModifier = 1;
    Owned<RKModelPropertySet> propertySet;

    float lifeTime = INFINITE_LIFE;
    bool dead = false;
    float splashDamage = 0, splashRadius = 1;
    ObjRef<RKTimer> removalTimer; // of a wreck

    bool collisionsOn = true;
    std::vector<std::int32_t> exclusions; // IDs of the objects that it passes through
    std::vector<std::int32_t> responded;  // IDs of those that it has collided with since its last update
    std::vector<std::int32_t> contacts;   // the same for the update before

    static inline bool damageGeometryEnabled = true, volumeDamageGeometryEnabled = true,
                       breakableComponentsEnabled = true;
};
