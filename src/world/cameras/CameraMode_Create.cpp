/*
 * Builds a camera mode from its type name, by way of a fixed table that pairs each name with a
 * class record.
 */
#include "world/cameras/CameraObjectClass.h"
#include "world/cameras/ChaseCameraMode.h"
#include "world/cameras/DropAndWatchMode.h"
#include "world/cameras/LockedPositionMode.h"
#include "world/cameras/MapCameraMode.h"
#include "world/cameras/PlaceByDirectionMode.h"
#include "world/cameras/PlacementWatchMode.h"
#include "world/cameras/TargetCameraMode.h"
#include "world/cameras/TorpCameraMode.h"
#include "world/cameras/ZoomTargetMode.h"

// The name must match exactly, including case. No reference is counted here: the caller passes the
// mode on to a CameraModeRef, which deletes it when the last one lets go.
CameraMode* CameraMode::Create(const char* typeName, CameraObjectClass* camera)
{
    static constexpr std::pair<std::string_view, const ClassRecord*> types[] = {
        {"Chase", &ChaseCameraMode::ms_RTTI},         {"Target", &TargetCameraMode::ms_RTTI},
        {"ZoomTarget", &ZoomTargetMode::ms_RTTI},     {"Map", &MapCameraMode::ms_RTTI},
        {"DropAndWatch", &DropAndWatchMode::ms_RTTI}, {"PlacementWatch", &PlacementWatchMode::ms_RTTI},
        {"Locked", &LockedPositionMode::ms_RTTI},     {"PlaceByDirection", &PlaceByDirectionMode::ms_RTTI},
        {"TorpCam", &TorpCameraMode::ms_RTTI},
    };
    for (const auto& [name, type] : types)
        if (typeName && name == typeName) {
            auto* const mode = static_cast<CameraMode*>(type->create(0));
            // The record's factory takes only an ID, so the camera has to be filled in afterwards.
            mode->steeredCamera = camera;
            return mode;
        }
    return nullptr;
}
