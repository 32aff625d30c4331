"""Hulls are read in the background, at once where one is needed, and leave nothing behind; nor do broken files."""
import glob

MISSING, CUT, BOX = 'data/Models/Missing.NIF', 'data/Models/cut.NIF', 'data/Models/Misc/Box.NIF'


def play(stage):
    import App
    models = App.g_kModelManager
    whole = open(BOX, 'rb').read()
    open(CUT, 'wb').write(whole[:len(whole) // 2])
    hulls = sorted(glob.glob('data/Models/**/*.NIF', recursive=True))
    hulls.remove(CUT)
    yield 1
    models.Purge()
    before = stage.CountEngineObjects()

    for name in [MISSING, CUT] + hulls:
        models.LoadModelIncremental(name)
    third = hulls[0]
    stage.Log('queued:', models.IsModelLoaded(third), 'needed now:', models.GetModel(third) is not None, models.IsModelLoaded(third))
    while models.DoIncrementalLoad():
        pass
    stage.Log('all are there:', all(models.IsModelLoaded(hull) for hull in hulls))
    stage.Log('broken ones, now and later:', [models.LoadModel(name) for name in (MISSING, CUT) * 2])

    models.Unrefer(third) # `GetModel` has taken it out of the queue and counts as well
    for hull in hulls:
        models.Unrefer(hull)
    models.Purge()
    stage.Log('loaded after the purge:', [hull for hull in hulls if models.IsModelLoaded(hull)])
    models.FreeAllModels()
    yield 1
    stage.Log('engine objects left:', stage.CountEngineObjects() - before)


def direct(director):
    program = director.Start('play', {'environment': {'DEBUG_OUTPUT': '1'}})
    yield program.HasEnded, 300.0
    said = [line for line in program.ReadOutput().splitlines() if 'cut.NIF' in line]
    director.Log('said about the cut one:', sorted(set(said)))
