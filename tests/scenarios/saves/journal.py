"""What happens in a running game, tick by tick, in a form in which two runs can be compared.

A journal maps each subject ('script calls', 'position of Oatsheaf') to its entries: [tick, value], whenever the value
has changed.
"""
import App

# Icons, fonts and layouts are loaded when they are first needed, which depends on what a process has shown before.
LAZY_LOADERS = ('Icons.',)
HIGHEST_SOUND_ID = 1024


def Keep(stage, moment, ticks):
    entries = {}
    stage.TakeCalls()
    for tick in range(ticks):
        for call in stage.TakeCalls():
            name = call.split(' ')[1]
            if not name.startswith(LAZY_LOADERS):
                entries.setdefault('calls of ' + name, []).append([tick, 'called'])
        for subject, value in (*Observe(tick), *moment.Observe(tick)):
            values = entries.setdefault(subject, [])
            if not values or values[-1][1] != value:
                values.append([tick, value])
        yield 1
    return entries


def Observe(tick):
    top = App.TopWindow_GetTopWindow()
    yield 'subtitles', list(TextsIn(top.FindMainWindow(App.MWT_SUBTITLE)))
    playing = map(App.g_kSoundManager.GetPlayingSound, range(1, HIGHEST_SOUND_ID))
    yield 'sounds', sorted(sound.GetSoundName() for sound in playing if sound)
    yield 'cutscene', top.IsCutsceneMode()
    yield 'fading', top.IsFading()
    yield 'keyboard allowed', top.IsKeyboardInputAllowed()
    if tick % 16 == 0:
        for region in App.g_kSetManager.GetAllSets():
            for member in region.GetClassObjectList(App.CT_OBJECT):
                if member.GetName():
                    place = member.GetWorldLocation()
                    yield 'position of %s in %s' % (member.GetName(), region.GetName()), [place.x, place.y, place.z]


def TextsIn(element):
    paragraph, pane = App.RKParagraph_Cast(element), App.RKPane_Cast(element)
    if paragraph:
        yield paragraph.GetCString()
    elif pane:
        for index in range(pane.GetNumChildren()):
            yield from TextsIn(pane.GetNthChild(index))


def FindDifferences(expected, found):
    """Entries may be a tick apart, and positions as far as the object moves in a tick."""
    differences = []
    for subject in sorted({*expected, *found}):
        ours, theirs = expected.get(subject, []), found.get(subject, [])
        tolerance = LongestStep(ours) if subject.startswith('position') else None
        unlike = [pair for pair in zip(ours, theirs) if not AreAlike(*pair, tolerance)]
        if unlike:
            differences.append('%s: %s in place of %s' % (subject, unlike[0][1], unlike[0][0]))
        elif len(ours) != len(theirs):
            differences.append('%s: %d entries in place of %d' % (subject, len(theirs), len(ours)))
    return differences


def AreAlike(ours, theirs, tolerance):
    if abs(ours[0] - theirs[0]) > 1:
        return False
    return ours[1] == theirs[1] if tolerance is None else Distance(ours[1], theirs[1]) <= tolerance


def LongestStep(positions):
    steps = [Distance(a[1], b[1]) / (b[0] - a[0]) for a, b in zip(positions, positions[1:])]
    return max(steps, default=0.0) + 0.001


def Distance(a, b):
    return sum((p - q) ** 2 for p, q in zip(a, b)) ** 0.5
