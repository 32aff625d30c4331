"""Scripts that fail are reported once each, and the program goes on."""


def direct(director):
    program = director.Start('play')
    yield program.HasEnded, 60.0
    report = [line for line in program.ReadOutput().splitlines() if not line.startswith(' ')]
    for line in report:
        director.Log(line)
    director.Log('the program ended with code', program.GetExitCode())


def play(stage):
    for module, function in (('Unreadable', 'Any'), ('Failing', 'Fail'), ('Failing', 'Leave'), ('Failing', 'Missing')):
        stage.Log(module, function, stage.CallFunction(module, function))
        yield 1
    stage.Log('still here', stage.CallFunction('Failing', 'Work'))
