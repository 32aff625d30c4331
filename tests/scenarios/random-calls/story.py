"""Calls every script function of the program in random order, with fitting and unfitting arguments, in a running game.

A Python error is a fine answer. A crash, a sanitizer's report or a hang fails the scenario, and the log then shows the
last calls as a script. Each round is a program of its own and ends with a save, which must either fail or load.

The functions and their argument types are read from `Appc`, so a new class is tried as soon as it has bindings. These
environment variables change the run:

    RANDOM_CALLS_SEED    seed of the first round; each further round takes the next number (default 1)
    RANDOM_CALLS_COUNT   number of calls, 5,000 to a round (default 50,000)
    RANDOM_CALLS_FOCUS   regular expression; half of all calls go to the functions whose names match (default: a few
                         classes that change with each tick)

All calls of a round are kept among the results, in `calls-<seed>.py`.
"""
import os
import shutil

import App
import player

CALLS_PER_ROUND = 5000
CALLS_PER_TICK = 100
TICKS_PER_FIGHTER = 10
ROUNDS_PER_WINDOW = 8  # drawing is slow, so only some rounds have a window
CALLS_SHOWN = 25
WITH_BRIDGE = int(os.environ.get('RANDOM_CALLS_SEED', 1)) % 2 == 1  # every other round, and none that has a window


def direct(director):
    first = int(os.environ.get('RANDOM_CALLS_SEED', 1))
    rounds = -(-int(os.environ.get('RANDOM_CALLS_COUNT', 50000)) // CALLS_PER_ROUND)
    for seed in range(first, first + rounds):
        script = '%s/calls-%d.py' % (director.GetResults(), seed)
        program = director.Start('play', {
            'seed': seed, 'folder': 'round-%d' % seed, 'window': seed % ROUNDS_PER_WINDOW == 0,
            'environment': {'RANDOM_CALLS_SEED': str(seed), 'RANDOM_CALLS_SCRIPT': script}})
        yield program.HasEnded, 3600.0
        with open(script) as file:
            calls = file.read().splitlines()
        if program.GetExitCode() != 0:
            director.Log('RANDOM_CALLS_SEED=%d failed after:\n    %s' % (seed, '\n    '.join(calls[-CALLS_SHOWN:])))
            return
    director.Log('every round passed')


def save_and_load(stage, results):
    """The save may fail. A load that fails is a line in the log."""
    App.g_kVeldanModule.SaveToFile('Saves/round.sav')
    yield 1
    if os.path.exists('Saves/round.sav'):
        shutil.copy('Saves/round.sav', results)
        yield stage.LoadGame('round.sav')


def play(stage):
    import caller

    stage.AllowEnd()  # now and then the calls get to the menu's Quit
    stage.AllowOrphans()

    yield from player.StartGame(stage)
    yield 30
    with open(os.environ['RANDOM_CALLS_SCRIPT'], 'w', buffering=1) as script:
        calls = caller.Caller(int(os.environ['RANDOM_CALLS_SEED']), os.environ.get('RANDOM_CALLS_FOCUS'), script)
        calls.listen_to_all_events()
        for tick in range(CALLS_PER_ROUND // CALLS_PER_TICK):
            if tick % TICKS_PER_FIGHTER == 0:
                calls.run('send_fighter(%d)' % tick)
                yield 10
            calls.collect_objects()
            calls.choose_focus()
            for _ in range(CALLS_PER_TICK):
                calls.call_any()
            print('yield 1', file=script)
            yield 1
        calls.stop()
        if calls.succeeded < CALLS_PER_ROUND // 3:
            raise RuntimeError('only %d calls got past the argument reader' % calls.succeeded)

        print('# save and load', file=script)
        yield from save_and_load(stage, os.path.dirname(script.name))
        yield 2
