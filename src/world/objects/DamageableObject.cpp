/*
 * Ties a damageable object into its surroundings: construction, the frame update, the table of
 * event handlers and the saved state. Update closes one round of collision responses by handing
 * the IDs in responded over to contacts, which the collision code reads to tell a lasting contact
 * from a new one. Fields runs a single sequence of record calls for saving and loading alike, so
 * the order of its calls is the layout of the data. On a load it installs the model first and
 * restores the damage last, as the damage is cut into that model.
 */
#include "world/objects/DamageableObject.h"

#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKTimerManager.h"
#include "framework/events/TimeSliceProcess.h"
#include "framework/objects/Record.h"
#include "framework/properties/RKModelPropertySet.h"
#include "world/lod/ModelInstance.h"
#include "world/objects/MissingModel.h"

#include <algorithm>

DamageableObject::DamageableObject(std::int32_t id) : PhysicsObjectClass(id)
{
    if (localMachine.IsMultiplayer())
        propertySet = std::make_unique<RKModelPropertySet>();
}

DamageableObject::DamageableObject(const char* model) : propertySet(std::make_unique<RKModelPropertySet>())
{
    // The qualified name shows that no override of a derived class can run here, as that part of
    // the object is not yet built.
    DamageableObject::SetupModel(model);
}

DamageableObject::~DamageableObject() { g_kTimerManager.DeleteTimer(removalTimer.GetID()); }

void DamageableObject::Update(float time)
{
    CountDownLifeTime(time);
    // If object 7 was hit since the last update, responded is {7} and becomes contacts, so another
    // touch now counts as lasting. Without a further touch the next swap empties contacts, and a
    // later hit bounces again.
    contacts.swap(responded);
    responded.clear();
    PhysicsObjectClass::Update(time);
}

void DamageableObject::SetupProperties()
{
    if (propertySet) {
        const std::unique_ptr<RKModelPropertyList> all =
            propertySet->GetPropertiesByType(RKModelProperty::ms_RTTI.type);
        for (all->RKBeginIteration(); const RKModelPropertyInstance* entry = all->RKGetNext();)
            SetupProperty(*entry->GetProperty());
    }
    // Runs even without a property set, and after the loop, so that an override finds the
    // properties already set up.
    LinkProperties();
}

ClassHandlers DamageableObject::Handlers()
{
    using Self = DamageableObject;
    constexpr const char* collisionEffect = "DamageableObject::CollisionEffectHandler";
    return {
        On<&Self::ObjectDestroyedHandler>(ET_OBJECT_DESTROYED, "DamageableObject::ObjectDestroyedHandler"),
        On<&Self::CollisionEffectHandler>(ET_OBJECT_COLLISION, collisionEffect),
        OnScript(ET_OBJECT_COLLISION, "Effects.CollisionEffect"), // runs first
        On<&Self::CollisionEffectHandler>(ET_HOST_OBJECT_COLLISION, collisionEffect),
        On<&Self::DeadObjectRemovalCheck>(ET_DEAD_OBJECT_REMOVAL_CHECK, "DamageableObject::DeadObjectRemovalCheck"),
        On<&Self::ConvertToDeadHulk>(ET_OBJECT_CONVERTED_TO_HULK, "DamageableObject::ConvertToDeadHulk"),
    };
}

// -- Saved games ------------------------------------------------------------------------------------------------------

// Each volume begins with true, and false ends the list. Returns those that it has loaded.
static std::vector<MetaVolume> DamageVolumeFields(Record& record, std::span<const MetaVolume> toSave)
{
    std::vector<MetaVolume> loaded;
    NiPoint3 center;
    float radius = 0, strength = 0;
    if (record.IsLoading()) {
        // Two volumes are stored as true, values, true, values, false, and no volumes as a lone
        // false. A volume whose values could not be read may still end up in the list, which is
        // why Fields checks the record again before it restores anything.
        while (record.Flag(false) && record.IsOk()) {
            record.Values(center, radius, strength);
            loaded.emplace_back(center, radius, strength);
        }
    } else if (record.IsSaving()) {
        for (const MetaVolume& volume : toSave) {
            center = volume.GetCenter(), radius = volume.GetRadius(), strength = volume.GetStrength();
            record.Flag(true);
            record.Values(center, radius, strength);
        }
        record.Flag(false);
    }
    return loaded;
}

bool DamageableObject::IsSaved() const
{
    // For an object without a model name a reference to its hull is not enough: the hull must
    // still list it among its pieces.
    return modelName || (brokenFrom && std::ranges::find(brokenFrom->pieces, ObjRef<DamageableObject>(this)) !=
                                           brokenFrom->pieces.end());
}

void DamageableObject::Fields(Record& record)
{
    const auto numbers = [&record](std::vector<std::int32_t>& list) {
        record.List(list, [&record](std::int32_t& number) { record.Values(number); }, sizeof(std::int32_t));
    };
    PhysicsObjectClass::Fields(record);
    record.TextOrNull(modelName);
    record.Owned(propertySet);
    record.Values(lifeTime, dead, splashDamage, splashRadius, damageRadiusModifier, damageStrengthModifier, specularKs);
    numbers(responded);
    numbers(exclusions);
    record.Values(collisionsOn);
    record.Ref(removalTimer);

    // A load reads past these three: the model gives the first two anew, and effects request their clones again.
    std::int32_t damageLevelIndex = instance ? instance->GetDamageLevelIndex() : 0;
    std::int32_t collisionTreeDepth = instance ? instance->GetCollisionTreeDepth() : 0;
    // A copy, because a load overwrites it while the loop below still needs the real number of
    // open requests.
    std::int32_t requests = clonedModelRequests;
    record.Values(damageLevelIndex, collisionTreeDepth, requests);

    if (record.IsLoading() && record.IsOk()) {
        // Clones are given up before the model is replaced, so that none still stands in for the
        // old one.
        while (clonedModelRequests > 0)
            EndClonedModel();
        SetupModel(GetModelName());
        // The value was read before this model was set up, so it has to be applied to it now.
        SetSpecularKs(specularKs);
        if (GetModelName() && (instance ? !instance->GetVisibleLevel() : !GetNiObject()))
            ReportMissingModel(*this, GetModelName());
    }
    const std::vector<MetaVolume> loaded = DamageVolumeFields(record, GetDamageVolumes());
    record.List(pieces, [&record](ObjRef<DamageableObject>& piece) { record.Ref(piece); }, sizeof(std::int32_t));
    record.Ref(brokenFrom);
    std::vector<std::int32_t> cuts = instance ? instance->GetCuts() : std::vector<std::int32_t>();
    numbers(cuts);
    // The cuts matter only together with volumes; an undamaged hull is left as SetupModel made it.
    if (!loaded.empty() && record.IsOk())
        RestoreDamage(loaded, cuts);
}
