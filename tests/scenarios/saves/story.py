"""Moments of the campaign go on after a load as they would have without one.

Each moment is played on three times: by the program that saved it, by the same program when it has gone on to another
mission and then loaded the file, and by a new process. That is done twice: for ten seconds without a window, comparing
the journals, and for half a second with one, comparing screenshots.

To add a moment, write a subclass of `Moment` in moments.py and add what it reports to expected.txt.
"""
import json
import os

import App
import journal
from moments import MOMENTS, OTHER_MISSION, StartCampaign, WaitForMission

TICKS = 32  # in a second
UNBROKEN, LOADED = 'unbroken', ('same program', 'new process')


def direct(director):
    for name in MOMENTS:
        for window in (False, True):
            for part in ('save', 'load'):
                options = {'window': window, 'folder': part, 'environment': {'MOMENT': name}}
                program = director.Start(part, options)
                yield program.HasEnded, 600.0
                for line in program.ReadOutput().splitlines():
                    if 'Error' in line or 'no record holds' in line:
                        director.Log(name, part, 'printed:', line)


def save(stage):
    App.SpaceCamera_SetSpaceDustInGame(0) # a load scatters it anew
    moment = MOMENTS[os.environ['MOMENT']](stage)
    yield from StartCampaign(stage)
    yield from moment.Reach()
    yield stage.SaveGame('moment.sav')
    yield from PlayOn(stage, moment, UNBROKEN)

    App.LoadMissionAction_Create(OTHER_MISSION).Play()
    yield from WaitForMission(stage, OTHER_MISSION)
    yield stage.LoadGame('moment.sav')
    yield from PlayOn(stage, moment, LOADED[0])


def load(stage):
    App.SpaceCamera_SetSpaceDustInGame(0)
    yield 1
    yield stage.LoadGame('moment.sav')
    yield from PlayOn(stage, MOMENTS[os.environ['MOMENT']](stage), LOADED[1])


def PlayOn(stage, moment, run):
    """The unbroken run reports what the moment has seen; the others report only how they differ from it."""
    title = os.environ['MOMENT']
    differences = yield from (CompareScreenshots if stage.HasWindow() else CompareJournals)(stage, moment, title, run)
    if run != UNBROKEN:
        stage.Log('%s, %s:' % (title, run), '; '.join(differences) or
                  ('the same screenshots' if stage.HasWindow() else 'the same journal'))


def CompareScreenshots(stage, moment, title, run):
    differences = []
    for when, wait in (('at once', 0), ('after half a second', TICKS // 2)):
        if wait:
            yield wait
        picture, name = stage.TakePicture(), '%s %s' % (title, when)
        stage.Keep(picture, name if run == UNBROKEN else '%s, %s' % (name, run))
        pixels = picture.CountDifferences(stage.GetKept(name))
        if pixels:
            differences.append('%d pixels differ %s' % (pixels, when))
        for line in moment.DescribeScreen():
            if run == UNBROKEN:
                stage.Log('%s:' % name, line)
            elif not stage.HasLogged('save: %s: %s' % (name, line)):
                differences.append('%s %s' % (line, when))
    return differences


def CompareJournals(stage, moment, title, run):
    entries = yield from journal.Keep(stage, moment, 10 * TICKS)
    if run != UNBROKEN:
        with open('../%s.json' % title) as file:
            return journal.FindDifferences(json.load(file), entries)
    with open('../%s.json' % title, 'w') as file:
        json.dump(entries, file, indent=1)
    for line in moment.Report(entries):
        stage.Log('%s:' % title, line)
    return []
