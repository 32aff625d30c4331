"""Hulls show their levels of detail, keep their damage, die and leave wrecks. The parts in C++ are in Wrecks.cpp."""
import App

NOT_A_NUMBER = float('nan')


def direct(director):
    for part in ('levels', 'death', 'scripts'):
        program = director.Start(part, {'tick': 1 / 32})
        yield program.HasEnded, 300.0
        if 'Traceback' in program.ReadOutput():
            director.Log(part, 'printed a script error')


def scripts(stage):
    import MissionLib
    manager = App.g_kLODModelManager
    region = App.g_kSetManager.GetSet('Oriswell1')

    for name in ('Lampwright', 'Snuffer', 'Chandler', 'Lighthall', 'Beacon'):
        ship = MissionLib.PlaceShip(region, name, name, (0.0, -50.0, 0.0))
        stage.Log(name, 'has radius %.1f' % ship.GetRadius())
        region.DeleteObjectFromSet(name)

    model = manager.Create('Patchy', 0, 10000, 10000, 0.02, 'ignored')
    model.AddLOD('Nowhere.NIF', 8, 10.0, 4.0, 5.0, 15.0, 30.0, None, None, None, 'a', 'b', 'c', 'd', 'e', 'f', 'g')
    model.AddLOD('data/Models/Ships/Lampwright/LampwrightFar.NIF', 8, NOT_A_NUMBER, 0, 0, 0, 0, None, None, None)
    model.Load()
    patchy = App.DamageableObject_Create('Patchy')
    region.AddObjectToSet(patchy, 'Patchy')
    patchy.SetupModel('Unknown')
    patchy.AddDamage(patchy.GetRandomPointOnModel(), 0.1, 50.0)
    patchy.AddObjectDamageVolume(NOT_A_NUMBER, 0, 0, 0.1, 50.0)
    patchy.DamageRefresh(1)
    patchy.SetLifeTime(NOT_A_NUMBER)
    patchy.SetSplashDamage(NOT_A_NUMBER, 5.0)
    yield 1.0
    stage.Log('after bad input: radius %.1f,' % patchy.GetRadius(), 'dying', patchy.IsDying(), 'splash', patchy.GetSplashDamage())

    patchy.SetLifeTime(0.0)
    yield 4
    manager.Purge()
    stage.Log('without a player there is no wreck:', not manager.Contains('Patchy'))
    try:
        model.Load()
    except TypeError:
        stage.Log('a purged model is refused')
