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
    """The frame that saves is one of the scene's."""
    import Belfry
    Belfry.time += 0.125
    yield stage.SaveGame(name)


def begun(stage):
    yield from Begin(stage)
    yield from Play(stage, 1.125)
    yield from Save(stage, 'begun.sav')


def resumed(stage):
    import Belfry
    yield 1
    yield stage.LoadGame('begun.sav')
    Belfry.log = stage.Log
    yield from Play(stage, 1.625)
    yield from Save(stage, 'resumed.sav')


def ended(stage):
    import App
    import Belfry
    App.g_kSetManager.DeleteAllSets()
    yield 2     # the menu's camera stops drifting
    App.g_kRootWindow.KillChildren()
    before = stage.CountObjects()
    yield stage.LoadGame('resumed.sav')
    Belfry.log = stage.Log
    yield from Play(stage, 4.0)
    Belfry.End()
    App.g_kRootWindow.KillChildren() # the load has built the interface anew
    App.g_kSetManager.DeleteAllSets()
    yield 1
    stage.Log('objects left: %d' % (stage.CountObjects() - before))


def damaged(stage):
    """The saved game, cut off at 20 places, and at 100 with the state of the scripts kept, which stands at its end. Each
    file gets a checksum and a seal that fit, so that the records themselves are read."""
    import App
    import savefile
    import struct
    with open('../begun.sav', 'rb') as file:
        whole = file.read()
    end = len(whole) - savefile.TRAILER.size
    whole, highestID = whole[:end], whole[end:end + 4]
    start = 17 + 14 * 4 # behind header, version and rules
    for path in range(5):
        start += 4 + max(struct.unpack_from('<i', whole, start)[0], 0)  # a name that stands there already has no text
    scripts, = struct.unpack_from('<i', whole, start)
    parts = [whole[:17 + (len(whole) - 17) * i // 20] for i in range(20)]
    for i in range(100):
        length = start + 4 + (scripts - start - 4) * i // 100
        parts.append(whole[:start] + struct.pack('<i', length) + whole[start + 4:length] + whole[scripts:])
    import MainMenu.Backdrop
    MainMenu.Backdrop.Show = lambda: None # its models would be read after each file
    yield 1
    before = None # counted where there was nothing to read
    for part in parts:
        with open('Saves/cut.sav', 'wb') as file:
            file.write(part + highestID)
        stage.SealGame('Saves/cut.sav')
        App.g_kVeldanModule.SetLoadFromFileName('Saves/cut.sav')
        yield 2
        before = before or stage.CountObjects()
        if stage.CountObjects() > before:
            stage.Log(len(part), 'bytes: objects left', stage.CountObjects() - before)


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
    for part, report in (('damaged', 'Failed to Load'), ('misspelt', '\n')):
        program = director.Start(part, {'window': False})
        yield program.HasEnded, 60.0
        director.Log(part + ':', program.ReadOutput().count(report), 'errors were reported')
