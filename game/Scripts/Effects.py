"""What is seen and heard when objects are hit, collide or explode. The program calls these functions by name."""
import App
import Collisions
import Visuals
from Distances import GetDistance

DYING_TIME = 2.5            # seconds from the first blast until the ship is gone
BLASTS = (                  # when each comes, in seconds, its size in the ship's radii, and whether it tears a hole
    (0.0, 0.6, 1), (0.35, 0.4, 1), (0.75, 0.6, 1), (1.05, 0.5, 0),
    (1.35, 0.8, 1), (1.6, 0.6, 0), (1.85, 0.9, 1), (2.05, 0.8, 0))
HOLE_RADIUS, HOLE_STRENGTH = 1.0, 800.0
FIREBALL_LEAD = 0.25        # seconds from its beginning until it hides the ship
TUMBLE = (0.7, 0.0, 0.3)    # how the last blast spins a ship, and so her wreck, in radians a second around her own axes
WRECK_FIRES = (4.0, 7.0, 12.0)  # how long each burns on the wreck, in seconds
DETAIL_RADII = 120.0        # seen from farther away, in her own radii, a ship is a few pixels wide
SPLASH_PER_HULL = 0.1       # damage to its neighbours for each point of the hull
SPLASH_RADII = 3.0          # how far that reaches, in the ship's own radii


def PhaserHullHit(kObject, kEvent):
    if IsSeen(kObject):
        PlaySound("Hull Hit", kObject)
        Visuals.HullHit(kObject, kEvent.GetObjectHitPoint(), kEvent.GetObjectHitNormal(), 0.25)


g_iLastTorpedo = App.NULL_ID    # that has hit a hull


def TorpedoHullHit(kObject, kEvent):
    """The object is a ship, a wreck, a rock or a planet. A torpedo that breaks a subsystem hits again in the same moment with
    the force that is left, and that is still one blast."""
    global g_iLastTorpedo
    iLast, g_iLastTorpedo = g_iLastTorpedo, kEvent.GetSource().GetObjID() if kEvent.GetSource() else App.NULL_ID
    if IsSeen(kObject):
        if not iLast or iLast != g_iLastTorpedo:
            PlaySound("Blast 1", kObject)
        Visuals.HullHit(kObject, kEvent.GetObjectHitPoint(), kEvent.GetObjectHitNormal(), 0.6)


def TorpedoShieldHit(kShip, kEvent):
    if IsSeen(kShip):
        PlaySound("Shield Hit", kShip)
        Visuals.ShieldBurst(kShip, kEvent.GetObjectHitPoint())


# The streaks of the warp set, in world units. The width is measured from the middle.
g_pcWarpTrailTextureName = "data/Textures/Warp/WarpTrail.tga"
g_fWarpTrailWidth = 0.07
g_fWarpTrailHeight = 12.0


def CollisionEffect(kObject, kEvent):
    """The program calls this for each object of a collision. The handler after it dents the hull."""
    if IsSeen(kObject) and kEvent.GetCollisionForce() > 0.1 * kObject.GetMass():
        PlaySound("Collision", kObject)
    if kShip := App.ShipClass_Cast(kObject):
        Collisions.Collide(kShip, kEvent)
    kObject.CallNextHandler(kEvent)


def ObjectExploding(kShip):
    """The death script of ships that have none of their own. Every death script must set the ship's life time.

    Blasts run through her, ever larger ones, until a fireball swallows her. In its light the wreck takes her place."""
    kShip.SetLifeTime(DYING_TIME)
    if kHull := kShip.GetHull():
        kShip.SetSplashDamage(SPLASH_PER_HULL * kHull.GetMaxCondition(), SPLASH_RADII * kShip.GetRadius())
    kDeath = App.RKSequence_Create()
    for fDelay, fSize, bTears in BLASTS:
        kDeath.AddAction(App.RKScriptAction_Create(__name__, "Blast", kShip.GetObjID(), fSize, bTears), None, fDelay)
    kDeath.AddAction(App.RKScriptAction_Create(__name__, "Fireball", kShip.GetObjID()), None, DYING_TIME - FIREBALL_LEAD)
    kDeath.Play()


def Blast(kAction, iShip, fSize, bTears):
    """Fire breaks out of the hull, and may tear a hole into it."""
    kShip = App.ShipClass_GetObjectByID(None, iShip)
    if kShip and IsSeen(kShip):
        kPoint = App.RKModelUtils_LocalToLocalPoint(Visuals.Blast(kShip, fSize), kShip.GetNode(), App.NiPoint3(0.0, 0.0, 0.0))
        if bTears and IsNear(kShip):
            kShip.AddObjectDamageVolume(kPoint.x, kPoint.y, kPoint.z, HOLE_RADIUS, HOLE_STRENGTH)
        PlaySound("Blast 1", kShip)


def Fireball(kAction, iShip):
    kShip = App.ShipClass_GetObjectByID(None, iShip)
    if kShip and IsSeen(kShip):
        kProperty = kShip.GetShipProperty()
        Visuals.Fireball(kShip)
        if kShip.GetImpulseEngineSubsystem():
            kShip.SetAngularVelocity(App.NiPoint3(*TUMBLE), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
        for fSeconds in WRECK_FIRES if IsNear(kShip) else ():
            Visuals.Burn(kShip, 0.35, fSeconds)
        PlaySound("Blast 2", kShip)
        PlaySound(kProperty and kProperty.GetDeathExplosionSound() or "Ship Lost", kShip)


def IsSeen(kObject):
    kSet = kObject.GetContainingSet()
    return kSet and kSet.IsRendered()


def IsNear(kShip):
    """Whether the player could tell a torn hull from a whole one."""
    kCamera = kShip.GetContainingSet().GetActiveCamera()
    return bool(kCamera) and GetDistance(kShip, kCamera) < DETAIL_RADII * kShip.GetRadius()


def PlaySound(sName, kObject):
    kSound = App.g_kSoundManager.GetSound(sName)
    if not kSound:
        return
    if kRegion := App.RKSoundRegion_GetRegion(kObject.GetContainingSet().GetName()):
        kRegion.AddSound(kSound)
    kSound.AttachToNode(kObject.GetNode())
    kSound.Play()
