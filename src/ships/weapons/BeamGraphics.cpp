/*
 * Translates a phaser property into the two descriptions that a PhaserGraphic is built from, its
 * look and its emitter strip.
 */
#include "ships/weapons/BeamGraphics.h"

#include "ships/properties/PhaserProperty.h"

NiPointer<PhaserGraphic> CreatePhaserGraphic(const PhaserProperty& property, ObjectClass& owner)
{
    const BeamLook look{.outerShellColor = property.outerShellColor,
                        .innerShellColor = property.innerShellColor,
                        .outerCoreColor = property.outerCoreColor,
                        .innerCoreColor = property.innerCoreColor,
                        .sides = property.numSides,
                        .mainRadius = property.mainRadius,
                        .taperRadius = property.taperRadius,
                        .coreScale = property.coreScale,
                        .taperRatio = property.taperRatio,
                        .taperMinLength = property.taperMinLength,
                        .taperMaxLength = property.taperMaxLength,
                        .tilesPerUnit = property.lengthTextureTilePerUnit,
                        .perimeterTiles = property.perimeterTile,
                        .textureSpeed = property.textureSpeed,
                        .textureName = property.textureName.Get()};
    // The axes carry the size of the strip in their lengths: a unit forward vector with a length
    // of 2 becomes an axis 2 units long. The strip gets only the width of the arc, so limits of
    // -0.5 and 1.5 give 2.
    const EmitterStrip strip{.center = property.position,
                             .forwardAxis = property.forward * property.length,
                             .rightAxis = property.GetOrientationRight() * property.width,
                             .arcWidth = property.arcWidthAngles.max - property.arcWidthAngles.min};
    // The returned NiPointer takes hold of the new graphic, so no caller deletes it.
    return new PhaserGraphic(look, strip, owner);
}
