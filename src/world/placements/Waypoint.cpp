/*
 * Links waypoints into an open or closed path and keeps, for each one with a next waypoint, the
 * curve that leads there. `SetLinks` changes one waypoint only, so the insert methods and the
 * destructor call it on every neighbour concerned to keep both directions in step. Changed links,
 * updates and loading all end in `RebuildPath`, which renews the curve and its visible line.
 */
#include "world/placements/Waypoint.h"

#include "framework/EventTypes.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "world/placements/PlacementText.h"
#include "world/placements/WaypointPathLine.h"
#include "world/sets/SetManager.h"

#include <algorithm>
#include <cmath>

ClassHandlers Waypoint::Handlers()
{
    return {On<&Waypoint::HandleSetSpeed>(ET_SET_WAYPOINT_SPEED, "Waypoint::HandleSetSpeed")};
}

Waypoint::Waypoint(std::int32_t id) : PlacementObject(id) {}

Waypoint::Waypoint(const char* name, const char* setName, const char* modelFile)
    : PlacementObject(name, setName, modelFile)
{}

// Joins the two neighbours: when B goes from A, B, C, A and C become adjacent. If A and B form a
// closed path, A would be linked to itself, which `SetLinks` turns into no link.
Waypoint::~Waypoint()
{
    if (Waypoint* before = previous)
        before->SetLinks(next, before->previous);
    if (Waypoint* after = next)
        after->SetLinks(after->next, previous);
}

// The base class goes first so that the curve uses the new position. The curve that ends here
// belongs to `previous` and follows when that one is updated.
void Waypoint::Update(float time)
{
    PlacementObject::Update(time);
    RebuildPath();
}

// The line was built with the old set's scene root, so it is dropped before the set changes.
void Waypoint::SetContainingSet(SetClass* set)
{
    pathLine.reset(); // the next update builds one in the new set
    PlacementObject::SetContainingSet(set);
}

// Infinite and NaN values are ignored and the old speed stays, as they would spread into the
// control points. The curve takes up a new speed at the next rebuild.
void Waypoint::SetSpeed(float newSpeed)
{
    if (std::isfinite(newSpeed))
        speed = newSpeed;
}

void Waypoint::HandleSetSpeed(RKEvent* event)
{
    // An event cannot set a negative speed: -5 becomes 0. Other event types are ignored.
    if (const auto* change = Cast<RKFloatEvent>(event))
        SetSpeed(std::max(change->GetValue(), 0.0f));
}

// -- Links ------------------------------------------------------------------------------------------------------------

// A waypoint is never its own neighbour, not even when it is the last one left of a closed path.
void Waypoint::SetLinks(Waypoint* newNext, Waypoint* newPrevious)
{
    previous = newPrevious == this ? nullptr : newPrevious;
    // No curve depends on `previous`, so a rebuild is needed only when `next` changes.
    if (newNext == next)
        return;
    next = newNext == this ? nullptr : newNext;
    RebuildPath();
}

void Waypoint::InsertAfterObj(Waypoint* other)
{
    if (!other || other == this)
        return;
    // With A before C, inserting B gives A, B, C. If A has no next, or B already is its next, B
    // keeps its own successor.
    Waypoint* const following = next && next != other ? next : other->next;
    other->SetLinks(following, this);
    SetLinks(other, previous);
    if (following)
        following->SetLinks(following->next, other);
    // `SetLinks` skips the rebuild when `next` stays the same, so the curve from `other` is
    // renewed here.
    other->RebuildPath();
}

void Waypoint::InsertBeforeObj(Waypoint* other)
{
    if (!other || other == this)
        return;
    // The mirror image of `InsertAfterObj`: a waypoint with nothing else before it leaves `other`
    // its own predecessor.
    Waypoint* const preceding = previous && previous != other ? previous : other->previous;
    other->SetLinks(this, preceding);
    SetLinks(next, other);
    if (preceding)
        preceding->SetLinks(other, preceding->previous);
    RebuildPath();
}

void Waypoint::InsertBeforeByName(const char* setName, const char* otherName)
{
    // An unknown set ends the call here, because `GetObject` would search all sets if given null.
    if (const SetClass* set = setName ? g_kSetManager.GetSet(setName) : nullptr)
        InsertBeforeObj(Cast<Waypoint>(GetObject(set, otherName)));
}

void Waypoint::InsertBeforeByID(const char* setName, std::int32_t otherID)
{
    if (const SetClass* set = setName ? g_kSetManager.GetSet(setName) : nullptr)
        InsertBeforeObj(Cast<Waypoint>(GetPlacementByID(set, otherID)));
}

// -- The curve --------------------------------------------------------------------------------------------------------

NiPoint3 Waypoint::GetPathPoint(float t) const
{
    return curve.GetControlPoints().empty() ? GetWorldLocation() : curve.Evaluate(t);
}

void Waypoint::RebuildPath()
{
    constexpr float TANGENT_SECONDS = 4; // a tangent is as long as this much flight at the waypoint's speed
    bool changed = false;
    if (const Waypoint* end = next) {
        const NiPoint3 from = GetWorldLocation(), to = end->GetWorldLocation();
        // At speed 5 a tangent is 20 long. From y = 0 to y = 100, with both waypoints facing along
        // y, the points lie at 0, 20, 80 and 100.
        const NiPoint3 points[] = {from, from + GetWorldForward() * (speed * TANGENT_SECONDS),
                                   to - end->GetWorldForward() * (end->speed * TANGENT_SECONDS), to};
        changed = !std::ranges::equal(points, curve.GetControlPoints(), std::equal_to<NiPoint3>());
        if (changed)
            curve = BezierCurve(points);
    }

    // The line needs a next waypoint, visibility and a set. The curve above does without the last
    // two, so `GetPathPoint` works for hidden waypoints too.
    if (!next || IsHidden() || !GetContainingSet())
        pathLine.reset();
    else if (changed || !pathLine)
        pathLine = std::make_unique<WaypointPathLine>(*GetContainingSet()->GetSceneRoot(), curve);
}

// -- Python source and saved games ------------------------------------------------------------------------------------

void Waypoint::WritePlacementBody(ScriptWriter& script) const
{
    PlacementObject::WritePlacementBody(script);
    PlacementText::WriteCall(script, "kThis.SetSpeed", {speed});
}

bool Waypoint::SaveObjectSecondPass(ScriptWriter& script) const
{
    // Each link is written from its first end only; `InsertAfterObj` restores the opposite
    // direction.
    return !next || PlacementText::WriteLink(script, *this, *next);
}

void Waypoint::Fields(Record& record)
{
    PlacementObject::Fields(record);
    record.Values(speed);
    record.Ref(next);
    record.Ref(previous);
}

// The curve is not among the recorded fields, so it is built again from the restored links.
void Waypoint::FixupPtrs()
{
    PlacementObject::FixupPtrs();
    RebuildPath();
}
