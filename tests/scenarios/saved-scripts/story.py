"""What scripts hold is saved by one program and is there in the next one, with everything that belongs together."""


def direct(director):
    for part in ('save', 'load'):
        program = director.Start(part)
        yield program.HasEnded, 30.0


def save(stage):
    import Ledger
    Ledger.Fill()
    yield stage.SaveGame('game')
    for line in Ledger.Describe():
        stage.Log(line)
    yield 1
    stage.Log('heard', Ledger.Heard())


def load(stage):
    yield stage.LoadGame('game')
    import Ledger
    for line in Ledger.Describe():
        stage.Log(line)
    yield 1
    stage.Log('heard', Ledger.Heard())
