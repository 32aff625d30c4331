/*
 * Gives an object its own scene node, with the model hung beneath it, and ties that node to a set,
 * to names and to saved games. Setters write the local transform and world values follow when the
 * node is updated, so code that needs a current direction has to update first. A new name goes
 * through the owning set, then the text databases, then an event to handlers. A saved game stores
 * the parent node as a number, which a later pass turns back into a link.
 */
#include "world/objects/BaseObjectClass.h"

#include "engine/meshes/NiGeometry.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/actions/AnimatedNode.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/LoadPointerMap.h"
#include "framework/objects/Record.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "models/ModelTree.h"
#include "world/objects/ObjectClass.h"
#include "world/sets/CurrentGame.h"
#include "world/sets/SetClass.h"

BaseObjectClass::BaseObjectClass(std::int32_t id) : RKEventHandlerObject(id) {}

BaseObjectClass::BaseObjectClass(NiAVObject* model_) { BaseObjectClass::SetNiObject(model_); }

BaseObjectClass::~BaseObjectClass()
{
    if (membership != NO_MEMBER)
        memberOf->Strike(*this);
    if (NiNode* parent = sceneNode->GetParent())
        parent->DetachChild(sceneNode); // or the model would outlive the object
}

void BaseObjectClass::SwapNodeWith(BaseObjectClass& other)
{
    // The model is a child of its node, so both pointers move together; otherwise SetNiObject
    // would try to detach a model from a node that does not hold it.
    std::swap(sceneNode, other.sceneNode);
    std::swap(modelObject, other.modelObject);
}

// -- Updating ---------------------------------------------------------------------------------------------------------

void BaseObjectClass::Update(float time)
{
    lastUpdateTime = time;
    UpdateNode(time);
}

void BaseObjectClass::UpdateNodeOnly() { sceneNode->Update(0); }

void BaseObjectClass::UpdateNode(float time)
{
    if (containingSet)
        sceneNode->Update(time);
}

void BaseObjectClass::SetContainingSet(SetClass* set)
{
    if (containingSet && containingSet != set)
        containingSet->TakeFromScene(*sceneNode);
    containingSet = set;
    if (set)
        EnterScene(*set);
}

void BaseObjectClass::EnterScene(SetClass& set)
{
    // What a load has hung under another object stays there.
    if (!localMachine.IsLoading() || !sceneNode->GetParent())
        set.GetSceneRoot()->AttachChild(sceneNode, true);
}

// -- Names ------------------------------------------------------------------------------------------------------------

void BaseObjectClass::SetName(const char* newName)
{
    // Compares addresses, not text: the object's own string, or null when it has no name, ends
    // here, while an equal string in another buffer goes through the whole rename.
    if (newName == GetName())
        return;
    // Runs before ownName changes, so GetName still gives the old name during the call.
    if (membership != NO_MEMBER)
        memberOf->RenameObject(*this, newName);
    ownName = newName;
    if (!newName)
        return SetDisplayName({});
    // The first database in level order that knows the name wins; without one the name itself is
    // shown.
    for (int level = 0; level < CurrentGame::LEVELS; ++level) {
        const RKLocalizationDatabase* texts = CurrentGame::Get().GetDatabase(static_cast<CurrentGame::Level>(level));
        if (texts && texts->HasString(*ownName))
            return SetDisplayName(texts->GetString(*ownName));
    }
    SetDisplayName(*ownName);
}

void BaseObjectClass::SetDisplayName(const RKString& text)
{
    displayName = text;
    if (localMachine.IsLoading())
        return;
    const EventRef event = NewEvent(ET_NAME_CHANGE, this, this);
    event->SetNotSaved(&GetClass() == &ObjectClass::ms_RTTI); // nor is the object
    // Constructors and sets name an object and then go on with it, so the handlers can neither delete nor adopt it.
    const ObjRef<BaseObjectClass> self = this;
    // If a handler calls SetDisplayName again, the inner call finds the object owned and leaves it
    // so, and the outer one restores the first state.
    const bool wasOwned = IsOwned();
    SetOwned(true);
    g_kEventManager.DispatchEvent(event);
    if (self)
        SetOwned(wasOwned);
}

// -- Model ------------------------------------------------------------------------------------------------------------

void BaseObjectClass::SetNiObject(NiAVObject* newModel)
{
    const NiPointer<NiAVObject> old = modelObject;
    if (old)
        sceneNode->DetachChild(old);
    modelObject = newModel;
    if (!modelObject)
        return;
    sceneNode->AttachChild(modelObject);
    sceneNode->UpdateProperties();
}

AnimatedNode* BaseObjectClass::GetAnimNode() const { return NiDynamicCast<AnimatedNode>(modelObject.Get()); }

void BaseObjectClass::AttachObject(BaseObjectClass* other)
{
    // The local transform is not converted, so the other object keeps its numbers but now measures
    // them from this node.
    if (other)
        sceneNode->AttachChild(other->sceneNode, true);
}

void BaseObjectClass::DetachObject(BaseObjectClass* other)
{
    if (!other)
        return;
    // Holds the node while it has no parent. If the other object hangs elsewhere, the result is
    // null and it stays there; if it has no set, it ends up without a parent.
    const NiPointer<NiAVObject> detached = sceneNode->DetachChild(other->sceneNode);
    if (detached && other->containingSet)
        other->containingSet->GetSceneRoot()->AttachChild(detached);
}

bool BaseObjectClass::IsChildObject(const BaseObjectClass* other) const
{
    return other && other->sceneNode->GetParent() == sceneNode;
}

NiNode* BaseObjectClass::FindChild(const char* childName) const
{
    AnimatedNode* const animated = childName ? GetAnimNode() : nullptr;
    return animated ? NiDynamicCast<NiNode>(animated->GetObjectByName(childName)) : nullptr;
}

RKPoint3 BaseObjectClass::GetChildTranslate(const char* childName) const
{
    const NiNode* child = FindChild(childName);
    return child ? child->GetTranslation() : NiPoint3();
}

RKMatrix3 BaseObjectClass::GetChildRotation(const char* childName) const
{
    const NiNode* child = FindChild(childName);
    return child ? child->GetRotation() : NiMatrix3::Identity();
}

// -- Position ---------------------------------------------------------------------------------------------------------

void BaseObjectClass::SetAngleAxisRotation(float angle, float x, float y, float z)
{
    SetMatrixRotation(NiMatrix3::Rotation(angle, {x, y, z}));
}

RKPoint3 BaseObjectClass::GetWorldForward() const
{
    return sceneNode->GetWorld().rotation * RKPoint3::GetModelForward();
}
RKPoint3 BaseObjectClass::GetWorldUp() const { return sceneNode->GetWorld().rotation * RKPoint3::GetModelUp(); }
RKPoint3 BaseObjectClass::GetWorldRight() const { return sceneNode->GetWorld().rotation * RKPoint3::GetModelRight(); }

void BaseObjectClass::Rotate(const NiMatrix3& rotation)
{
    // As it is turned now: the world transform follows only at the next update.
    const NiAVObject& placed = *GetPlacedObject();
    const NiMatrix3& present = placed.GetRotation();
    const NiMatrix3 world = placed.GetParent() ? placed.GetParent()->GetWorld().rotation * present : present;
    // With parent rotation P and local rotation L, the world rotation is W = P * L. The new local
    // is L * inverse(W) * R * W, so P times it gives R * W, a turn about the world's axes.
    // Reorthogonalizing keeps rounding errors from building up over many turns.
    NiMatrix3 turned = present * (world.Inverse() * rotation * world);
    turned.Reorthogonalize();
    SetMatrixRotation(turned);
}

void BaseObjectClass::AlignToVectors(const NiPoint3& forward, const NiPoint3& up)
{
    if (!forward.IsFinite() || !up.IsFinite())
        return;
    UpdateNodeOnly();
    const NiMatrix3 world = MakeAlignedRotation(forward, up);
    const NiNode* parent = sceneNode->GetParent();
    // The parent's rotation times the new local one must give the wanted world rotation, so the
    // parent's is undone first; for a rotation the transpose is the inverse.
    SetMatrixRotation(parent ? parent->GetWorld().rotation.Transpose() * world : world);
}

NiMatrix3 BaseObjectClass::MakeAlignedRotation(const NiPoint3& forward, const NiPoint3& up)
{
    NiPoint3 unitUp = up;
    if (unitUp.Unitize() == 0)
        unitUp = RKPoint3::GetModelUp();
    // For forward (0, 1, 1) and up (0, 0, 1), right is (1, 0, 0) and the middle axis, up cross
    // right, is (0, 1, 0): forward is levelled and up kept. A zero forward, or one parallel to up,
    // gives no right, and a perpendicular of up takes its place.
    NiPoint3 right = forward.Cross(unitUp);
    if (right.Unitize() == 0)
        right = unitUp.Perpendicular();
    return {right, unitUp.Cross(right), unitUp};
}

// -- Its scene --------------------------------------------------------------------------------------------------------

void BaseObjectClass::MarkGeometryChangedRecursive(NiAVObject* object)
{
    ForEachObject(object, [](NiAVObject& part) {
        if (const auto* shape = NiDynamicCast<NiGeometry>(&part); shape && shape->GetData())
            shape->GetData()->Revise();
    });
}

void BaseObjectClass::RemovePropertyRecursive(NiAVObject* object, int propertyType)
{
    RemovePropertyFromTree(object, propertyType);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void BaseObjectClass::Fields(Record& record)
{
    // Saving and loading run through the same calls, so their order is the file's layout.
    RKEventHandlerObject::Fields(record);
    record.Values(lastUpdateTime);
    record.Identifies(sceneNode);
    record.Values(deleteMe, isUpdated);
    record.TextOrNull(ownName);
    record.WideText(displayName);
    ParentField(record);

    bool hidden = IsHidden();
    NiTransform local = sceneNode->GetLocal();
    record.Values(hidden, local.rotation, local.translation, local.scale);
    if (record.IsLoading()) {
        SetHidden(hidden);
        sceneNode->SetLocal(local);
    }
}

// The node that this one hangs under, of another object or of the set. It may come later in the file.
void BaseObjectClass::ParentField(Record& record)
{
    // Saving writes a number only when the parent has one; loading keeps it, or 0, for the later
    // passes.
    if (record.IsSaving() || record.IsLoading()) {
        std::int32_t parent = record.IsSaving() ? LoadPointerMap::NumberOf(sceneNode->GetParent()) : 0;
        if (record.Flag(parent != 0))
            record.Values(parent);
        storedParent = record.IsLoading() ? parent : 0;
        return;
    }
    // Number 0 means no parent and is no error; another number must lead to a node, or the record
    // fails. Only the fix-up pass goes on to attach the node, clear the number and refresh world
    // transforms.
    auto* parent = NiDynamicCast<NiNode>(LoadPointerMap::Find(storedParent));
    if (storedParent && !parent)
        record.Fail();
    if (!record.IsFixingUp())
        return;
    if (parent)
        parent->AttachChild(sceneNode);
    storedParent = 0;
    UpdateNodeOnly();
}
