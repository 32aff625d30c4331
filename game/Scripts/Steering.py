"""The keys that fly the player's ship: turning, speed, and the order to take her to a target."""
import App
import Camera
import PlayerOrders
import Targeting
from AI.PlainAI.Pursue import TOWING_SPEED, HasTow, IsTowing
from Bridge import Officers, Refusals
from Distances import GetDistance
from Missions import PlayerShip
from Missions.Marks import GetMarked

# Each key's turn vector in the ship's own axes, as a fraction of its maximum angular velocity.
TURNS = {
    App.ET_INPUT_TURN_LEFT: (0.0, 0.0, -1.0),
    App.ET_INPUT_TURN_RIGHT: (0.0, 0.0, 1.0),
    App.ET_INPUT_TURN_UP: (-1.0, 0.0, 0.0),
    App.ET_INPUT_TURN_DOWN: (1.0, 0.0, 0.0),
    App.ET_INPUT_ROLL_LEFT: (0.0, 1.0, 0.0),
    App.ET_INPUT_ROLL_RIGHT: (0.0, -1.0, 0.0),
}
HANDLERS = [(eType, "Turn") for eType in TURNS] + [
    (App.ET_INPUT_SET_IMPULSE, "SetSpeed"),
    (App.ET_INPUT_INCREASE_SPEED, "IncreaseSpeed"),
    (App.ET_INPUT_DECREASE_SPEED, "DecreaseSpeed"),
    (App.ET_INPUT_INTERCEPT, "Intercept"),
]
SPEED_STEPS = 9             # key 9 is full speed
FASTEST_REVERSE = -2        # steps
FIGHTING_STEP = 5           # at which the captain steers on when the helm has been falling back before an enemy
HOME = "Helmsreach"         # where the intercept key leads without a target and without a goal
INTERCEPT = "Intercept"     # the name of the AI that flies there
ABOARD = 3.0                # what the tractor beam has brought nearer than that is taken aboard

NonSerializedObjects = ("TURNS", "HANDLERS")
g_lHeldKeys = []            # event types
g_bFliesOn = False          # the present cutscene does not stop the ship


def Initialize():
    global g_bFliesOn
    g_bFliesOn = False
    g_lHeldKeys.clear()
    PlayerOrders.AddHandlers(__name__, HANDLERS)
    PlayerOrders.Watch(App.ET_TRACTOR_BEAM_STARTED_FIRING, __name__ + ".TowBegan")
    PlayerOrders.Watch(App.ET_TRACTOR_BEAM_STOPPED_FIRING, __name__ + ".TowEnded")


def StopShip():
    if kPlayer := App.Game_GetCurrentPlayer():
        CancelIntercept(kPlayer)
        kPlayer.CompleteStop()


def FlyOn(bOn):
    """For a short cutscene in the middle of a fight: the ship follows her last orders meanwhile, also those of keys that are held,
    and nothing hurts her while the captain looks elsewhere."""
    global g_bFliesOn
    g_bFliesOn = bOn
    if kPlayer := App.Game_GetCurrentPlayer():
        kPlayer.SetHurtable(not bOn)


def TakeHelm(kEvent):
    """Consumes the event and returns the player's ship, or None when it cannot take orders. A new order ends an intercept,
    and a warp that has not begun yet."""
    kPlayer = PlayerOrders.Take(kEvent)
    if kPlayer:
        CancelIntercept(kPlayer)
        PlayerShip.ClearPlayerAI("Helm")
        Officers.TakeBack("Helm")   # or he would still confirm them
        Refusals.Explain(Refusals.Find(kPlayer.GetImpulseEngineSubsystem()))
    return kPlayer


# -- Turning ------------------------------------------------------------------------------------------------------------------

def StopTurning():
    """Forgets the keys that are down."""
    if g_lHeldKeys:
        g_lHeldKeys.clear()
        TurnByHeldKeys()


def Turn(kTop, kEvent):
    eKey = kEvent.GetEventType()
    if kEvent.GetBool() == (eKey in g_lHeldKeys):
        return
    if kEvent.GetBool():
        if not TakeHelm(kEvent):
            return
        g_lHeldKeys.append(eKey)
        PlayerOrders.Hold(__name__)
    else:
        g_lHeldKeys.remove(eKey)    # also in a pause, or the ship would spin on after it
    TurnByHeldKeys()


def GiveOrders():
    """Returns whether any key is down."""
    if g_lHeldKeys:
        TurnByHeldKeys()
    return bool(g_lHeldKeys)


def TurnByHeldKeys():
    """Unless the helm, a warp or a cutscene has the ship."""
    kPlayer = App.Game_GetCurrentPlayer()
    bWatches = App.TopWindow_GetTopWindow().IsCutsceneMode() and not g_bFliesOn
    if kPlayer and not kPlayer.GetAI() and not PlayerShip.GetWarp(kPlayer) and not bWatches:
        kTurn = App.NiPoint3(*(sum(TURNS[eHeld][iAxis] for eHeld in g_lHeldKeys) for iAxis in range(3)))
        kPlayer.SetAngularDirectionType(App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
        kPlayer.SetTargetAngularVelocityFraction(kTurn)


# -- Speed --------------------------------------------------------------------------------------------------------------------

def SetSpeed(kTop, kEvent):
    if kPlayer := TakeHelm(kEvent):
        PullLever(kPlayer, kEvent.GetInt())


def IncreaseSpeed(kTop, kEvent):
    if kPlayer := TakeHelm(kEvent):
        PullLever(kPlayer, GetStep(kPlayer) + 1)


def DecreaseSpeed(kTop, kEvent):
    if kPlayer := TakeHelm(kEvent):
        PullLever(kPlayer, max(GetStep(kPlayer) - 1, FASTEST_REVERSE))


def GetStep(kShip):
    return round(kShip.GetImpulse() * SPEED_STEPS) * (-1 if kShip.IsReverse() else 1)


def PullLever(kShip, iStep):
    """The captain hears that his order was taken."""
    SetStep(kShip, iStep)
    App.g_kSoundManager.PlaySound("UINumericBarClick")


def SetStep(kShip, iStep):
    kDirection = App.RKPoint3_GetModelBackward() if iStep < 0 else App.RKPoint3_GetModelForward()
    kShip.SetImpulse(abs(iStep) / SPEED_STEPS, kDirection, App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)


# -- Intercept ----------------------------------------------------------------------------------------------------------------

def Intercept(kTop, kEvent):
    """The helm takes the ship to her target, and stays with it until the next order. Against enemies, the camera keeps both
    ships in the picture until the player steers by himself."""
    kPlayer = TakeHelm(kEvent)
    kSet = kPlayer and kPlayer.GetContainingSet()
    if not kSet:
        return
    kDestination = kPlayer.GetTarget() or FindGoal(kSet)
    bEnemy = bool(kDestination) and Targeting.IsEnemy(kDestination)
    if not kDestination or IsTowing(kPlayer, kDestination) and not bEnemy:
        Officers.Say("Helm", "WheelYes")
        return
    if not Refusals.Find(kPlayer.GetImpulseEngineSubsystem()):
        Officers.Say("Helm", "WheelChase")
    if bEnemy:
        Camera.StandIn(Camera.SPACE, "Target")
    kAI = App.PlainAI_Create(kPlayer, INTERCEPT)
    kAI.SetScriptModule("PursueEnemies" if bEnemy else "Pursue")
    kAI.GetScriptInstance().SetTarget(kDestination.GetName())
    PlayerShip.SetPlayerAI("Helm", kAI)


def FindGoal(kSet):
    """What the captain has to do with, even if the sensors have lost it in a cloud. A hidden enemy stays hidden."""
    for sName in (*GetMarked(), HOME):
        kObject = App.ObjectClass_GetObject(kSet, sName)
        if kObject and not Targeting.IsEnemy(kObject):
            return kObject
    return None


def IsIntercepting(kPlayer):
    kAI = kPlayer.GetAI()
    return bool(kAI and kAI.GetName() == INTERCEPT)


def TowBegan(kTop, kEvent):
    """An enemy is held instead of towed, so that the helm can go on fighting him. It also goes on after what is too fast to be towed, and
    would soon leave the beam. After anything else it would turn for ever, since that turns with the ship."""
    kPlayer, kTowed = App.Game_GetCurrentPlayer(), App.PhysicsObjectClass_Cast(kEvent.GetObjPtr())
    if not Camera.IsPlayer(kEvent.GetDestination()):
        return
    if kTowed and Targeting.IsEnemy(kTowed):
        kPlayer.GetTractorBeamSystem().SetMode(App.TractorBeamSystem.TBS_HOLD)
        return
    bSlow = kTowed and kTowed.GetVelocity().Length() < TOWING_SPEED
    if bSlow and IsIntercepting(kPlayer) and kPlayer.GetAI().GetScriptInstance().sTarget == kTowed.GetName():
        CancelIntercept(kPlayer)
        SetStep(kPlayer, 0)
    if kPlayer.GetTarget() and IsTowing(kPlayer, kPlayer.GetTarget()) and (IsIntercepting(kPlayer) or not kPlayer.GetImpulse()):
        Camera.StandIn(Camera.VIEWSCREEN, "ZoomTarget")     # both show what hangs below the bow
        Camera.StandIn(Camera.SPACE, "Target")
    else:
        ShowTow(kPlayer)


def ShowTow(kPlayer):
    """While the ship is under way, the player sees from outside what comes along."""
    if HasTow(kPlayer):
        Camera.StandIn(Camera.SPACE, "Tow")


def TowEnded(kTop, kEvent):
    """What has come aboard was seen from above the ship. On a flight back from there, the camera would lose sight of her."""
    kPlayer, kTowed = App.Game_GetCurrentPlayer(), App.ObjectClass_Cast(kEvent.GetObjPtr())
    if not Camera.IsPlayer(kEvent.GetDestination()):
        return
    Camera.EndStandIn(Camera.VIEWSCREEN)
    Camera.EndStandIn(Camera.SPACE, "Tow")
    if not IsIntercepting(kPlayer):     # or an enemy may be in the picture
        Camera.EndStandIn(Camera.SPACE)
        if kTowed and GetDistance(kPlayer, kTowed) < ABOARD:
            Camera.Cut()


def CancelIntercept(kPlayer):
    Camera.EndStandIn(Camera.SPACE)
    Camera.EndStandIn(Camera.VIEWSCREEN)
    ShowTow(kPlayer)
    if IsIntercepting(kPlayer):
        PlayerShip.ClearPlayerAI("Helm")
        if kPlayer.IsReverse():
            SetStep(kPlayer, FIGHTING_STEP)     # at rest, she would take every hit
    kPlayer.StopInSystemWarp()
