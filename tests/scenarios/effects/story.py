"""Halos, highlights and particle effects show and go again. The screenshots lie among the results."""
import App


def direct(director):
    program = director.Start('looks', {'tick': 1 / 8})
    yield program.HasEnded, 300.0
    if 'Traceback' in program.ReadOutput():
        director.Log('a script error was printed')


def looks(stage):
    import MissionLib
    import Visuals
    yield 1
    App.TopWindow_GetTopWindow().SetNotVisible()
    region = App.SetClass_Create()
    App.g_kSetManager.AddSet(region, 'Range')
    region.CreateAmbientLight(1.0, 1.0, 1.0, 0.25, 'Ambient')
    region.CreateDirectionalLight(1.0, 0.95, 0.9, 0.9, 0.3, 0.2, -0.9, 'Key')
    region.CreateCamera(0, 0, 0, 0, 0, 0, 1, 'Camera')
    region.SetProximityManagerActive(1)
    App.g_kSetManager.MakeRenderedSet('Range')
    ship = MissionLib.PlaceShip(region, 'Lampwright', 'Ship', (0.0, 0.0, 0.0), (1.0, -0.5, 0.0))
    MissionLib.Place(region.GetCamera('Camera'), (0.0, -6.0, 2.4), (0.0, 1.0, -0.4))
    yield 2

    for name, Switch in (('highlights', App.g_kLODModelManager.SetSpecularMapsEnabled), ('glow', App.SetClass_SetGlowEnabled)):
        Switch(0)
        yield 1
        without = stage.TakePicture()
        Switch(1)
        yield 1
        picture = stage.TakePicture()
        stage.Keep(picture, name)
        stage.Log(name, 'show:', picture.CountDifferences(without, 6) > 100)

    radius = ship.GetRadius()
    velocity = App.RKPoint3()
    velocity.SetXYZ(14.0, -7.0, 0.0)
    ship.SetTranslateXYZ(-1.75, 0.875, 0.0)
    ship.SetVelocity(velocity)
    yield 1
    stage.Keep(stage.TakePicture(), 'blur')
    stage.Log('the smear leaves the radius alone:', abs(ship.GetRadius() - radius) < 0.01)
    ship.SetVelocity(App.RKPoint3())
    ship.SetTranslateXYZ(0.0, 0.0, 0.0)
    yield 1

    calm, objects = stage.TakePicture(), stage.CountEngineObjects()
    Visuals.Explosion(ship)
    for moment in range(3):
        yield 2
        picture = stage.TakePicture()
        stage.Keep(picture, 'explosion%d' % moment)
        stage.Log('the explosion shows:', picture.CountDifferences(calm, 30) > 2000)
    yield 1.5
    # The image cache keeps the three textures that were new.
    stage.Log('engine objects left behind:', stage.CountEngineObjects() - objects)

    unknown = App.AnimTSParticleController_Create()
    unknown.CreateTarget('Nowhere.tga')
    stage.Log('an unknown animation gives the target', unknown.GetTargetCast())
    try:
        App.g_kTextureAnimManager.AddContainer('Nowhere.tga').AddTextureTrack(0).SetFrame(0, 0, 0, 1, 1)
    except IndexError:
        stage.Log('a frame outside the track is refused')

    target = MissionLib.PlaceShip(region, 'Snuffer', 'Target', (7.0, 2.0, 0.0), (-1.0, -0.3, 0.0))
    MissionLib.Place(ship, (-2.0, -1.0, 0.0), (1.0, 0.3, 0.0))
    MissionLib.Place(region.GetCamera('Camera'), (-5.0, -7.0, 3.0), (0.9, 1.0, -0.38))
    ship.SetAlertLevel(App.ShipClass.RED_ALERT)
    target.SetAlertLevel(App.ShipClass.RED_ALERT)
    yield 1.0
    ship.SetTarget('Target')
    ship.GetPhaserSystem().StartFiring(target)
    ship.GetTorpedoSystem().StartFiring(target)
    for moment in range(4):
        yield 2
        stage.Keep(stage.TakePicture(), 'fight%d' % moment)
    stage.Log('the beam shows:', stage.TakePicture().Count((255, 255, 255), 40) > 200)
