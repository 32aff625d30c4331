"""What is seen and heard when objects are hit, collide or explode. The program calls these functions by name."""
import App
import Visuals

DYING_TIME = 2.5            # seconds from the first blast until the ship is gone
SPLASH_PER_HULL = 0.1       # damage to its neighbours for each point of the hull
SPLASH_RADII = 3.0          # how far that reaches, in the ship's own radii


def PhaserHullHit(kObject, kEvent):
    if IsSeen(kObject):
        PlaySound("Hull Hit", kObject)
        Visuals.HullHit(kObject, kEvent.GetWorldHitPoint(), kEvent.GetWorldHitNormal(), 0.25)


g_iLastTorpedo = App.NULL_ID    # that has hit a hull


def TorpedoHullHit(kObject, kEvent):
    """The object is a ship or a planet. A torpedo that breaks a subsystem hits again in the same moment with the force that is
    left, and that is still one blast."""
    global g_iLastTorpedo
    iLast, g_iLastTorpedo = g_iLastTorpedo, kEvent.GetSource().GetObjID() if kEvent.GetSource() else App.NULL_ID
    if IsSeen(kObject):
        if not iLast or iLast != g_iLastTorpedo:
            PlaySound("Blast 1", kObject)
        Visuals.HullHit(kObject, kEvent.GetWorldHitPoint(), kEvent.GetWorldHitNormal(), 0.6)


def TorpedoShieldHit(kShip, kEvent):
    if IsSeen(kShip):
        PlaySound("Shield Hit", kShip)
        Visuals.ShieldBurst(kShip, kEvent.GetWorldHitPoint())


# The streaks of the warp set, in world units. The width is measured from the middle.
g_pcWarpTrailTextureName = "data/Textures/Warp/WarpTrail.tga"
g_fWarpTrailWidth = 0.07
g_fWarpTrailHeight = 12.0


def CollisionEffect(kObject, kEvent):
    """The program calls this first for each object of a collision. The handlers after it damage the hull."""
    if IsSeen(kObject) and kEvent.GetCollisionForce() > 0.1 * kObject.GetMass():
        PlaySound("Collision", kObject)
    kObject.CallNextHandler(kEvent)


def ObjectExploding(kShip):
    """The death script of ships that have none of their own. Every death script must set the ship's life time."""
    kShip.SetLifeTime(DYING_TIME)
    if kHull := kShip.GetHull():
        kShip.SetSplashDamage(SPLASH_PER_HULL * kHull.GetMaxCondition(), SPLASH_RADII * kShip.GetRadius())
    if IsSeen(kShip):
        kProperty = kShip.GetShipProperty()
        Visuals.Explosion(kShip)
        PlaySound("Blast 2", kShip)
        PlaySound(kProperty and kProperty.GetDeathExplosionSound() or "Ship Lost", kShip)


def IsSeen(kObject):
    kSet = kObject.GetContainingSet()
    return kSet and kSet.IsRendered()


def PlaySound(sName, kObject):
    kSound = App.g_kSoundManager.GetSound(sName)
    if not kSound:
        return
    if kRegion := App.RKSoundRegion_GetRegion(kObject.GetContainingSet().GetName()):
        kRegion.AddSound(kSound)
    kSound.AttachToNode(kObject.GetNode())
    kSound.Play()
