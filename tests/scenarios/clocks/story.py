"""A held key repeats; a pause and a hitch hold the game's time back, and with it the timers on that clock.
Scripts have functions called later. The profiler times the steps of a frame."""
import App

GAME_TIMER, REAL_TIMER = 0x800101, 0x800102    # event types
game = App.g_kVeldanModule
log = None      # the stage's, for the handlers


def direct(director):
    director.Start('play', {'window': False})


def play(stage):
    global log
    log = lambda *words: stage.Log('tick', stage.GetTick(), *words)
    root = App.g_kRootWindow
    root.AddPythonFuncHandlerForInstance(App.ET_KEYBOARD, 'story.KeyChanged')
    for kind in (GAME_TIMER, REAL_TIMER):
        root.AddPythonFuncHandlerForInstance(kind, 'story.TimerEnded')
    yield from HoldKey()
    yield from Pause()
    yield from Hitch(stage)
    yield from CallLater()
    yield from Profile(stage)


def KeyChanged(root, event):
    log('key', event.GetUnicode(), 'state', event.GetKeyState())


def TimerEnded(root, event):
    log('game' if event.GetEventType() == GAME_TIMER else 'real', 'timer')


def HoldKey():
    for action in (1, 3):
        App.g_kInputManager.KeyEvent(App.KY_B, 0, action)
    yield 32
    App.g_kInputManager.KeyEvent(App.KY_B, 0, 2)
    yield 32


def Times():
    return game.GetGameTime(), game.GetRealTime()


def LogTimes(since):
    log('game +%.5f' % (game.GetGameTime() - since[0]), 'real +%.5f' % (game.GetRealTime() - since[1]),
        'paused', game.IsGamePaused())


def Pause():
    since = Times()
    StartTimer(App.g_kTimerManager, GAME_TIMER, since[0] + 1.0)
    StartTimer(App.g_kRealtimeTimerManager, REAL_TIMER, since[1] + 1.0)
    for paused, waits in ((1, (1, 1, 62)), (0, (1, 1, 40))):
        game.Pause(paused)
        for ticks in waits:
            LogTimes(since)
            yield ticks
    LogTimes(since)


def StartTimer(manager, kind, time):
    event = App.RKEvent_Create()
    event.SetEventType(kind)
    event.SetDestination(App.g_kRootWindow)
    timer = App.RKTimer_Create()
    timer.SetTimerStart(time)
    timer.SetEvent(event)
    manager.AddTimer(timer)


def Hitch(stage):
    stage.LengthenTick(2.0)
    yield 1
    since = Times()
    yield 1
    LogTimes(since)


def NoteCall(action, seconds):
    log('called after', seconds)


def CallLater():
    """The last call is cancelled."""
    import Later
    calls = [Later.Call(seconds, NoteCall, seconds) for seconds in (0.0, 0.25, 0.5)]
    yield 0.375
    log('to come', [Later.Cancel(call) for call in calls])
    yield 0.25


def Profile(stage):
    App.RKProfilingInfo_EnableProfiling()
    yield 2
    App.RKProfilingInfo_DisableProfiling()
    steps = [line.split(' times')[0] for line in App.RKProfilingInfo_GetSummary().splitlines()]
    stage.Log('\n'.join(step for step in steps if step.startswith('game')))
