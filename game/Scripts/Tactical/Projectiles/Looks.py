"""What the projectile modules share."""
import App
import Visuals

CORE, GLOW = "data/Textures/Tactical/TorpedoCore.tga", "data/Textures/Tactical/TorpedoGlow.tga"


def Color(tRGB):
    kColor = App.RKColorA()
    kColor.SetRGBA(*tRGB, 1.0)
    return kColor


def MakeFlare(kTorpedo, tGlow, fCoreSize, fGlowSize):
    """A white core in a pulsing glow of that colour, with ten thin flares and a trail of smoke."""
    Visuals.GiveSmokeTrail(kTorpedo)
    kTorpedo.CreateTorpedoModel(CORE, Color((1.0, 1.0, 0.95)), fCoreSize, 1.2,
                                GLOW, Color(tGlow), 6.0, fGlowSize, 1.24 * fGlowSize,
                                CORE, Color(tGlow), 10, 0.02, 0.4)
