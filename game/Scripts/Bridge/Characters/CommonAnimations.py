"""Where the crew stand and how they move. The program calls these functions with a character and plays the action
that they return; `AddAll` tells it which function stands for which animation.

Animations are named after their files in data/animations. Each station has a stance, a breathing loop that runs
whenever nothing else does, and whose name begins those of its turns and glances.
"""
import math
from typing import NamedTuple

import App
import Later

NonSerializedObjects = ("PLACES", "Place")


class Place(NamedTuple):
    tPosition: tuple    # in the room; a unit is 2.5 cm
    fHeading: float     # degrees to the left of +y, which is aft
    sStance: str
    sAttending: str     # the stance while turned to the captain
    tGestures: tuple
    fZoom: float        # the width of the captain's view while the menu is open
    tLooks: tuple = ("LookLeft", "LookRight")   # gestures of the head alone


# Nobody stands between the captain's eye and another face.
PLACES = {
    "Second": Place((38, -42, 0),    75,  "Second",   "Second",   ("SecondWatch", "SecondSurvey"), 0.6),
    "Wheel":  Place((0, -84, -20),   180, "Wheel",    "Attend",   ("WheelTrim", "WheelEase"),      0.36),
    "Guns":   Place((-118, -103, 0), 180, "Guns",     "Attend",   ("GunsWork", "GunsWatch"),       0.27),
    "Glass":  Place((118, -103, 0),  180, "Glass",    "Attend",   ("GlassPeer", "GlassThink"),     0.27),
    "Works":  Place((-167, 44, 0),   90,  "Works",    "Attend",   ("WorksGauges", "WorksKnock"),   0.45),
    "Caller": Place((0, 0, 0),       0,   "Second",   "Second",   (),                              0.5, ("Nod", "Tilt")),  # far away
    "L":      Place((150, 164, 0),   180, "Deckhand", "Deckhand", (),                              0.5),    # the door
    "G":      Place((150, -16, 0),   90,  "Deckhand", "Deckhand", ("DeckhandWipe",),               0.5),    # the chart table
}
SETTLE_TIME = 0.7       # seconds in which a body returns to its stance
TALK = "Talk"           # towards what an officer is turned while he faces the captain for longer than the program asks
TALK_TIME = 1.0         # seconds between two looks whether his menu is still open
CHORUS_TIME = 1.5       # seconds within which no two people begin the same gesture

g_dGestureStarts = {}   # game times
g_lTalking = []         # IDs of the officers who still face the captain though the program has had them turn back


def AddAll(kCharacter, tLocations):
    def Add(sName, fnAnimation):
        kCharacter.AddAnimation(sName, __name__ + "." + fnAnimation.__name__)

    for sLocation in tLocations:
        Add(sLocation + "Breathe", Breathe)
        Add(sLocation + "TurnCaptain", Turn)
        Add(sLocation + "BackCaptain", TurnBack)
        Add(sLocation + "Turn" + TALK, StayTurned)
        Add(sLocation + "Back" + TALK, TurnBack)
        Add(sLocation + "GlanceCaptain", Glance)
        Add(sLocation + "GlanceAwayCaptain", GlanceAway)
        Add(sLocation + "Fly", Fly)
        for fnReaction in (Hit, HitHard, ReactLeft, ReactRight):
            Add(sLocation + fnReaction.__name__ + "Standing", fnReaction)
        kCharacter.AddPositionZoom(sLocation, PLACES[sLocation].fZoom)
    if kCharacter.IsAnExtra():
        Add("LToG", Enter)
        Add("GToL", Leave)
    for fnIdle, iWeight in ((Work, 4), (LookAround, 2), (Breathe, 3)):
        kCharacter.AddRandomAnimation(__name__ + "." + fnIdle.__name__, App.CharacterClass.STANDING_ONLY, iWeight)


# -- Building blocks ----------------------------------------------------------------------------------------------------------

def PlaceOf(kCharacter):
    return PLACES[kCharacter.GetLocation()]


def Loaded(sAnimation):
    App.g_kAnimationManager.LoadAnimation("data/animations/%s.NIF" % sAnimation, sAnimation)
    return sAnimation


def Once(kCharacter, sAnimation, bWholeBody=1):
    return App.RKAnimAction_Create(kCharacter.GetAnimNode(), Loaded(sAnimation), bWholeBody, 0)


def Call(fnAction, kCharacter):
    return App.RKScriptAction_Create(__name__, fnAction.__name__, kCharacter.GetObjID())


def Sequence(*tActions):
    kSequence = App.RKSequence_Create()
    for kAction in tActions:
        kSequence.AppendAction(kAction)
    return kSequence


def Pick(tChoices):
    return tChoices[App.g_kSystemWrapper.GetRandomNumber(len(tChoices))]


# -- Script actions. They take the character's ID, for it may be gone when their turn comes -------------------------------------

def PutInPlace(kAction, iCharacter):
    if kCharacter := App.CharacterClass_GetObjectByID(None, iCharacter):
        kPlace = PlaceOf(kCharacter)
        kCharacter.SetTranslateXYZ(*kPlace.tPosition)
        kCharacter.SetAngleAxisRotation(-math.radians(kPlace.fHeading), 0.0, 0.0, 1.0)
        if kNode := kCharacter.GetAnimNode():
            # The way back begins with the pose of somebody who is turned.
            kNode.UseAnimationPosition(Loaded(kPlace.sStance + "Back" if kCharacter.IsMenuUp() else kPlace.sStance))
        StopTalking(kCharacter)
        if kCharacter.IsMenuUp():   # in a saved game
            Talk(kCharacter)
    return Settle(kAction, iCharacter)


def Settle(kAction, iCharacter):
    """Starts the stance, which loops on after the action has ended."""
    kCharacter = App.CharacterClass_GetObjectByID(None, iCharacter)
    if kNode := kCharacter and kCharacter.GetAnimNode():
        kPlace = PlaceOf(kCharacter)
        sStance = kPlace.sAttending if kCharacter.IsTurned() else kPlace.sStance
        kNode.SetBlendTime(SETTLE_TIME)
        kNode.SetExclusiveAnimation(Loaded(sStance), App.g_kVeldanModule.GetGameTime(), 1)
    return 0


def Hide(kAction, iCharacter):
    if kCharacter := App.CharacterClass_GetObjectByID(None, iCharacter):
        kCharacter.SetFlags(App.CharacterClass.CS_HIDDEN)
    return 0


# -- At the station -----------------------------------------------------------------------------------------------------------

def SetPosition(kCharacter):
    return Call(PutInPlace, kCharacter) if kCharacter.GetLocation() in PLACES else None


def Breathe(kCharacter):
    return App.RKAnimAction_Create(kCharacter.GetAnimNode(), Loaded(PlaceOf(kCharacter).sStance))


def Gesture(kCharacter, tGestures, bWholeBody):
    sGesture, fNow = tGestures and Pick(tGestures), App.g_kVeldanModule.GetGameTime()
    if not sGesture or abs(fNow - g_dGestureStarts.get(sGesture, -CHORUS_TIME)) < CHORUS_TIME:
        return None
    g_dGestureStarts[sGesture] = fNow
    return Once(kCharacter, sGesture, bWholeBody)


def Work(kCharacter):
    return Gesture(kCharacter, PlaceOf(kCharacter).tGestures, 1)


def LookAround(kCharacter):
    return Gesture(kCharacter, PlaceOf(kCharacter).tLooks, 0)


def Turn(kCharacter):
    return Sequence(Once(kCharacter, PlaceOf(kCharacter).sStance + "Turn"), Call(Settle, kCharacter))


def TurnBack(kCharacter):
    """The program has an officer turn back a while after his menu has opened. Ours go on facing the captain."""
    StopTalking(kCharacter)
    if not kCharacter.IsMenuUp():
        return Once(kCharacter, PlaceOf(kCharacter).sStance + "Back")
    Talk(kCharacter)
    return Sequence()


def Talk(kCharacter):
    g_lTalking.append(kCharacter.GetObjID())
    kCharacter.TurnTowards(TALK)
    Later.Call(TALK_TIME, EndTalk, kCharacter.GetObjID())


def StopTalking(kCharacter):
    if kCharacter.GetObjID() in g_lTalking:
        g_lTalking.remove(kCharacter.GetObjID())


def StayTurned(kCharacter):
    return Sequence(Call(Settle, kCharacter))


def EndTalk(kAction, iCharacter):
    """He is told when the captain closes the menu, but not when a script hides it."""
    kCharacter = App.CharacterClass_GetObjectByID(None, iCharacter)
    if not kCharacter or iCharacter not in g_lTalking:
        return
    if kCharacter.IsMenuUp() or kCharacter.IsAnimating():
        Later.Call(TALK_TIME, EndTalk, iCharacter)
    elif kCharacter.IsTurned():
        kCharacter.TurnBack()
    else:   # his turn was cancelled by an order to turn back, for which there was nothing to do
        kCharacter.TurnTowards(TALK)
        Later.Call(TALK_TIME, EndTalk, iCharacter)


def Glance(kCharacter):
    return Once(kCharacter, PlaceOf(kCharacter).sStance + "Glance")


def GlanceAway(kCharacter):
    return Once(kCharacter, PlaceOf(kCharacter).sStance + "GlanceAway")


# -- Hits. They leave the root alone, so they suit whichever way the character faces --------------------------------------------

def React(kCharacter, sAnimation):
    kReaction = App.RKSequence_Create()
    kReaction.AddAction(Once(kCharacter, sAnimation), None, Pick((0.0, 0.05, 0.1, 0.15)))
    kReaction.AppendAction(Call(Settle, kCharacter))
    return kReaction


def Hit(kCharacter):
    return React(kCharacter, "Hit")


def HitHard(kCharacter):
    return React(kCharacter, "HitHard")


# The program names the side to which an officer who faces the screen recoils, the animations the side of the sparks.
def ReactLeft(kCharacter):
    return React(kCharacter, "ReactRight")


def ReactRight(kCharacter):
    return React(kCharacter, "ReactLeft")


def Fly(kCharacter):
    return React(kCharacter, "Fly")


# -- The deckhand's walks -----------------------------------------------------------------------------------------------------

def Arrive(kCharacter, sLocation):
    return App.CharacterAction_Create(kCharacter, App.CharacterAction.AT_SET_LOCATION, sLocation)


def Enter(kCharacter):
    """He greets the others before he sets to work."""
    return Sequence(Once(kCharacter, "_Enter"), Arrive(kCharacter, "G"), Once(kCharacter, "Wave", 0), Call(Settle, kCharacter))


def Leave(kCharacter):
    return Sequence(Once(kCharacter, "_Leave"), Call(Hide, kCharacter), Arrive(kCharacter, "L"))
