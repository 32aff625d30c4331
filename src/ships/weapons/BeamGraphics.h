#pragma once

#include "effects/weapons/PhaserGraphic.h"

class PhaserProperty;

// The graphic of a phaser bank, with the strip and the look that its property has now.
NiPointer<PhaserGraphic> CreatePhaserGraphic(const PhaserProperty& property, ObjectClass& owner);
