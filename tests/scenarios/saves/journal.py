"""What happens in a running game, tick by tick, in a form in which two runs can be compared.

A journal maps each subject ('script calls', 'position of Oatsheaf') to its entries: [tick, value], whenever the value
has changed. A list of floats is a measurement, which is compared with a tolerance.
"""
import re

import App

# Icons, fonts and layouts are loaded when they are first needed, which depends on what a process has shown before.
# Poses are not saved: after a load the crew stand at their stations and begin their gestures anew. Whose tooltip shows
# depends on the poses too.
UNLISTED_CALLS = r'Icons\.|Bridge\.Characters\.CommonAnimations\.|BridgeHandlers\.\w+UpdateToolTip'
HIGHEST_SOUND_ID = 1024


def Keep(stage, moment, ticks):
    entries, sounds = {}, set()
    stage.TakeCalls()
    for tick in range(ticks):
        for call in stage.TakeCalls():
            name = call.split(' ')[1]
            if not re.match(UNLISTED_CALLS, name):
                entries.setdefault('calls of ' + name, []).append([tick, 'called'])
        earlier, sounds = sounds, GetPlayingSounds()
        for change, changed in (('starts', sounds - earlier), ('ends', earlier - sounds)):
            for _, name in changed:
                entries.setdefault('%s of the sound %s' % (change, name), []).append([tick, change])
        for subject, value in (*Observe(tick), *moment.Observe(tick)):
            values = entries.setdefault(subject, [])
            if not values or values[-1][1] != value:
                values.append([tick, value])
        App.g_kSystemWrapper.SetRandomSeed(tick + 1)    # or what gestures and particles draw would change what the AI draws
        yield 1
    return entries


def GetPlayingSounds():
    playing = ((number, App.g_kSoundManager.GetPlayingSound(number)) for number in range(1, HIGHEST_SOUND_ID))
    return {(number, sound.GetSoundName()) for number, sound in playing if sound}


def Observe(tick):
    top = App.TopWindow_GetTopWindow()
    yield 'subtitles', list(TextsIn(top.FindMainWindow(App.MWT_SUBTITLE)))
    yield 'cutscene', top.IsCutsceneMode()
    yield 'fading', top.IsFading()
    yield 'keyboard allowed', top.IsKeyboardInputAllowed()
    if tick % 16 == 0:
        for region in App.g_kSetManager.GetAllSets():
            for member in region.GetClassObjectList(App.CT_OBJECT):
                if member.GetName():
                    place = member.GetWorldLocation()
                    yield 'position of %s in %s' % (member.GetName(), region.GetName()), [place.x, place.y, place.z]
    for region in App.g_kSetManager.GetAllSets():
        for ship in region.GetClassObjectList(App.CT_SHIP):
            yield from ObserveShip(ship, tick)


def ObserveShip(ship, tick):
    name, target, shields = ship.GetName(), ship.GetTarget(), ship.GetShields()
    yield 'target of ' + name, target and target.GetName()
    if tick % 16 == 0:
        yield 'hull of ' + name, [ship.GetHull().GetCondition()]
        if shields:
            yield 'shields of ' + name, [shields.GetCurShields(side) for side in range(shields.NUM_SHIELDS)]


def TextsIn(element):
    paragraph, pane = App.RKParagraph_Cast(element), App.RKPane_Cast(element)
    if paragraph:
        yield paragraph.GetCString()
    elif pane:
        for index in range(pane.GetNumChildren()):
            yield from TextsIn(pane.GetNthChild(index))


def FindDifferences(expected, found):
    """Entries may be a tick apart, and measurements as far as they change in a tick."""
    differences = []
    for subject in sorted({*expected, *found}):
        ours, theirs = expected.get(subject, []), found.get(subject, [])
        tolerance = LongestStep(ours) if ours and IsMeasurement(ours[0][1]) else None
        unlike = [pair for pair in zip(ours, theirs) if not AreAlike(*pair, tolerance)]
        if unlike:
            differences.append('%s: %s in place of %s' % (subject, unlike[0][1], unlike[0][0]))
        elif len(ours) != len(theirs):
            differences.append('%s: %d entries in place of %d' % (subject, len(theirs), len(ours)))
    return differences


def IsMeasurement(value):
    return isinstance(value, list) and bool(value) and isinstance(value[0], float)


def AreAlike(ours, theirs, tolerance):
    if abs(ours[0] - theirs[0]) > 1:
        return False
    return ours[1] == theirs[1] if tolerance is None else Distance(ours[1], theirs[1]) <= tolerance


def LongestStep(entries):
    steps = [Distance(a[1], b[1]) / (b[0] - a[0]) for a, b in zip(entries, entries[1:])]
    return max(steps, default=0.0) + 0.001


def Distance(a, b):
    return sum((p - q) ** 2 for p, q in zip(a, b)) ** 0.5
