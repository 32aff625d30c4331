/*
 * Collects the class records of the world's objects, cameras and their modes, placements, groups,
 * sets and events into one table. Only the addresses of the static ms_RTTI members are stored, so
 * no object of these classes is created and the records themselves are not copied. Several listed
 * classes, such as Backdrop, SetClass and PlacementObject, have no header of their own name above
 * and arrive through other headers, so an include that looks unneeded may still be required.
 */
#include "world/WorldClasses.h"

#include "world/WaypointEvent.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/cameras/ChaseCameraMode.h"
#include "world/cameras/DropAndWatchMode.h"
#include "world/cameras/LockedPositionMode.h"
#include "world/cameras/MapCameraMode.h"
#include "world/cameras/PlaceByDirectionMode.h"
#include "world/cameras/PlacementWatchMode.h"
#include "world/cameras/SpaceCamera.h"
#include "world/cameras/TargetCameraMode.h"
#include "world/cameras/TorpCameraMode.h"
#include "world/cameras/ZoomTargetMode.h"
#include "world/collision/CollisionEvent.h"
#include "world/collision/ProximityCheck.h"
#include "world/collision/ProximityEvent.h"
#include "world/collision/ProximityManager.h"
#include "world/objects/DamageableObject.h"
#include "world/objects/LightObjectClass.h"
#include "world/objects/ObjectClass.h"
#include "world/objects/ObjectGroup.h"
#include "world/placements/AsteroidFieldPlacement.h"
#include "world/placements/GridClass.h"
#include "world/placements/LightPlacement.h"
#include "world/placements/Waypoint.h"
#include "world/scenery/AsteroidField.h"
#include "world/scenery/AsteroidTile.h"
#include "world/scenery/Planet.h"
#include "world/scenery/StarSphere.h"
#include "world/sets/SetManager.h"

// Returns a view of a static array, so the pointers stay valid for as long as the program runs and
// repeated calls give the same table. Being constexpr, the table is filled at compile time and can
// be read even while other static objects are being initialised. The span takes its length from
// the array, so there is no separate count to keep in step when a class is added or removed.
std::span<const ClassRecord* const> WorldClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &BaseObjectClass::ms_RTTI,
        &ObjectClass::ms_RTTI,
        &PhysicsObjectClass::ms_RTTI,
        &DamageableObject::ms_RTTI,
        &Backdrop::ms_RTTI,
        &BackdropSphere::ms_RTTI,
        &StarSphere::ms_RTTI,
        &Planet::ms_RTTI,
        &AsteroidField::ms_RTTI,
        &AsteroidTile::ms_RTTI,
        &LightObjectClass::ms_RTTI,
        &CameraObjectClass::ms_RTTI,
        &SpaceCamera::ms_RTTI,
        &CameraMode::ms_RTTI,
        &IdealControlledCameraMode::ms_RTTI,
        &ChaseCameraMode::ms_RTTI,
        &TargetCameraMode::ms_RTTI,
        &ZoomTargetMode::ms_RTTI,
        &TorpCameraMode::ms_RTTI,
        &MapCameraMode::ms_RTTI,
        &DropAndWatchMode::ms_RTTI,
        &PlacementWatchMode::ms_RTTI,
        &LockedPositionMode::ms_RTTI,
        &PlaceByDirectionMode::ms_RTTI,
        &PlacementObject::ms_RTTI,
        &Waypoint::ms_RTTI,
        &LightPlacement::ms_RTTI,
        &AsteroidFieldPlacement::ms_RTTI,
        &GridClass::ms_RTTI,
        &ObjectGroup::ms_RTTI,
        &ObjectGroupWithInfo::ms_RTTI,
        &SetClass::ms_RTTI,
        &SetManager::ms_RTTI,
        &ProximityManager::ms_RTTI,
        &ProximityCheck::ms_RTTI,
        &ProximityEvent::ms_RTTI,
        &CollisionEvent::ms_RTTI,
        &WaypointEvent::ms_RTTI,
    };
    // clang-format on
    return classes;
}
