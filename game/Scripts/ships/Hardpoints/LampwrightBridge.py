"""The points of the wheelhouse at which damage shows. Positions are in the room: the screen toward -y, up +z, 40 units a metre.

Crew within 36 units of a spark emitter flinch, and those within 60 of an explosion are thrown; both are measured to the feet."""
import App

UP, AFT, TOWARD_MIDDLE = (0.0, 0.0, 1.0), (0.0, 0.55, 0.83), (0.55, 0.0, 0.83)   # the last two leave the desks' slopes


def Point(tXYZ):
    kPoint = App.RKPoint3()
    kPoint.SetXYZ(*tXYZ)
    return kPoint


def Emitter(Create, sName, tPosition, tDirection):
    kForward = Point(tDirection)
    kForward.Unitize()
    kRight = kForward.UnitCross(Point((0.0, 1.0, 0.0)))
    kEmitter = Create(sName)
    kEmitter.SetPosition(Point(tPosition))
    kEmitter.SetOrientation(kForward, kRight.UnitCross(kForward), kRight)
    return kEmitter


Sparks, Smoke, Explosion = App.SparkEmitterProperty_Create, App.SmokeEmitterProperty_Create, App.ExplodeEmitterProperty_Create

Properties = [
    # Low inside the desks, so that they reach the officers. The sparks burst out through the slope.
    Emitter(Sparks, "Guns Sparks Left", (-104.0, -126.0, 22.0), UP),
    Emitter(Sparks, "Guns Sparks Right", (-132.0, -126.0, 22.0), UP),
    Emitter(Sparks, "Glass Sparks Left", (132.0, -126.0, 22.0), UP),
    Emitter(Sparks, "Glass Sparks Right", (104.0, -126.0, 22.0), UP),
    Emitter(Sparks, "Works Sparks", (-190.0, 32.0, 22.0), UP),
    Emitter(Sparks, "Wheel Sparks", (6.0, -104.0, 8.0), UP),
    Emitter(Sparks, "Lamp Sparks", (72.0, -124.0, 102.0), (0.0, 0.0, -1.0)),

    Emitter(Smoke, "Guns Smoke", (-118.0, -140.0, 58.0), UP),
    Emitter(Smoke, "Glass Smoke", (118.0, -140.0, 58.0), UP),
    Emitter(Smoke, "Works Smoke", (-204.0, 44.0, 58.0), UP),

    Emitter(Explosion, "Guns Explosion", (-118.0, -128.0, 48.0), AFT),
    Emitter(Explosion, "Glass Explosion", (118.0, -128.0, 48.0), AFT),
    Emitter(Explosion, "Works Explosion", (-192.0, 44.0, 48.0), TOWARD_MIDDLE),
]
