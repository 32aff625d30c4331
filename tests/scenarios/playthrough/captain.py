"""A player of middling skill for the campaign. He uses nothing but keys and the mouse, looks up twice a second, and does not
dodge."""
import App
import player
from player import Press

REACTION_TIME = 0.5     # seconds
STEADY = 0.15           # he lets go of the wheel when the bow is so near to its mark, in radians
FIRING_RANGE, FIGHTING_DISTANCE, BEAM_RANGE = 120.0, 30.0, 40.0
SPEED_KEYS = ((80.0, App.KY_9), (30.0, App.KY_5), (8.0, App.KY_2))     # by the distance that is left


def Player():
    return App.Game_GetCurrentPlayer()


class Captain:
    def __init__(self, stage, fires=True):
        self.stage, self.fires = stage, fires
        self.held = set()
        self.speed = None

    def Pursue(self, goal):
        """Works at a goal for as long as it is open."""
        import MissionLib
        work = getattr(self, goal)
        while goal in MissionLib.GetGoals():
            yield from work()
            yield REACTION_TIME
        self.Hold(set())
        yield from self.SetSpeed(App.KY_0)

    # -- The goals --

    def LampRound(self):
        yield from self.FlyTo('Light 1', 2.0)

    def LightFound(self):
        yield from self.Order(App.KY_F4, 'Sweep all round')

    def LightMoored(self):
        import MissionLib
        yield from self.Haul('Light 2')
        yield from self.Intercept('Anchor Stone')
        yield lambda: 'LightMoored' not in MissionLib.GetGoals(), 60.0

    def BoatSaved(self):
        import MissionLib
        yield from self.Haul('Lamplighter')
        yield lambda: 'BoatSaved' not in MissionLib.GetGoals(), 60.0

    def CloudSearched(self):
        import MissionLib
        yield from self.Order(App.KY_F4, 'Launch a probe')
        yield lambda: 'CloudSearched' not in MissionLib.GetGoals(), 60.0

    def OatsheafFree(self):
        yield from self.Fight('Oatsheaf')

    def FalseLightOut(self):
        import MissionLib
        yield from self.Intercept('Third Light')
        self.Hold({App.KY_F})
        yield lambda: 'FalseLightOut' not in MissionLib.GetGoals(), 60.0

    def FireShipHeld(self):
        yield from self.Catch('Fire Ship')

    def QuenchwaterCourse(self):
        import MissionLib
        yield from self.Order(App.KY_F1, 'Set course', 'Quenchwater', 'Warp')
        yield lambda: 'QuenchwaterCourse' not in MissionLib.GetGoals(), 60.0

    def ColdWickBeaten(self):
        yield from self.Fight('Dead Beacon')

    def LampBrought(self):
        yield from self.FlyTo('Dead Beacon', 10.0)

    def BarleymowSafe(self):
        import MissionLib
        yield from self.GoAfter('Barleymow')
        yield lambda: 'BarleymowSafe' not in MissionLib.GetGoals(), 60.0

    def ThistledownSafe(self):
        yield from self.Catch('Thistledown')

    def Order(self, officer, *words):
        """He calls an officer, clicks in the menu, and closes it if it is still open."""
        from Bridge import Officers
        yield from Press(self.stage, officer)
        for word in words:
            yield REACTION_TIME
            yield from player.Click(self.stage, word)
        yield REACTION_TIME
        if Officers.GetOpenMenu():
            yield from Press(self.stage, officer)

    # -- Seamanship --

    def GoAfter(self, name):
        """The helm takes the ship there."""
        while not Player().GetTarget() or Player().GetTarget().GetName() != name:
            yield from Press(self.stage, App.KY_T)
            yield REACTION_TIME
        yield from Press(self.stage, App.KY_I)
        self.speed = None

    def Intercept(self, name):
        import MissionLib
        yield from self.GoAfter(name)
        yield lambda: MissionLib.IsPlayerNear(name, 20.0) and Player().GetVelocity().Length() < 0.1, 60.0

    def Haul(self, name):
        yield from self.Intercept(name)
        yield from Press(self.stage, App.KY_B)
        yield Player().GetTractorBeamSystem().IsFiring, 5.0

    def Catch(self, name):
        """The beam shoves her off her course."""
        import MissionLib
        goals = MissionLib.GetGoals()
        yield from self.GoAfter(name)
        yield lambda: MissionLib.IsPlayerNear(name, BEAM_RANGE), 60.0
        yield from Press(self.stage, App.KY_B)
        yield Player().GetTractorBeamSystem().IsFiring, 20.0
        yield lambda: goals != MissionLib.GetGoals(), 60.0

    def FlyTo(self, name, distance, triggers=frozenset()):
        """Heads for the object and stops at that distance from it, with the triggers held down."""
        place = App.ObjectClass_GetObject(Player().GetContainingSet(), name).GetWorldLocation()
        place.Subtract(Player().GetWorldLocation())
        left = place.Unitize() - distance
        self.Hold(self.KeysToTurn(place) | triggers)
        yield from self.SetSpeed(next((key for least, key in SPEED_KEYS if left > least), App.KY_0))

    def KeysToTurn(self, direction):
        ship = Player()
        ahead, right, up = (direction.Dot(axis) for axis in
                            (ship.GetWorldForwardRK(), ship.GetWorldRightRK(), ship.GetWorldUpRK()))
        keys = set()
        if abs(right) > STEADY or ahead < 0:
            keys.add(App.KY_D if right > 0 else App.KY_A)
        if abs(up) > STEADY:
            keys.add(App.KY_W if up > 0 else App.KY_S)
        return keys

    def SetSpeed(self, key):
        if key != self.speed:
            self.speed = key
            yield from Press(self.stage, key)

    def Fight(self, rendezvous):
        if App.TopWindow_GetTopWindow().IsCutsceneMode():   # which hears no trigger that he pulls now
            return self.Hold(set())
        if not self.HasEnemy():
            self.Hold(set())
            yield from Press(self.stage, App.KY_H)
        if not self.HasEnemy():
            yield from self.FlyTo(rendezvous, 2 * FIGHTING_DISTANCE)
            return
        target = Player().GetTarget()
        shoots = self.fires and self.IsInRange(target)
        yield from self.FlyTo(target.GetName(), FIGHTING_DISTANCE, {App.KY_F, App.KY_X} if shoots else frozenset())

    def HasEnemy(self):
        import MissionLib
        target = Player() and App.ShipClass_Cast(Player().GetTarget())
        return target and not target.IsDying() and MissionLib.GetMission().GetEnemyGroup().IsNameInGroup(target.GetName())

    def IsInRange(self, target):
        way = target.GetWorldLocation()
        way.Subtract(Player().GetWorldLocation())
        return way.Length() < FIRING_RANGE

    def Hold(self, keys):
        """These and no others are down."""
        for key in self.held ^ keys:
            self.stage.Key(key, key in keys)
        self.held = set(keys)
