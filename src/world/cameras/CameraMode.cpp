/*
 * Keeps a camera mode's named settings, records how the objects they name have moved, and supplies
 * the geometry for steering the camera. Numbers, points and object IDs live in separate tables.
 * IDs should change through SetAttrID, which keeps the tracked objects and the hulk handlers in
 * step with the table. RecordTrackedObjects has to run as game time passes, because the lagged
 * position and rotation are looked up in the samples it adds; an object without a history is used
 * where it is now.
 */
#include "world/cameras/CameraMode.h"

#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/placements/PlacementObject.h"
#include "world/sets/SetClass.h"

#include <numbers>

ClassHandlers CameraMode::Handlers()
{
    return {Unbound<&CameraMode::ObjectChangedToHulk>("CameraMode::ObjectChangedToHulk")};
}

CameraMode::CameraMode(std::int32_t id) : RKEventHandlerObject(id) { SetDefaults({{"Target", NO_OBJECT}}); }

CameraMode::CameraMode(CameraObjectClass* camera) : CameraMode() { steeredCamera = camera; }

CameraObjectClass* CameraMode::GetCamera() const { return steeredCamera; }

// -- Attributes -------------------------------------------------------------------------------------------------------

void CameraMode::SetDefaults(std::initializer_list<Default> defaults)
{
    // Writes straight into the tables, without the checks of the setters. An ID given here is
    // neither tracked nor watched for a hulk.
    for (const auto& [attribute, value] : defaults) {
        if (const auto* number = std::get_if<float>(&value))
            floats.Set(attribute, *number);
        else if (const auto* point = std::get_if<NiPoint3>(&value))
            points.Set(attribute, *point);
        else
            ids.Set(attribute, std::get<std::int32_t>(value));
    }
}

void CameraMode::SetAttrFloat(AttributeName attribute, float value)
{
    // NaN and infinity are dropped and the old value stays, so they cannot spread into the
    // camera's position.
    if (std::isfinite(value))
        floats.Set(attribute, value);
}

void CameraMode::SetAttrPoint(AttributeName attribute, const NiPoint3& value)
{
    if (value.IsFinite())
        points.Set(attribute, value);
}

ObjectClass* CameraMode::GetAttrIDObject(AttributeName attribute) const
{
    // IDs are resolved only within the camera's own set: a mode without a camera, or a camera
    // outside any set, finds nothing. Members of the set are tried before placements.
    const SetClass* set = GetCamera() ? GetCamera()->GetContainingSet() : nullptr;
    const std::int32_t id = GetAttrID(attribute);
    if (!set || id == NO_OBJECT)
        return nullptr;
    ObjectClass* const member = set->GetClassObjectByID<ObjectClass>(id);
    return member ? member : PlacementObject::GetPlacementByID(set, id);
}

void CameraMode::SetAttrIDObject(AttributeName attribute, const ObjectClass* object)
{
    SetAttrID(attribute, object ? object->GetObjID() : NO_OBJECT);
}

void CameraMode::SetAttrID(AttributeName attribute, std::int32_t id)
{
    // The ID is stored before the comparison, so a missing attribute is created even if the new ID
    // equals what was read for it. An unchanged ID then stops, which avoids registering the
    // handler twice.
    const std::int32_t oldID = GetAttrID(attribute);
    ids.Set(attribute, id);
    if (id == oldID)
        return;
    const char* const hulkHandler = HandlerName<&CameraMode::ObjectChangedToHulk>();
    if (const auto* old = GetObjectByID<ObjectClass>(oldID))
        g_kEventManager.RemoveBroadcastHandler(ET_OBJECT_CONVERTED_TO_HULK, this, hulkHandler, old);
    // Runs after the new ID is stored, so the count is up to date. If `Target` moves from 5 to 7
    // while another attribute still holds 5, the history of 5 is kept.
    std::erase_if(tracked, [this](const TrackedObject& entry) {
        return !entry.object || ids.CountValue(entry.object.GetID()) == 0;
    });
    if (auto* object = GetObjectByID<ObjectClass>(id)) {
        Track(*object);
        g_kEventManager.AddBroadcastHandler(ET_OBJECT_CONVERTED_TO_HULK, this, hulkHandler, RKHandler::PROGRAM, object);
    }
}

// The event's source is the wreck, its destination the object that the wreck replaces.
void CameraMode::ObjectChangedToHulk(RKEvent* event)
{
    const RKObject *hulk = event->GetSource(), *object = event->GetDestination();
    if (!hulk || !object)
        return;
    // Going through SetAttrID moves the tracking and the handler to the wreck along with the ID.
    for (const auto& entry : std::vector(ids.GetEntries())) // a copy, since setters may add attributes
        if (entry.value == object->GetObjID())
            SetAttrID(AttributeName(entry.name), hulk->GetObjID());
}

// -- Lag --------------------------------------------------------------------------------------------------------------

void CameraMode::Track(ObjectClass& object)
{
    if (FindHistory(object))
        return;
    // The first sample is taken at once, so a new history is never empty when a lagged position is
    // asked for before the next recording.
    tracked.push_back({&object, {}});
    tracked.back().history.AddSample(gameClock.gameTime, object.GetWorldLocation(), object.GetWorldRotation());
}

void CameraMode::RecordTrackedObjects()
{
    for (auto& [object, history] : tracked)
        if (object)
            history.AddSample(gameClock.gameTime, object->GetWorldLocation(), object->GetWorldRotation());
}

const MotionHistory* CameraMode::FindHistory(const ObjectClass& object) const
{
    for (const TrackedObject& entry : tracked)
        if (entry.object.Get() == &object)
            return &entry.history;
    return nullptr;
}

// Seconds. Large ships feel heavy because the camera is slow to follow them.
static float GetAutomaticLag(const ObjectClass& object) { return std::max(object.GetRadius() * 0.2293578f, 0.125f); }

// Looks up where the object was `lag` seconds ago. Without a `LagPos` attribute the lag follows
// the size: radius 2 gives about 0.46 s, while radius 0.5 would give 0.11 and is raised to 0.125.
// A lag of zero or less turns the effect off.
NiPoint3 CameraMode::GetLaggedPosition(const ObjectClass& object) const
{
    const NiPoint3 current = object.GetWorldLocation();
    const float lag = floats.Get("LagPos", GetAutomaticLag(object));
    const MotionHistory* history = FindHistory(object);
    if (lag <= 0 || !history)
        return current;
    const NiPoint3 lagged = history->GetPosition(gameClock.gameTime - lag);
    const float limit = GetAttrFloat("MaxLagDist");
    if (limit <= 0)
        return lagged;
    // The arctangent squeezes the distance smoothly below the limit instead of cutting it off.
    // With a limit of 10, a distance of 1 becomes 5, since atan(1) is half of pi / 2, and even a
    // huge distance stays within 10.
    NiPoint3 direction = lagged - current;
    const float distance = direction.Unitize();
    return current + direction * (limit * std::atan(distance) / (std::numbers::pi_v<float> / 2));
}

NiMatrix3 CameraMode::GetLaggedRotation(const ObjectClass& object) const
{
    const float given = GetAttrFloat("LagRot");
    // NOT_SET asks for the automatic lag, whereas an explicit 0 means no lag at all.
    const float lag = given == NOT_SET ? GetAutomaticLag(object) : given;
    const MotionHistory* history = FindHistory(object);
    if (lag <= 0 || !history)
        return object.GetWorldRotation();
    return history->GetRotation(gameClock.gameTime - lag);
}

// -- Steering ---------------------------------------------------------------------------------------------------------

void CameraMode::Rotate(const NiMatrix3& rotation)
{
    if (GetCamera())
        GetCamera()->BaseObjectClass::Rotate(rotation);
}

// Slides the position along the line of sight only, so the aim is kept. It first backs away until
// the object's centre is its radius plus the near plane ahead: with radius 4, near plane 1 and a
// centre 3 ahead, it moves back 2. The mode must have a camera.
NiPoint3 CameraMode::KeepClear(NiPoint3 position, const NiPoint3& lookPoint, const ObjectClass& object,
                               const ObjectClass* behind) const
{
    const NiPoint3 sight = (lookPoint - position).Unitized();
    const float neededDepth = object.GetRadius() + GetCamera()->GetNiFrustum().m_fNear;
    position -= sight * std::max(neededDepth - (object.GetWorldLocation() - position).Dot(sight), 0.0f);
    // Comes last, so clearing the object behind wins when there is not enough room for both.
    if (behind)
        position += sight * std::max(behind->GetRadius() - (position - behind->GetWorldLocation()).Dot(sight), 0.0f);
    return position;
}

void CameraMode::AimCamera(const NiPoint3& direction, const NiPoint3& up) const
{
    const NiPoint3 forward = direction.Unitized();
    // Without a direction there is nothing to aim at, and the camera keeps its rotation.
    if (forward == NiPoint3::ZERO)
        return;
    NiPoint3 right = forward.Cross(up).Unitized();
    // `up` was zero or parallel to the view, so any perpendicular will do. The up axis is then
    // recomputed from the other two, which keeps all three at right angles even if `up` was
    // slanted.
    if (right == NiPoint3::ZERO)
        right = forward.Perpendicular();
    GetCamera()->SetMatrixRotation({forward, right.Cross(forward), right});
}

// A positive amount moves closer: at distance 100, an amount of 1 gives 50 and -1 gives 150. The
// minimum is tested first and wins even if it exceeds the maximum.
float CameraMode::ClampZoomDistance(float distance, float minimum, float maximum, float amount)
{
    const float zoomed = (1 - amount / 2) * distance;
    return zoomed < minimum ? minimum : std::min(zoomed, maximum);
}

// Maps 0 to 0, 0.5 to 0.5 and 1 to 1 with no speed at either end; 0.25 gives about 0.15. `t` is
// expected in the range 0 to 1.
float CameraMode::EaseInOut(float t) { return 0.5f - 0.5f * std::cos(std::numbers::pi_v<float> * t); }

// -- Saved games ------------------------------------------------------------------------------------------------------

void CameraMode::Fields(Record& record)
{
    // The order of these calls is the recorded layout, so a field moved here would no longer match
    // data written before.
    RKEventHandlerObject::Fields(record);
    std::int32_t holders = refCount; // not restored: each holder counts itself again when it is loaded
    record.Values(holders, active);
    record.VitalRef(steeredCamera);
    record.TextOrNull(ownName);
    floats.Fields(record);
    ids.Fields(record);
    points.Fields(record);
    const auto trackedFields = [&](TrackedObject& entry) {
        std::int32_t uses = ids.CountValue(entry.object.GetID()); // not restored either
        record.Values(uses);
        record.Ref(entry.object);
        entry.history.Fields(record);
    };
    record.List(tracked, trackedFields, 16);
}

void CameraModeRef::Fields(Record& record)
{
    record.NeededRef(ref);
    // This is the recount that CameraMode::Fields relies on. The hold is taken in the fix-up pass
    // alone, so the other passes add nothing to the count.
    if (record.IsFixingUp())
        Hold();
}
