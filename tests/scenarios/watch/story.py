"""Does the bridge look alive? Ninety seconds of a watch are measured by the crew's bones and faces, without drawing.
A second program draws a few strips of screenshots for a person to look at."""
import App
import crewmen
from crewmen import Get, OFFICERS
from marks import Observer

WITH_BRIDGE = True
REPORTS = {'XO': 'SecondAllWell', 'Helm': 'WheelSteady', 'Tactical': 'GunsShields', 'Science': 'GlassContact',
           'Engineer': 'WorksDamage'}


def direct(director):
    for part, options in (('measure', {'window': False}), ('strips', {'tick': 0.25})):
        program = director.Start(part, options)
        yield program.HasEnded, 600.0
        if 'Traceback' in program.ReadOutput():
            director.Log('a script error was printed in', part)


def Call(name):
    """The captain looks at the officer, who turns round and reports."""
    Get(name).LookAtMe()
    Get(name).SayLine(None, REPORTS[name], 'Captain', 1, App.CSP_NORMAL, 0, 1)


def LookForward():
    App.ZoomCameraObjectClass_Cast(crewmen.Eye()).LookForward()


def measure(stage):
    yield from crewmen.StartQuietGame(stage)
    App.g_kSoundManager.SetSFXEnabled(0)    # the mix holds nothing but voices
    App.g_kMusicManager.SetEnabled(0)
    yield 1.0   # a new set takes up to a second to begin its updates
    observer = Observer(stage, OFFICERS + ('Deckhand',))

    def Hit(condition):
        observer.ExpectHit()
        stage.ReportHit(App.Game_GetCurrentPlayer(), True, condition)

    orders = {4: lambda: Get('Deckhand').MoveTo('G'), 20: Get('Tactical').ToolTip, 60: LookForward, 62: lambda: Hit(0.9),
              68: lambda: Hit(0.3), 76: lambda: Call('XO'), 80: lambda: Get('Deckhand').MoveTo('L')}
    orders.update({25 + 7 * i: lambda name=name: Call(name) for i, name in enumerate(OFFICERS)})
    for tick in range(90 * 32):
        if tick % 32 == 0 and tick // 32 in orders:
            orders[tick // 32]()
        yield 1
        observer.Look()
    observer.Report()
    stage.Log('the deckhand has left:', Get('Deckhand').GetLocation(), Get('Deckhand').IsHidden())


def Strip(stage, name, area, ticks=1):
    pictures = []
    for _ in range(8):
        yield ticks
        pictures.append(stage.TakePicture().Cut(area))
    stage.Keep(stage.Tile(pictures, 4), name)
    stage.Log(name, 'moves in every picture:', all(a.CountDifferences(b, 8) for a, b in zip(pictures, pictures[1:])))


def strips(stage):
    yield from crewmen.StartQuietGame(stage)
    import Bridge.Officers
    stage.Keep(stage.TakePicture(), 'room')
    yield from Strip(stage, 'quiet', (0, 260, 480, 600))
    Bridge.Officers.Call(Get('XO'))
    Get('XO').SpeakLine(None, REPORTS['XO'])
    yield 6
    stage.Keep(stage.TakePicture(), 'menu')
    App.g_kInputManager.MoveMouseCursorTo(0.9, 0.9, 0.0)    # out of her face
    yield from Strip(stage, 'talk', (270, 170, 530, 430))
    Bridge.Officers.Dismiss()
    yield 5
    stage.ReportHit(App.Game_GetCurrentPlayer(), True, 0.3)
    yield from Strip(stage, 'hit', (0, 260, 480, 600))
    stage.Keep(stage.TakePicture(), 'red alert')    # which the hit has raised
