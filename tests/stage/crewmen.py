"""What stories need to watch the bridge crew. They must set `WITH_BRIDGE`."""
import math

import App
import player

OFFICERS = ('XO', 'Helm', 'Tactical', 'Science', 'Engineer')


def StartQuietGame(stage):
    """The first mission without its scenes, so that the crew do only what the story tells them."""
    yield from player.StartGame(stage)
    import MissionLib
    yield 1
    MissionLib.StopScenes()
    for name in ('Oatsheaf', 'Snuffer 1'):
        if ship := App.ShipClass_GetObject(None, name):
            ship.ClearAI()
    App.CharacterClass_SetToolTipsEnabled(0)
    App.CharacterClass_SetAllowExtras(0)
    yield 1


def Get(name):
    return App.CharacterClass_GetObject(None, name)


def Eye():
    return App.g_kSetManager.GetSet('bridge').GetActiveCamera()


def Tuple(point):
    return point.x, point.y, point.z


def BonePosition(character, bone):
    """Of the joint; for the head, of the nose."""
    node = character.GetAnimNode().FindNode('Bip01 ' + bone)
    return Tuple(App.RKModelUtils_LocalToWorldPoint(node, App.NiPoint3(0, 4, 3) if bone == 'Head' else App.NiPoint3(0, 0, 0)))


def AngleTo(direction, start, end):
    """In degrees."""
    dot = sum(d * (b - a) for d, a, b in zip(direction, start, end)) / math.dist(start, end)
    return math.degrees(math.acos(max(-1, min(dot, 1))))


def GazeError(character):
    """Degrees between where the face points and the captain's eye."""
    head = character.GetAnimNode().FindNode('Bip01 Head')
    gaze = Tuple(App.RKModelUtils_LocalToWorldUnitVector(head, App.NiPoint3(0, 1, 0)))
    return AngleTo(gaze, BonePosition(character, 'Head'), Tuple(Eye().GetWorldLocation()))


def Shows(stage, character, group):
    """Whether the lips ('Speak') are open, or the eyes ('Blink') are closing."""
    return any(image.startswith(group) for image in stage.GetFacialImages(character))
