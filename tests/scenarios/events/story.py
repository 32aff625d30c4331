"""A scene of steps that follow each other, while a timer ticks: played to its end, skipped, and saved twice on the way."""


def Play(stage, until):
    """Frame n is at n * 0.125 s."""
    import Belfry
    while Belfry.time < until:
        Belfry.time += 0.125
        yield 1


def Begin(stage):
    import Belfry
    Belfry.log = stage.Log
    yield 1
    before = stage.CountObjects()
    Belfry.Begin()
    return before


def whole(stage, skipAt=None):
    import Belfry
    import MissionLib
    before = yield from Begin(stage)
    if skipAt:
        MissionLib.CreateTimer(Belfry.keeper.wrapper, Belfry.SKIP, skipAt)
    yield from Play(stage, 4.0)
    Belfry.End()
    stage.Log('objects left: %d' % (stage.CountObjects() - before))


def skipped(stage):
    yield from whole(stage, 1.25)


def Save(stage, name):
    stage.Log('saved', stage.SaveGame(name))


def begun(stage):
    yield from Begin(stage)
    yield from Play(stage, 1.25)
    Save(stage, 'begun.sav')


def resumed(stage):
    import Belfry
    yield 1
    stage.Log('loaded', stage.LoadGame('begun.sav'))
    Belfry.log = stage.Log
    yield from Play(stage, 1.75)
    Save(stage, 'resumed.sav')


def ended(stage):
    import App
    import Belfry
    App.g_kSetManager.DeleteAllSets()
    yield 1
    App.g_kRootWindow.KillChildren()
    before = stage.CountObjects() + 1 # the load brings back the place of the sounds of "warp"
    stage.Log('loaded', stage.LoadGame('resumed.sav'))
    Belfry.log = stage.Log
    yield from Play(stage, 4.0)
    Belfry.End()
    App.g_kRootWindow.KillChildren() # the load has built the interface anew
    stage.Log('objects left: %d' % (stage.CountObjects() - before))


def damaged(stage):
    """The saved game, cut off at 20 places, and at 100 with the state of the scripts kept, which stands at its end."""
    import App
    import Belfry
    import struct
    with open('../begun.sav', 'rb') as file:
        whole = file.read()
    scripts, = struct.unpack('<i', whole[:4])
    yield 1
    before = None # counted where there was nothing to read
    parts = [whole[:len(whole) * i // 20] for i in range(20)]
    for i in range(100):
        length = 4 + (scripts - 4) * i // 100
        parts.append(struct.pack('<i', length) + whole[4:length] + whole[scripts:])
    for part in parts:
        with open('../cut.sav', 'wb') as file:
            file.write(part)
        loaded = stage.LoadGame('cut.sav')
        Belfry.End()
        before = before or stage.CountObjects()
        if loaded or stage.CountObjects() != before:
            stage.Log(len(part), 'bytes: loaded', loaded, 'objects left', stage.CountObjects() - before)


def misspelt(stage):
    """A handler that does not exist is reported at each event, and the game goes on."""
    import App
    import Belfry
    keeper = Belfry.Keeper()
    keeper.wrapper.AddPythonFuncHandlerForInstance(Belfry.DONE, 'Belfry.Dnoe')
    keeper.wrapper.AddPythonMethodHandlerForInstance(Belfry.TICK, 'Tcik')
    for kind in (Belfry.DONE, Belfry.TICK, Belfry.DONE):
        App.g_kEventManager.AddEvent(keeper.NewEvent(kind))
        yield 1
    stage.Log('still here')


def direct(director):
    for part in ('whole', 'skipped', 'begun', 'resumed', 'ended'):
        yield director.Start(part, {'tick': 0.125}).HasEnded, 60.0
    for part in ('damaged', 'misspelt'):
        program = director.Start(part)
        yield program.HasEnded, 60.0
        director.Log(part + ':', program.ReadOutput().count('\n'), 'errors were reported')
