"""The marks by which the crew count as alive. `Observer.Look` is called once in every tick."""
import collections
import math

import App
import crewmen

TICKS = 32  # in a second
BONES = ('Head', 'L Hand', 'R Hand', 'L Foot', 'R Foot')
VIEW_CONE = math.degrees(math.acos(0.35))
VISIBLE_MOVE = 0.25     # units: about a pixel for those at the far desks
ANKLE_HEIGHT = 4.25     # above this a foot is stepping
LANDING = 2             # ticks in which it then rolls from the heel onto the sole
LOUD, SILENT = 0.05, 0.004
RECOVERY = 5 * TICKS    # after a hit


class Person:
    def __init__(self, name):
        self.name, self.character = name, crewmen.Get(name)
        self.recent = collections.deque(maxlen=int(1.5 * TICKS))    # the bones' positions while in view
        self.bones = None
        self.blinkTicks, self.seenTicks = None, None                # of the present blink, and since the last began
        self.lastStep = collections.Counter()                       # the tick in which a foot was last in the air


class Observer:
    def __init__(self, stage, names):
        self.stage, self.people = stage, [Person(name) for name in names]
        self.lastHit = -RECOVERY
        self.stillest = math.inf, None
        self.fastest = {'Hand': (0, None), 'Foot': (0, None)}
        self.blinks, self.blinkGaps, self.gazeErrors, self.gestures = [], [], {}, []
        self.loud, self.silent = [], []     # whether the lips were open
        self.NoteGestures()

    def NoteGestures(self):
        import Bridge.Characters.CommonAnimations as animations
        idle = {name for place in animations.PLACES.values() for name in place.tGestures + place.tLooks}
        Once = animations.Once

        def NotedOnce(character, name, *more):
            if name in idle:
                self.gestures.append((name, self.stage.GetTick()))
            return Once(character, name, *more)
        animations.Once = NotedOnce
        self.paces = [App.g_kAnimationManager.GetAnimationLength(animations.PlaceOf(person.character).sStance)
                      for person in self.people]

    def ExpectHit(self):
        self.lastHit = self.stage.GetTick()

    def Look(self):
        eye = crewmen.Eye()
        forward, origin = crewmen.Tuple(eye.GetWorldForward()), crewmen.Tuple(eye.GetWorldLocation())
        for person in self.people:
            if person.character.IsHidden():
                person.bones = None
                continue
            bones = {bone: crewmen.BonePosition(person.character, bone) for bone in BONES}
            offCentre = crewmen.AngleTo(forward, origin, crewmen.Tuple(person.character.GetWorldLocation()))
            self.LookForStatue(person, bones, offCentre < VIEW_CONE)
            if person.bones and self.stage.GetTick() - self.lastHit > RECOVERY:
                self.LookForJerk(person, bones)
            self.LookAtEyes(person, offCentre < VIEW_CONE - 5 and crewmen.GazeError(person.character) < 80)
            self.LookAtSpeaker(person)
            person.bones = bones

    def Where(self, person):
        return '%s at tick %d' % (person.name, self.stage.GetTick())

    def LookForStatue(self, person, bones, inView):
        person.recent.append(bones) if inView else person.recent.clear()
        if len(person.recent) == person.recent.maxlen and self.stage.GetTick() % 4 == 0:
            samples = list(person.recent)[::-6]
            move = max(math.dist(a[bone], b[bone]) for bone in BONES[:3] for a in samples for b in samples)
            self.stillest = min(self.stillest, (move, self.Where(person)))

    def LookForJerk(self, person, bones):
        floor, tick = person.character.GetWorldLocation().z, self.stage.GetTick()
        for bone in BONES[1:]:
            now, before, kind = bones[bone], person.bones[bone], bone[2:]
            if kind == 'Foot' and now[2] - floor > ANKLE_HEIGHT * person.character.GetScale():
                person.lastStep[bone] = tick
            if tick - person.lastStep[bone] > LANDING:
                self.fastest[kind] = max(self.fastest[kind], (math.dist(now, before), self.Where(person)), key=lambda m: m[0])

    def LookAtEyes(self, person, isSeen):
        """Only a face that is seen blinks, so only blinks and pauses that are seen from start to end count."""
        isBlinking = crewmen.Shows(self.stage, person.character, 'Blink')
        if not isSeen or person.blinkTicks is None:
            person.blinkTicks, person.seenTicks = 0 if isSeen and not isBlinking else None, None
        elif isBlinking:
            if person.blinkTicks == 0:
                if person.seenTicks:
                    self.blinkGaps.append(person.seenTicks / TICKS)
                person.seenTicks = 0
            person.blinkTicks += 1
        elif person.blinkTicks:
            self.blinks.append(person.blinkTicks / TICKS)
            person.blinkTicks = 0
        if person.seenTicks is not None:
            person.seenTicks += 1

    def LookAtSpeaker(self, person):
        if person.character.IsSpeaking():
            loudness, isOpen = self.stage.GetLoudness(1 / TICKS), crewmen.Shows(self.stage, person.character, 'Speak')
            if not SILENT < loudness < LOUD:
                (self.loud if loudness >= LOUD else self.silent).append(isOpen)
        if person.character.IsSpeaking() and person.character.IsTurned():
            self.gazeErrors[person.name] = max(self.gazeErrors.get(person.name, 0), crewmen.GazeError(person.character))

    def Report(self):
        """The figures go to the program's output, and to the log only where a mark is missed."""
        def Mark(text, holds, *figures):
            print(text, *figures)
            self.stage.Log(text + ':', *(('yes',) if holds else ('NO', *figures)))

        gaps = [b[1] - a[1] for a, b in zip(sorted(self.gestures), sorted(self.gestures)[1:]) if a[0] == b[0]]
        opened, shut = sum(self.loud) / len(self.loud), 1 - sum(self.silent) / len(self.silent)
        Mark('everybody in view moves within any 1.5 s', self.stillest[0] > VISIBLE_MOVE, *self.stillest)
        Mark('no gesture starts twice within 1 s', min(gaps) > TICKS, min(gaps), len(self.gestures))
        Mark('no two breathe at one pace', len(set(self.paces)) == len(self.paces), self.paces)
        Mark('no hand jerks', self.fastest['Hand'][0] < 3, *self.fastest['Hand'])
        Mark('no foot slides', self.fastest['Foot'][0] < 0.2, *self.fastest['Foot'])
        Mark('a blink takes 0.1 to 0.3 s', 0.1 <= min(self.blinks) and max(self.blinks) <= 0.3, min(self.blinks), max(self.blinks))
        Mark('one comes every 1.5 to 5 s', 1.5 <= min(self.blinkGaps) and max(self.blinkGaps) <= 5 + 1 / TICKS,
             min(self.blinkGaps), max(self.blinkGaps))
        Mark("the lips are open in 90 % of a line's loud moments", opened >= 0.9, opened, len(self.loud))
        Mark('and shut in 80 % of its silent ones', shut >= 0.8, shut, len(self.silent))
        Mark('all five face the captain within 10 degrees while they talk',
             len(self.gazeErrors) == 5 and max(self.gazeErrors.values()) < 10, self.gazeErrors)
