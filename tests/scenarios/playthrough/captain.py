"""A scripted captain for the campaign. He steers by the helm's functions; target, alert level and weapons are keys."""
import App
from player import Press

DECISION_TIME = 0.5     # seconds
FIRING_RANGE, FIGHTING_DISTANCE = 120.0, 30.0


def Player():
    return App.Game_GetCurrentPlayer()


class Captain:
    def __init__(self, stage, fires=True):
        self.stage, self.fires = stage, fires
        self.isFiring = False

    def Pursue(self, goal):
        """Works at a goal for as long as it is open."""
        import MissionLib
        work = getattr(self, goal)
        while goal in MissionLib.GetGoals():
            yield from work()
            yield DECISION_TIME
        self.HoldFire()
        Player().CompleteStop()

    # -- The goals --

    def LampRound(self):
        import MissionLib
        from AI.PlainAI import BaseAI
        from Lamplight.Episode1.Mission1 import Mission1
        if MissionLib.IsPlayerNear('Helmsreach', 25.0):     # it lies dead ahead
            BaseAI.Approach(Player(), App.RKPoint3_GetModelLeft(), 4.0)
        else:
            self.FlyTo(Mission1.g_lLightsLeft[0], 15.0)
        yield from ()

    def OatsheafFree(self):
        yield from self.Fight('Oatsheaf')

    def ColdWickBeaten(self):
        yield from self.Fight('Dead Beacon')

    def BeaconRelit(self):
        self.FlyTo('Dead Beacon', 20.0)
        yield from ()

    # -- Seamanship --

    def FlyTo(self, name, distance):
        """Heads for the object and stops at that distance from it. Returns how far it is."""
        from AI.PlainAI import BaseAI
        ship = Player()
        direction, away = BaseAI.GetBearing(ship, App.ObjectClass_GetObject(ship.GetContainingSet(), name))
        BaseAI.Approach(ship, direction, BaseAI.GetApproachSpeed(ship, away - distance))
        return away

    def Fight(self, rendezvous):
        if Player().GetAlertLevel() != App.ShipClass.RED_ALERT:
            yield from Press(self.stage, App.KY_F9)
        if not self.HasEnemy():
            self.HoldFire()
            yield from Press(self.stage, App.KY_H)
        if not self.HasEnemy():
            self.FlyTo(rendezvous, 2 * FIGHTING_DISTANCE)
        elif self.FlyTo(Player().GetTarget().GetName(), FIGHTING_DISTANCE) < FIRING_RANGE and self.fires:
            self.SetFireKeys(True)

    def HasEnemy(self):
        import MissionLib
        target = Player() and App.ShipClass_Cast(Player().GetTarget())
        return target and not target.IsDying() and MissionLib.GetMission().GetEnemyGroup().IsNameInGroup(target.GetName())

    def HoldFire(self):
        self.SetFireKeys(False)

    def SetFireKeys(self, down):
        if down != self.isFiring:
            self.isFiring = down
            for key in (App.KY_F, App.KY_X):
                self.stage.Key(key, down)
