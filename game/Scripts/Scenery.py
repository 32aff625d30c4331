"""Suns and nebulae as this game shows them. Regions add them from their <Set>_S modules."""
import App

SUN_FLAMES = "data/Textures/Effects/SunFlaresOrange.tga"    # the name under which suns look for their animation
TEXTURE = "data/Textures/Scenery/%s.tga"

SOURCE_POSITION = 6     # a lens flare's light comes from where its source is
# Segments, texture, position, size, and for the rays the speed and amplitude of their wobble.
LENS_FLARE = (
    (32, "FlareGlare", 0.0, 0.55),
    (12, "FlareRays", 0.0, 0.8, 0.6, 0.08),
    (32, "FlareDisc", 0.45, 0.05),
    (48, "FlareRing", 0.8, 0.09),
    (32, "FlareDisc", 1.25, 0.035),
    (48, "FlareRing", 1.6, 0.16),
    (32, "FlareDisc", 1.9, 0.07),
)
# Of a great lamp, as seen from all over its region.
LAMP_FLARE = (
    (32, "FlareGlare", 0.0, 0.13),
    (12, "FlareRays", 0.0, 0.55, 0.4, 0.06),
)


def DefineAnimations():
    """The sheet has eight rows of eight frames, and two rows make one flame."""
    kSheet = App.g_kTextureAnimManager.AddContainer(SUN_FLAMES)
    for iFlame in range(4):
        kTrack = kSheet.AddTextureTrack(16)
        for i in range(16):
            fLeft, fTop = i % 8 / 8.0, (2 * iFlame + i // 8) / 8.0
            kTrack.SetFrame(i, fLeft, fTop + 0.125, fLeft + 0.125, fTop)


def AddSun(kSet, tPosition):
    """The sun gives no light itself: the region's key light must come from the same direction."""
    kSun = App.Sun_Create(420.0, 45.0)
    kSun.SetEnvironmentalShieldDamage(400.0)
    kSun.SetEnvironmentalHullDamage(400.0)
    kSun.SetTranslateXYZ(*tPosition)
    kSet.AddObjectToSet(kSun, "Sun")
    AddLensFlare(kSun)
    return kSun


def AddLensFlare(kSource, tDiscs=LENS_FLARE):
    """The end of a mission deletes all lens flares. A mission that keeps the region of the last one calls this again."""
    kFlare = App.LensFlare_Create(kSource.GetContainingSet())
    kFlare.SetSource(kSource, SOURCE_POSITION)
    for iSegments, sTexture, *tNumbers in tDiscs:
        kFlare.AddFlare(iSegments, TEXTURE % sTexture, *tNumbers)
    kFlare.Build()


def AddNebula(kSet, sName, tColor, tSpheres):
    """Inside the spheres (x, y, z, radius) one sees 150 units, and sensors reach a quarter as far."""
    kNebula = App.MetaNebula_Create(*tColor, 150.0, 4.0, TEXTURE % "NebulaWisps", TEXTURE % "NebulaCloud")
    for tSphere in tSpheres:
        kNebula.AddNebulaSphere(*tSphere)
    kSet.AddObjectToSet(kNebula, sName)
    return kNebula
