#include "world/cameras/CameraMode.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/objects/ObjectClass.h"
#include "world/sets/SetClass.h"

ClassHandlers CameraMode::Handlers()
{
    return {Unbound<&CameraMode::ObjectChangedToHulk>("CameraMode::ObjectChangedToHulk")};
}

CameraMode::CameraMode(std::int32_t id) : RKEventHandlerObject(id) { ids[std::string_view("Target")] = 0; }

CameraMode::CameraMode(CameraObjectClass* camera) : CameraMode() { steeredCamera = camera; }

CameraObjectClass* CameraMode::GetCamera() const { return steeredCamera; }

// -- Attributes -------------------------------------------------------------------------------------------------------

std::optional<float> CameraMode::FindAttrFloat(std::string_view attribute) const
{
    const float* value = floats.Find(attribute);
    return value ? std::optional(*value) : std::nullopt;
}

void CameraMode::SetAttrFloat(std::string_view attribute, float value) { floats[attribute] = value; }

RKPoint3 CameraMode::GetAttrPoint(std::string_view attribute) const
{
    const RKPoint3* value = points.Find(attribute);
    return value ? *value : RKPoint3();
}

void CameraMode::SetAttrPoint(std::string_view attribute, const NiPoint3& value) { points[attribute] = value; }

std::int32_t CameraMode::GetAttrID(std::string_view attribute) const
{
    const std::int32_t* id = ids.Find(attribute);
    return id ? *id : 0;
}

ObjectClass* CameraMode::GetAttrIDObject(std::string_view attribute) const
{
    const SetClass* set = GetCamera() ? GetCamera()->GetContainingSet() : nullptr;
    return set ? set->GetClassObjectByID<ObjectClass>(GetAttrID(attribute)) : nullptr;
}

void CameraMode::SetAttrID(std::string_view attribute, std::int32_t id)
{
    std::int32_t& value = ids[attribute];
    if (value == id)
        return;
    if (const auto* old = GetObjectByID<ObjectClass>(value))
        g_kEventManager.RemoveBroadcastHandler(ET_OBJECT_CONVERTED_TO_HULK, this,
                                               HandlerName<&CameraMode::ObjectChangedToHulk>(), old);
    value = id;
    if (auto* object = GetObjectByID<ObjectClass>(id))
        g_kEventManager.AddBroadcastHandler(ET_OBJECT_CONVERTED_TO_HULK, this,
                                            HandlerName<&CameraMode::ObjectChangedToHulk>(), RKHandler::PROGRAM,
                                            object);
}

// The event goes to the object that was; the wreck sends it.
void CameraMode::ObjectChangedToHulk(RKEvent* event)
{
    const RKObject *hulk = event->GetSource(), *object = event->GetDestination();
    if (!hulk || !object)
        return;
    std::vector<std::string> affected; // setting one may change the table
    for (const auto& [attribute, id] : ids)
        if (id == object->GetObjID())
            affected.push_back(attribute);
    for (const std::string& attribute : affected)
        SetAttrID(attribute, hulk->GetObjID());
}

// -- Turning by hand --------------------------------------------------------------------------------------------------

void CameraMode::Rotate(const NiMatrix3& rotation)
{
    if (GetCamera())
        GetCamera()->BaseObjectClass::Rotate(rotation);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void CameraMode::Fields(Record& record)
{
    RKEventHandlerObject::Fields(record);
    std::int32_t holders = refCount; // they count themselves again when they come back
    record.Values(holders, active);
    record.VitalRef(steeredCamera);
    record.TextOrNull(ownName);
    record.Map(floats, [&record](float& value) { record.Values(value); });
    record.Map(ids, [&record](std::int32_t& id) { record.Values(id); });
    record.Map(points, [&record](RKPoint3& point) { record.Values(point); }, 12);
    std::int32_t trackedObjects = 0;
    record.Values(trackedObjects);
}

void CameraModeRef::Fields(Record& record)
{
    record.NeededRef(ref);
    if (record.IsFixingUp())
        Hold();
}
