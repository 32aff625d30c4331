"""A held key repeats; a pause and a hitch hold the game's time back, and with it the timers on that clock.
The profiler times the steps of a frame."""
import App

GAME_TIMER, REAL_TIMER = 0x800101, 0x800102
game = App.globals.g_kVeldanModule
stage = None


def OnKey(receiver, event):
    stage.Log('tick', stage.GetTick(), 'key', event.GetUnicode(), 'state', event.GetKeyState())


def OnTimer(receiver, event):
    name = 'game' if event.GetEventType() == GAME_TIMER else 'real'
    stage.Log('tick', stage.GetTick(), name, 'timer')


def arm(manager, kind, time):
    event = App.RKEvent_Create()
    event.SetEventType(kind)
    event.SetDestination(App.globals.g_kRootWindow)
    timer = App.RKTimer_Create()
    timer.SetTimerStart(time + 1.0)
    timer.SetEvent(event)
    manager.AddTimer(timer)


def show(since):
    game_time, real_time = since
    stage.Log('tick', stage.GetTick(), 'game +%.5f' % (game.GetGameTime() - game_time),
              'real +%.5f' % (game.GetRealTime() - real_time), 'paused', game.IsGamePaused())


def hold_key():
    manager = App.globals.g_kInputManager
    manager.KeyEvent(App.KY_B, 0, 1)
    manager.KeyEvent(App.KY_B, 0, 3)
    yield 32
    manager.KeyEvent(App.KY_B, 0, 2)
    yield 32


def pause():
    since = game.GetGameTime(), game.GetRealTime()
    arm(App.globals.g_kTimerManager, GAME_TIMER, since[0])
    arm(App.globals.g_kRealtimeTimerManager, REAL_TIMER, since[1])
    game.Pause(1)
    for ticks in (1, 1, 62):
        show(since)
        yield ticks
    game.Pause(0)
    for ticks in (1, 1, 40):
        show(since)
        yield ticks
    show(since)


def hitch():
    stage.LengthenTick(2.0)
    yield 1
    since = game.GetGameTime(), game.GetRealTime()
    yield 1
    show(since)


def profile():
    App.RKProfilingInfo_EnableProfiling()
    yield 2
    App.RKProfilingInfo_DisableProfiling()
    steps = [line.split(' times')[0] for line in App.RKProfilingInfo_GetSummary().splitlines()]
    stage.Log('\n'.join(step for step in steps if step.startswith('game')))


def play(with_stage):
    global stage
    stage = with_stage
    root = App.globals.g_kRootWindow
    root.AddPythonFuncHandlerForInstance(App.ET_KEYBOARD, 'story.OnKey')
    for kind in GAME_TIMER, REAL_TIMER:
        root.AddPythonFuncHandlerForInstance(kind, 'story.OnTimer')
    yield from hold_key()
    yield from pause()
    yield from hitch()
    yield from profile()


def direct(director):
    director.Start('play', {'window': 0})
