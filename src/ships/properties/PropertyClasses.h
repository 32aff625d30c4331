#pragma once

// Every ship property class, for the few files that deal with all of them.

#include "ships/properties/BlinkingLightProperty.h"
#include "ships/properties/CloakingSubsystemProperty.h"
#include "ships/properties/EffectEmitterProperty.h"
#include "ships/properties/EnergyWeaponProperty.h"
#include "ships/properties/EngineGlowProperty.h"
#include "ships/properties/EngineProperty.h"
#include "ships/properties/ExplodeEmitterProperty.h"
#include "ships/properties/HullProperty.h"
#include "ships/properties/ImpulseEngineProperty.h"
#include "ships/properties/ObjectEmitterProperty.h"
#include "ships/properties/PhaserProperty.h"
#include "ships/properties/PositionOrientationProperty.h"
#include "ships/properties/PowerProperty.h"
#include "ships/properties/PoweredSubsystemProperty.h"
#include "ships/properties/PulseWeaponProperty.h"
#include "ships/properties/RepairSubsystemProperty.h"
#include "ships/properties/SensorProperty.h"
#include "ships/properties/ShieldProperty.h"
#include "ships/properties/ShipProperty.h"
#include "ships/properties/SmokeEmitterProperty.h"
#include "ships/properties/SparkEmitterProperty.h"
#include "ships/properties/SubsystemProperty.h"
#include "ships/properties/TorpedoSystemProperty.h"
#include "ships/properties/TorpedoTubeProperty.h"
#include "ships/properties/TractorBeamProperty.h"
#include "ships/properties/WarpEngineProperty.h"
#include "ships/properties/WeaponProperty.h"
#include "ships/properties/WeaponSystemProperty.h"

#include <span>

// For the class table.
std::span<const ClassRecord* const> PropertyClasses();
