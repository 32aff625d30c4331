"""The game starts its parts in one order, ends after ten frames when it is told to, and stops them in the other."""


def direct(director):
    director.UseRealTime()
    game = director.Run('game', [director.GetGame()], {'environment': {'DEBUG_OUTPUT': '1', 'SDL_VIDEODRIVER': 'offscreen'}})
    yield lambda: 'frame 10\n' in game.ReadOutput(), 60.0
    game.Signal(15)
    yield game.HasEnded, 60.0

    steps = [line.split(' ', 1) for line in game.ReadOutput().splitlines()]
    modules = [step[1] for step in steps if step[0] == 'Initialize']
    expected = [[hook, module] for hook in ('Initialize', 'PostInitialize') for module in modules]
    expected += [[hook, module] for hook in ('Flush', 'Purge', 'Terminate') for module in reversed(modules)]
    hooks = [step for step in steps if step[0] in ('Initialize', 'PostInitialize', 'Flush', 'Purge', 'Terminate')]
    director.Log('events before game:', modules.index('events') < modules.index('game'))
    director.Log('in order:', hooks == expected)
    director.Log('exit code', game.GetExitCode())
