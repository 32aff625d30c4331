#pragma once

#include "engine/math/NiBound.h"
#include "engine/math/NiTransform.h"
#include "engine/scene/NiAnimatable.h"
#include "engine/scene/NiEffectState.h"
#include "engine/scene/NiProperty.h"

#include <cstdint>
#include <memory>

class NiCamera;
class NiNode;
class NiPropertyState;
class NiRenderer;

// Base class of the scene graph: nodes, shapes, lights, cameras.
//
// Setters change only the local transform. World transform, world velocity and descendants follow at the next `Update`.
// A subtree that has not moved and is not animated costs an update one test.
class NiAVObject : public NiAnimatable {
    NI_CLASS(NiAVObject, NiAnimatable)

    NiAVObject();
    ~NiAVObject() override;

    NiNode* GetParent() const { return parent; } // null at the top of a tree
    // The child slots of a node, empty ones included; empty for other objects. A loop that changes them must iterate by
    // index.
    virtual const std::vector<NiPointer<NiAVObject>>& GetChildren() const;

    // -- Transform and velocity ---------------------------------------------------------------------------------------

    const NiTransform& GetLocal() const { return local; }
    const NiMatrix3& GetRotation() const { return local.rotation; }
    const NiPoint3& GetTranslation() const { return local.translation; }
    float GetScale() const { return local.scale; }
    // Setting an unchanged value does not count as a move.
    void SetLocal(const NiTransform& transform);
    void SetRotation(const NiMatrix3& rotation) { Move(local.rotation, rotation); }
    void SetTranslation(const NiPoint3& translation) { Move(local.translation, translation); }
    void SetScale(float scale) { Move(local.scale, std::abs(scale)); }

    // In units per second along the world's axes, set by the code that moves the object. The world velocity adds those
    // of all ancestors, so a ship's shapes and hardpoints report the ship's.
    const NiPoint3& GetVelocity() const { return velocity; }
    void SetVelocity(const NiPoint3& velocity_) { Move(velocity, velocity_); }

    const NiTransform& GetWorld() const { return world; }
    const NiPoint3& GetWorldVelocity() const { return worldVelocity; }
    // Raised whenever the world transform is recomputed: tells a skin that a bone has moved.
    std::uint32_t GetWorldRevision() const { return worldRevision; }

    // -- Updating -----------------------------------------------------------------------------------------------------

    // Brings this object and all below it up to the scene time, hidden ones too: controllers, world transform and
    // velocity, children, bounds. A second call with the same time runs nothing again and refreshes only what has moved
    // since. `Update(0)` refreshes transforms and bounds and runs no controller, whatever the scene time is.
    void Update(float time);

    // Updates pass over the descendants of an object at rest, which spares the levels of detail that are not shown. The
    // object itself moves on, and its bound with it.
    void SetAtRest(bool on);
    // Brings this object to its place if it hangs below one at rest. Call it before you read its world transform.
    void CatchUp() const;

    // -- Hiding -------------------------------------------------------------------------------------------------------

    // Neither drawn nor picked, with everything below; still updated and part of the bounds.
    bool IsHidden() const { return hidden; }
    void SetHidden(bool hidden_) { hidden = hidden_; }
    // A draw skips objects that carry the renderer's current mark (`NiRenderer::GetCullMark`), except the root of its
    // scene.
    void SetCullMark(std::uint32_t mark) { cullMark = mark; }
    std::uint32_t GetCullMark() const { return cullMark; }

    // -- Bounds -------------------------------------------------------------------------------------------------------

    // The sphere around this object and all below it, as of the last update.
    const NiBound& GetWorldBound() const;
    // Replaces the bound permanently. It is given in model space and moves and scales with the object; a radius of
    // 3.4e38 is never culled.
    void SetFixedBound(const NiBound& bound);
    const NiBound* GetFixedBound() const { return fixedBound.get(); }
    // Call when the object's own shape has changed: this bound and those of its ancestors are recomputed on demand.
    void MarkBoundChanged();

    // -- Searching ----------------------------------------------------------------------------------------------------

    // This object or the first one below it of exactly this name, depth first; null when there is none.
    NiAVObject* GetObjectByName(std::string_view wanted);

    // -- Properties and lights ----------------------------------------------------------------------------------------

    // One property of each type; attaching replaces. A property applies to all descendants, and the nearest one wins.
    void AttachProperty(NiProperty* property);
    NiPointer<NiProperty> DetachProperty(int type); // hands the reference back; null when there was none
    NiProperty* GetProperty(int type) const;
    template <class T> T* GetProperty() const { return static_cast<T*>(GetProperty(T::TYPE)); }
    const std::vector<NiPointer<NiProperty>>& GetProperties() const { return properties; } // in the order of attaching

    // Makes every shape below take a snapshot of the properties and lights that reach it. Attaching, replacing and
    // removing show only after this.
    void UpdateProperties();
    // The same for the lights alone.
    void UpdateEffects();

    // The lights that were given this object, in that order. See `NiLight::AttachAffectedNode`.
    const std::vector<NiLight*>& GetLights() const { return lights; }

    // What `UpdateProperties` and `UpdateEffects` tell each object. Shapes keep it; nodes that want to know override.
    virtual void SetProperties(const NiPropertyState&) {}
    virtual void SetEffects(NiEffectState&) {}

    // -- Drawing ------------------------------------------------------------------------------------------------------

    // Called in each draw of a camera that sees this object, before its descendants are visited: the place to face the
    // camera, to rebuild view-dependent geometry, or to fade. With glow, split depth and a view screen that is two to
    // eight times a frame, so work that is due once a frame compares `NiRenderer::GetFrameNumber`. Return false to skip
    // the object and its descendants this time.
    virtual bool PreDisplay(NiCamera&) { return true; }

    // Frustum culling: skips this object if it is hidden, marked or outside, else calls `PreDisplay` and
    // `DisplayContents`. `planes` has one bit for each frustum plane that still has to be tested.
    void Display(NiRenderer& renderer, NiCamera& camera, unsigned planes);

    // For objects that face the camera or bend while they are drawn: sets the world transform, and with it those of all
    // descendants, until the next update that moves them.
    void PlaceInWorld(const NiTransform& transform);

    void WakeUp() final;
    void Fields(NiStream& stream) override;

protected:
    // Called once for each scene time, when this object and all below it are up to date; never for time 0. A class that
    // overrides it does not call the base's, which switches the calls off.
    virtual void OnUpdate(float time);
    // Called when an update has recomputed the world transform, before it visits the children.
    virtual void OnMoved() {}

    // What is drawn here: a node's children in slot order, a shape itself.
    virtual void DisplayContents(NiRenderer&, NiCamera&, unsigned /*planes*/) {}

    // The sphere around what stands here and below, in the world; empty when there is nothing to see.
    virtual NiBound ComputeWorldBound() const { return {world.translation, 0}; }

    // Makes the next update recompute the world transform.
    void MarkMoved();

    void CopyMembers(const NiAVObject& original, NiCloneMap& copies);

private:
    friend class NiLight;
    friend class NiNode;

    template <class T> void Move(T& field, const T& value)
    {
        if (field != value)
            field = value, MarkMoved();
    }
    void StayAwake();
    void Visit(float time, bool parentMoved);
    void VisitAtRest(bool parentMoved);
    void PlaceBelowParent();
    void MoveDescendants() const; // if they wait for it
    void PassProperties(const NiPropertyState& above);
    void PassEffects(NiPointer<NiEffectState> reaching);

    struct Rest {
        NiBound bound; // in model space
        bool isBehind; // the descendants have yet to follow
    };

    // Hot fields first: what update and draw read of an object that is static or culled.
    NiNode* parent = nullptr;
    bool hidden = false;
    bool moved = true;               // since the world transform was computed
    bool awake = true;               // this object or something below it has moved or has something to run
    bool animated = false;           // has an active controller, itself or on a property
    bool wantsUpdates = true;        // `OnUpdate` is overridden, or has not been tried yet
    mutable bool boundKnown = false; // then all below know theirs
    std::uint32_t cullMark = 0;
    mutable NiBound worldBound;
    std::uint32_t worldRevision = 0;
    float updateTime = 0; // of the last call of `OnUpdate`
    NiTransform world, local;
    NiPoint3 worldVelocity, velocity;
    std::unique_ptr<Rest> rest; // null unless the object is at rest
    std::unique_ptr<NiBound> fixedBound;
    std::vector<NiPointer<NiProperty>> properties;
    std::vector<NiLight*> lights;
};
