"""What a hit on the hull does on the bridge. Lengths are in the room's units, 40 a metre."""
import App
import Bridge.CommanderMenu
import LoadBridge
from Bridge import CaptainsEye, Remarks
from Effects import IsSeen
from Visuals import ADDITIVE, FLASH, SMOKE, SPARK, AddKeys

BADLY_DAMAGED = 0.5     # below this share of the hull, desks blow up
GRAVITY = (0.0, 0.0, -200.0)


def DoHullDamage(fCondition):
    """Called by the program, at most twice a second. The less is left of the hull, the worse it gets."""
    kRoom, kCamera = LoadBridge.GetRoom(), CaptainsEye.GetCamera()
    if not kRoom:
        return
    if App.Game_GetCurrentPlayer().GetAlertLevel() == App.ShipClass.GREEN_ALERT:    # the shields are down
        Bridge.CommanderMenu.OrderAlert(App.ShipClass.RED_ALERT)
    fSeverity = 1.0 - fCondition
    if IsSeen(kRoom):
        App.RKSoundAction_Create("Bridge Hit", App.RKSAF_RESTART).Play()    # once, however many hits there are
    kRoom.FlickerVEXILs(0.3 + fSeverity)
    if kCamera and not kCamera.GetShake():  # a torpedo on weak shields has begun a harder one
        kCamera.SetShake(1.0 + 3.0 * fSeverity, 0.4 + fSeverity)

    if fCondition < BADLY_DAMAGED:
        sEmitter = Explosion(kRoom)
        Sparks(kRoom, sEmitter)
        Smoke(kRoom, sEmitter)
        kRoom.DoCrewReactions(sEmitter)
        if fCondition > Remarks.WRECKED:
            Remarks.Remark("Engineer", "WorksDamage")
        Remarks.StartFire()
    else:
        kRoom.DoCrewReactions(Sparks(kRoom))
        kRoom.DoCrewReactions()     # those whom the sparks have not reached


# -- Effects. Each plays at the named emitter, or at a random one of its kind, and returns the emitter's name -------------------

def Sparks(kRoom, sEmitter=None):
    kAction = App.BridgeEffectAction_CreateSparks(1.4, 1.0, 0.003, kRoom, sEmitter, SPARK)
    kSparks = kAction.GetSparkController()
    kSparks.SetEmitVelocity(150.0)
    kSparks.SetEmitVelocityVariance(110.0)
    kSparks.SetAngleVariance(60.0)
    kSparks.SetGravity(*GRAVITY)
    kSparks.SetTailLength(5.0)
    kSparks.SetTailFade(0.0)
    kSparks.SetTargetAlphaBlendModes(*ADDITIVE)
    AddKeys(kSparks, {0.0: (1.0, 0.95, 0.75), 1.0: (1.0, 0.4, 0.1)}, {0.0: 1.0, 0.7: 0.9, 1.0: 0.0}, {0.0: 2.4})
    return Play(kAction)


def Smoke(kRoom, sEmitter=None):
    kAction = App.BridgeEffectAction_CreateSmoke(5.0, 2.5, 0.12, kRoom, sEmitter, SMOKE)
    kSmoke = kAction.GetController()
    kSmoke.SetEmitVelocity(14.0)
    kSmoke.SetAngleVariance(50.0)
    kSmoke.SetGravity(0.0, -3.0, 12.0)
    AddKeys(kSmoke, {0.0: (0.42, 0.38, 0.34)}, {0.0: 0.0, 0.15: 0.55, 1.0: 0.0}, {0.0: 12.0, 1.0: 55.0})
    return Play(kAction)


def Explosion(kRoom, sEmitter=None):
    kAction = App.BridgeEffectAction_CreateExplosion(0.75, 0.55, 0.012, kRoom, sEmitter, FLASH)
    kFire = kAction.GetExplosionController()
    kFire.SetDamping(2.0)
    kFire.SetTargetAlphaBlendModes(*ADDITIVE)
    AddKeys(kFire, {0.0: (1.0, 0.9, 0.7), 0.4: (1.0, 0.5, 0.15), 1.0: (0.4, 0.1, 0.04)}, {0.0: 0.8, 1.0: 0.0}, {0.0: 25.0, 1.0: 60.0})
    kFire.AddIntensityKey(0.0, 40.0)
    kFire.AddIntensityKey(1.0, 0.0)
    return Play(kAction)


def Play(kAction):
    sEmitter = kAction.GetHardpointName()
    kAction.Play()
    return sEmitter
