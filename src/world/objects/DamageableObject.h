#pragma once

#include "framework/properties/RKModelPropertySet.h"
#include "framework/texts/OptionalText.h"
#include "geometry/HullVolume.h"
#include "geometry/OBBModel.h"
#include "world/objects/PhysicsObjectClass.h"

class CollisionRecord;
struct CollisionParticipant;

// An object with a hull. Hulls that meet push each other away, and each object hears of it by ET_OBJECT_COLLISION;
// lines and picks meet the hull exactly.
class DamageableObject : public PhysicsObjectClass {
    RK_CLASS(DamageableObject, PhysicsObjectClass, CT_DAMAGEABLE_OBJECT, Creatable{}, OwnHandlers{},
             ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit DamageableObject(std::int32_t id = 0) : PhysicsObjectClass(id) {}
    explicit DamageableObject(const char* modelFile) { DamageableObject::SetupModel(modelFile); }

    void Update(float time) override;

    void SetupModel(const char* modelFile) override;
    const char* GetModelName() const { return modelName.Get(); }
    OBBModel* GetCollisionRoot() const { return obbModel; } // null when there is nothing to hit

    bool PickSegment(const NiPoint3& start, const NiPoint3& offset, NiPick& pick) override;
    bool PickRay(const NiPoint3& origin, const NiPoint3& direction, NiPick& pick) override;

    // -- Collisions ---------------------------------------------------------------------------------------------------
    bool CanCollide(const DamageableObject* other) const;        // as far as this object has a say
    void EnableCollisionsWith(DamageableObject& other, bool on); // for both
    void SetCollisionsOn(bool on) { collisionsOn = on; }
    // 0: vertices are tested, else triangles from so deep in the trees.
    void SetCollisionTreeDepth(std::int32_t depth) { collisionTreeDepth = depth; }

    virtual bool TestCollision(DamageableObject& other, CollisionRecord& record);
    virtual bool TestCollisionWith(const CollisionParticipant& participant, CollisionRecord& record);
    // The first time they bounce off, as long as they touch they are pushed apart. `index`: this object's body in the
    // record.
    virtual void RespondToCollision(const CollisionRecord& record, DamageableObject& other, int index);
    bool IsInContactWith(const DamageableObject& other) const; // since the last update but one

    // -- Saved games --------------------------------------------------------------------------------------------------
    bool IsSaved() const override { return GetModelName(); }
    void Fields(Record& record) override;

    // -- Stand-ins for ships, until damageable objects save their properties, die and are hit -------------------------
    RKModelPropertySet* GetPropertySet() const { return propertySet.get(); }
    void SetupProperties()
    {
        const auto all = propertySet->GetPropertiesByType(CT_RKMODELPROPERTY);
        for (all->RKBeginIteration(); const RKModelPropertyInstance* next = all->RKGetNext();)
            SetupProperty(*next->GetProperty());
        LinkProperties();
    }
    bool IsDying() const { return false; }
    bool IsDead() const { return false; }
    bool IsInsideHull(const NiPoint3& point) const
    {
        return hull && hull->Contains(GetNode()->GetWorld().Apply(point));
    }
    bool SegmentHitTest(const NiPoint3&, const NiPoint3&, NiPoint3&, NiPoint3&, bool) { return false; }

protected:
    virtual void SetupProperty(RKModelProperty& /*property*/) {}
    virtual void LinkProperties() {}

private:
    std::unique_ptr<RKModelPropertySet> propertySet = std::make_unique<RKModelPropertySet>();

    CollisionParticipant AsParticipant() const;

    OptionalText modelName;
    NiPointer<OBBModel> obbModel;
    std::unique_ptr<HullVolume> hull;

    bool collisionsOn = true;
    std::int32_t collisionTreeDepth = 0;
    std::vector<std::int32_t> exclusions;          // IDs of those that it flies through
    std::vector<std::int32_t> responded, contacts; // whom it has answered since its last update, and before that
};
