/*
 * Holds the part of the scene graph that all objects share: placing them in the world, bounding
 * them, handing properties and lights down, and drawing, copying and storing them. Work is put off
 * by three marks: `awake` leads Update to what needs a visit, `rest` delays the placing of
 * descendants, and `boundKnown` delays bounds. Update must run before world transforms are read,
 * and below an object at rest CatchUp as well. Properties and lights reach the objects only
 * through UpdateProperties and UpdateEffects.
 */
#include "engine/scene/NiAVObject.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiLight.h"
#include "engine/scene/NiNode.h"
#include "engine/scene/NiPropertyState.h"

#include <algorithm>
#include <utility>

NiAVObject::NiAVObject() = default;

NiAVObject::~NiAVObject()
{
    // The loop ends because detaching also takes the light out of this list.
    while (!lights.empty())
        lights.back()->DetachAffectedNode(this);
    // Properties point back at their holders without owning them, so a dying object has to remove
    // itself.
    for (const auto& property : properties)
        property->holders.erase(std::find(property->holders.begin(), property->holders.end(), this));
}

const std::vector<NiPointer<NiAVObject>>& NiAVObject::GetChildren() const
{
    static const std::vector<NiPointer<NiAVObject>> none;
    return none;
}

// Searches depth first, the object itself before its children, so the first match in that order
// wins when names repeat.
NiAVObject* NiAVObject::GetObjectByName(std::string_view wanted)
{
    if (GetName() == wanted)
        return this;
    for (const auto& child : GetChildren())
        if (NiAVObject* found = child ? child->GetObjectByName(wanted) : nullptr)
            return found;
    return nullptr;
}

void NiAVObject::SetLocal(const NiTransform& transform)
{
    SetRotation(transform.rotation);
    SetTranslation(transform.translation);
    SetScale(transform.scale);
}

// -- Updating ---------------------------------------------------------------------------------------------------------
//
// `awake` is a dirty flag that leads from the root to everything that has moved or is animated: the ancestors of an
// awake object are awake, up to the root or to one whose children are being visited. A visit first clears the flag;
// whatever needs another visit sets it again.

void NiAVObject::StayAwake()
{
    // Stops at the first object that is awake already, because those above it are awake too.
    // Repeated calls cost next to nothing.
    for (NiAVObject* object = this; object && !object->awake; object = object->parent)
        object->awake = true;
}

void NiAVObject::MarkMoved()
{
    moved = true;
    StayAwake();
}

void NiAVObject::WakeUp()
{
    animated = true;
    StayAwake();
}

void NiAVObject::Update(float time)
{
    if (!awake)
        return;
    // With a count of zero nobody owns the object through a pointer, and a temporary one would
    // delete it on its way out.
    const NiPointer<NiAVObject> hold = GetRefCount() > 0 ? this : nullptr; // a controller may let go of it
    Visit(time, false);
}

void NiAVObject::Visit(float time, bool parentMoved)
{
    awake = false;
    if (animated) {
        // The flag is worked out afresh on each visit: it stays on only while a controller of the
        // object or of one of its properties has more to do.
        animated = RunControllers(time);
        for (std::size_t i = 0; i < properties.size(); ++i)
            if (const NiPointer<NiProperty> property = properties[i]; property->RunControllers(time))
                animated = true;
    }
    // Read after the controllers have run, so that their moves take effect in this same visit.
    const bool turned = moved || parentMoved;
    moved = false;
    if (turned) {
        PlaceBelowParent();
        MarkBoundChanged();
        OnMoved();
    }
    const auto& children = GetChildren();
    // Goes by index and holds each child, since a visit can run controllers that change the list.
    // Children that are neither moved nor awake are skipped with all that is below them.
    for (std::size_t i = 0; i < children.size(); ++i)
        if (NiAVObject* const child = children[i]; child && (turned || child->awake)) {
            const NiPointer<NiAVObject> hold = child;
            child->rest ? child->VisitAtRest(turned) : child->Visit(time, turned);
        }
    // Time 0 marks the visits that MoveDescendants makes outside the regular update. The second
    // test keeps OnUpdate to one call for the same time.
    if (wantsUpdates && time != 0 && time != updateTime) {
        updateTime = time;
        OnUpdate(time);
    }
    // Sets the flag again that the visit cleared, here and on the ancestors, so that the next
    // Update finds its way back.
    if (animated || wantsUpdates)
        StayAwake();
}

void NiAVObject::PlaceBelowParent()
{
    world = parent ? parent->world * local : local;
    worldVelocity = parent ? parent->worldVelocity + velocity : velocity;
    ++worldRevision;
}

// Unless a class overrides this, the object asks for no further calls.
void NiAVObject::OnUpdate(float) { wantsUpdates = false; }

// Places the object regardless of its parent and its local transform, and the descendants by their
// local ones. The next move visited by Update replaces the result.
void NiAVObject::PlaceInWorld(const NiTransform& transform)
{
    world = transform;
    ++worldRevision;
    for (const auto& child : GetChildren())
        if (child)
            child->PlaceInWorld(world * child->local);
    // The children have been placed and bounded by now, so the bound can be computed from their
    // new places.
    boundKnown = false;
    GetWorldBound();
}

// -- Rest -------------------------------------------------------------------------------------------------------------
//
// A move of an object at rest takes its bound along. A change of shape below makes the bound unknown, as it does
// elsewhere.

void NiAVObject::SetAtRest(bool on)
{
    if (on == (rest != nullptr))
        return;
    if (on) {
        rest = std::make_unique<Rest>();
    } else {
        // Whether descendants are behind is noted in `rest`, so they have to catch up before it
        // goes.
        MoveDescendants();
        rest = nullptr;
        awake = false; // so that the ancestors are told
        StayAwake();
    }
    MarkBoundChanged();
}

void NiAVObject::VisitAtRest(bool parentMoved)
{
    awake = false;
    // Whether this object moved or something below woke up, the descendants are not visited now
    // but left to MoveDescendants.
    rest->isBehind = true;
    // The exchange comes first so that `moved` is cleared even when the parent has moved.
    if (!std::exchange(moved, false) && !parentMoved)
        return;
    // A bound taken at scale 0 has no usable form in the object's own space, so it cannot be
    // carried to the new place.
    const bool hadExtent = world.scale > 0;
    PlaceBelowParent();
    if (!boundKnown || !hadExtent)
        return MarkBoundChanged();
    worldBound = world * rest->bound;
    // Only the ancestors are told, since this object's own bound is right again. There is a
    // parent, because only a parent's visit leads here.
    parent->MarkBoundChanged();
}

void NiAVObject::MoveDescendants() const
{
    // The mark is cleared before the children are visited, so the work is done once per move.
    if (!rest || !std::exchange(rest->isBehind, false))
        return;
    // The visit counts as a move of the parent, so every child is placed anew, awake or not. Time
    // 0 keeps OnUpdate from running.
    for (const auto& child : GetChildren())
        if (child)
            child->Visit(0, true);
}

// Works from the root down: placing the descendants of an outer object at rest gives the inner
// ones the world transform that they build on.
void NiAVObject::CatchUp() const
{
    if (parent)
        parent->CatchUp();
    MoveDescendants();
}

// -- Bounds -----------------------------------------------------------------------------------------------------------
//
// Bounds are computed lazily. The ancestors of an object with an unknown bound have unknown bounds too, up to the root
// or to one with a fixed bound.

const NiBound& NiAVObject::GetWorldBound() const
{
    if (!boundKnown) {
        // Must precede the flag: visits to the children mark bounds as changed up to this object
        // and would clear it again.
        MoveDescendants();
        boundKnown = true;
        worldBound = fixedBound ? world * *fixedBound : ComputeWorldBound();
        // The bound is also kept in the object's own space, so that VisitAtRest can carry it along
        // without asking the children.
        if (rest)
            rest->bound = world.Inverse() * worldBound;
    }
    return worldBound;
}

void NiAVObject::MarkBoundChanged()
{
    // An unknown bound ends the walk, as those above are unknown already. A fixed bound above may
    // be known, but it does not depend on what is below it.
    for (const NiAVObject* object = this; object && object->boundKnown; object = object->parent)
        object->boundKnown = false;
}

void NiAVObject::SetFixedBound(const NiBound& bound)
{
    fixedBound = std::make_unique<NiBound>(bound);
    MarkBoundChanged();
}

// -- Properties and lights --------------------------------------------------------------------------------------------

void NiAVObject::AttachProperty(NiProperty* property)
{
    // An object holds at most one property of each type. Attaching the one that it has already
    // changes nothing, and another of the same type takes its place.
    if (!property || GetProperty(property->GetType()) == property)
        return;
    DetachProperty(property->GetType());
    properties.emplace_back(property);
    property->holders.push_back(this);
    // Visits are what run a property's controllers, so the object has to be awake for them.
    if (!property->GetControllers().empty())
        WakeUp();
}

NiPointer<NiProperty> NiAVObject::DetachProperty(int type)
{
    for (auto it = properties.begin(); it != properties.end(); ++it)
        if ((*it)->GetType() == type) {
            // This pointer keeps the property alive once the list lets go of it, and passes it to
            // the caller.
            NiPointer<NiProperty> property = *it;
            properties.erase(it);
            property->holders.erase(std::find(property->holders.begin(), property->holders.end(), this));
            return property;
        }
    return nullptr;
}

NiProperty* NiAVObject::GetProperty(int type) const
{
    for (const auto& property : properties)
        if (property->GetType() == type)
            return property;
    return nullptr;
}

// Walks upward and fills only places that are still empty, so the nearest ancestor wins for each
// type. Call it after properties change: attaching and detaching alter only the lists.
void NiAVObject::UpdateProperties()
{
    NiPropertyState above;
    for (const NiAVObject* object = parent; object; object = object->parent)
        for (const auto& property : object->properties)
            if (auto& place = above[property->GetType()]; !place)
                place = property;
    PassProperties(above);
    UpdateEffects();
}

void NiAVObject::PassProperties(const NiPropertyState& above)
{
    const NiPropertyState* inForce = &above;
    NiPropertyState own;
    // The state is copied only where an object has properties of its own; elsewhere the children
    // get the one from above by reference.
    if (!properties.empty()) {
        own = above;
        for (const auto& property : properties)
            own.Set(property);
        inForce = &own;
    }
    SetProperties(*inForce);
    for (const auto& child : GetChildren())
        if (child)
            child->PassProperties(*inForce);
}

static void AddMissingLights(std::vector<NiLight*>& list, const std::vector<NiLight*>& more)
{
    for (NiLight* light : more)
        if (std::find(list.begin(), list.end(), light) == list.end())
            list.push_back(light);
}

// Collects the lights of the ancestors, nearest first and without duplicates, before handing them
// down.
void NiAVObject::UpdateEffects()
{
    std::vector<NiLight*> above;
    for (const NiAVObject* object = parent; object; object = object->parent)
        AddMissingLights(above, object->lights);
    PassEffects(new NiEffectState(std::move(above)));
}

void NiAVObject::PassEffects(NiPointer<NiEffectState> reaching)
{
    // Objects without lights of their own share the state that reaches them. Others get a new one,
    // with their own lights ahead of those from above.
    if (!lights.empty()) {
        std::vector<NiLight*> own = lights;
        AddMissingLights(own, reaching->GetLights());
        reaching = new NiEffectState(std::move(own));
    }
    SetEffects(*reaching);
    for (const auto& child : GetChildren())
        if (child)
            child->PassEffects(reaching);
}

// -- Drawing ----------------------------------------------------------------------------------------------------------

void NiAVObject::Display(NiRenderer& renderer, NiCamera& camera, unsigned planes)
{
    if (hidden)
        return;
    // With no planes left to test, the bound is not even computed. A culled object counts once,
    // whatever is below it.
    if (planes != 0 && !camera.MaySee(GetWorldBound(), planes)) {
        ++renderer.statistics.culledNodes;
        return;
    }
    if (PreDisplay(camera))
        DisplayContents(renderer, camera, planes);
}

// -- Copies and files -------------------------------------------------------------------------------------------------

void NiAVObject::Fields(NiStream& stream)
{
    // The same calls read and write, so their order is the file format.
    NiAnimatable::Fields(stream);
    stream.Values(local.rotation, local.translation, local.scale, velocity, hidden);
    stream.Check(local.scale >= 0, "a negative scale");

    bool fixed = fixedBound != nullptr;
    stream.Values(fixed);
    if (fixed) {
        NiBound bound = fixedBound ? *fixedBound : NiBound();
        stream.Values(bound);
        if (stream.IsLoading())
            SetFixedBound(bound);
    }

    // Loading fills copies of the lists rather than the members, because attaching also has to
    // enter this object on the other side. AttachProperty ignores null, and of two properties of
    // one type the later stays.
    std::vector<NiPointer<NiProperty>> held = properties;
    stream.Links(held, NiProperty::TYPES);
    std::vector<NiLight*> shining = lights;
    stream.Links(shining);
    if (!stream.IsLoading())
        return;
    for (const auto& property : held)
        AttachProperty(property);
    for (NiLight* light : shining)
        if (light)
            light->AttachAffectedNode(this);
}

void NiAVObject::CopyMembers(const NiAVObject& original, NiCloneMap& copies)
{
    NiAnimatable::CopyMembers(original, copies);
    hidden = original.hidden;
    local = original.local, world = original.world;
    velocity = original.velocity, worldVelocity = original.worldVelocity;
    if (original.fixedBound)
        SetFixedBound(*original.fixedBound);
    // Goes through AttachProperty so that the copy is entered among the holders and woken if a
    // property has controllers.
    for (const auto& property : original.properties)
        AttachProperty(copies.Copy(property));
}
