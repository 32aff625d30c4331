#pragma once

#include "engine/scene/NiNode.h"
#include "framework/events/RKEventHandlerObject.h"
#include "framework/math/RKMatrix3.h"
#include "framework/math/RKPoint3.h"
#include "framework/texts/OptionalText.h"
#include "framework/texts/RKString.h"

class AnimatedNode;
class SetClass;

// The root class of everything in a set: models, lights, cameras. It has its own node in the set's scene graph, with
// its model as a child, a name by which the set finds it, and a display name.
//
// A set owns its members: put an object in with the set's add operations and take it out with its remove operations, or
// mark it with `SetDeleteMe`, and the set deletes it at its next update. An object that is deleted in any other way
// leaves its set by itself.
//
// Models look along +y, with +z up and +x to their right. Setters change the local transform; world positions and
// directions are those of the last update (`UpdateNodeOnly` refreshes them at once).
class BaseObjectClass : public RKEventHandlerObject {
    RK_CLASS(BaseObjectClass, RKEventHandlerObject, CT_BASE_OBJECT, Creatable{}, OwnHandlers{},
             ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit BaseObjectClass(std::int32_t id = 0);
    explicit BaseObjectClass(NiAVObject* model);
    ~BaseObjectClass() override;

    // -- Updating -----------------------------------------------------------------------------------------------------
    // Once in each update of the set, with the game time in seconds. Overrides move the object and end with the base's.
    virtual void Update(float time);
    virtual void UpdateNodeOnly();                             // refreshes world transforms, runs nothing
    virtual void UpdateNode(float time);                       // controllers too; nothing outside a set
    float GetLastUpdateTime() const { return lastUpdateTime; } // -1: never yet
    virtual void SetLastUpdateTime(float time) { lastUpdateTime = time; }

    // -- Membership ---------------------------------------------------------------------------------------------------
    SetClass* GetContainingSet() const { return containingSet; }
    // Attaches the node to the set's scene, or detaches it (null). Only sets call this; other code uses the set's add
    // and remove operations.
    virtual void SetContainingSet(SetClass* set);
    bool IsDeleteMe() const { return deleteMe; } // still true when its set has let it go, until it dies
    void SetDeleteMe(bool on) { deleteMe = on; }

    // -- Names --------------------------------------------------------------------------------------------------------
    // Null for none. The text stays where it is until the name changes.
    const char* GetName() const { return ownName.Get(); }
    // Also looks up the name to show. Giving the object its own text (`SetName(x.GetName())`) changes nothing.
    virtual void SetName(const char* newName);
    const RKString& GetDisplayName() const { return displayName; }
    // Dispatches ET_NAME_CHANGE at once, unless a game is being loaded.
    void SetDisplayName(const RKString& text);

    // -- Model --------------------------------------------------------------------------------------------------------
    NiNode* GetNode() const { return sceneNode; }
    NiAVObject* GetNiObject() const { return modelObject; } // the model; null for none
    virtual void SetNiObject(NiAVObject* newModel);
    AnimatedNode* GetAnimNode() const; // the model, when it can be animated
    bool IsHidden() const { return sceneNode->IsHidden(); }
    void SetHidden(bool hidden) { sceneNode->SetHidden(hidden); }

    // Attaches another object to this one, which then carries it along; detaching returns it to its set's scene.
    void AttachObject(BaseObjectClass* other);
    void DetachObject(BaseObjectClass* other);
    bool IsChildObject(const BaseObjectClass* other) const;

    // -- Position -----------------------------------------------------------------------------------------------------
    // The setters of position, rotation and scale ignore values that are not finite.
    void SetTranslate(const NiPoint3& translation)
    {
        if (translation.IsFinite())
            GetPlacedObject()->SetTranslation(translation);
    }
    void SetTranslateXYZ(float x, float y, float z) { SetTranslate({x, y, z}); }
    void SetMatrixRotation(const NiMatrix3& rotation)
    {
        if (rotation.IsFinite())
            GetPlacedObject()->SetRotation(rotation);
    }
    void SetAngleAxisRotation(float angle, float x, float y, float z); // radians, about a unit axis
    void SetScale(float scale)
    {
        if (std::isfinite(scale))
            sceneNode->SetScale(scale);
    }
    float GetScale() const { return sceneNode->GetScale(); }
    // Rotates the object about the world's axes, whatever its parent.
    virtual void Rotate(const NiMatrix3& rotation);
    // Turns it to look and stand that way in the world. If the two are not perpendicular, `up` is kept exactly.
    virtual void AlignToVectors(const NiPoint3& forward, const NiPoint3& up);
    static NiMatrix3 MakeAlignedRotation(const NiPoint3& forward, const NiPoint3& up); // the world rotation for that

    RKPoint3 GetTranslate() const { return GetPlacedObject()->GetTranslation(); }
    RKMatrix3 GetRotation() const { return GetPlacedObject()->GetRotation(); }
    virtual RKPoint3 GetWorldLocation() const { return GetPlacedObject()->GetWorld().translation; }
    RKMatrix3 GetWorldRotation() const { return sceneNode->GetWorld().rotation; }
    virtual RKPoint3 GetWorldForward() const;
    virtual RKPoint3 GetWorldUp() const;
    virtual RKPoint3 GetWorldRight() const;

    // The local position and rotation of a node inside an animated model; zero and the identity if there is none.
    RKPoint3 GetChildTranslate(const char* childName) const;
    RKMatrix3 GetChildRotation(const char* childName) const;

    // -- Its scene ----------------------------------------------------------------------------------------------------
    // Tells the renderer that the vertices of everything below have changed.
    static void MarkGeometryChangedRecursive(NiAVObject* object);
    static void RemovePropertyRecursive(NiAVObject* object, int propertyType);

    // -- Saved games --------------------------------------------------------------------------------------------------
    void Fields(Record& record) override;

protected:
    // Attaches the object to its set's scene.
    virtual void EnterScene(SetClass& set);
    // The scene object whose position and rotation are this object's.
    virtual NiAVObject* GetPlacedObject() const { return sceneNode; }
    // For the constructor of a class that has a scene node of its own kind.
    void SetSceneNode(NiNode& node) { sceneNode = &node; }
    // Exchanges scene nodes and models, with everything attached to them. Neither object may be in a set.
    void SwapNodeWith(BaseObjectClass& other);

private:
    friend class SetClass;
    enum Membership : std::uint8_t { NO_MEMBER, OBJECT, PENDING, CAMERA, LIGHT, MEMBERSHIPS };

    NiNode* FindChild(const char* childName) const;
    void ParentField(Record& record);

    float lastUpdateTime = -1;
    NiPointer<NiNode> sceneNode = new NiNode;
    NiPointer<NiAVObject> modelObject;
    SetClass* containingSet = nullptr; // in whose scene it hangs
    SetClass* memberOf = nullptr;      // who owns it: the same set, for members
    Membership membership = NO_MEMBER; // which of the owner's lists holds it
    bool deleteMe = false;
    bool isUpdated = false;        // in the present pass of its set
    std::int32_t storedParent = 0; // between load and fix-up: the saved number of the node that it hangs under
    OptionalText ownName;
    RKString displayName = "{unspecified display name}";
};
