"""The player changes the keys of an event, and another program knows them. A file of keys that is broken changes nothing."""
import App

EVENT = App.ET_INPUT_CYCLE_CAMERA
keys = App.g_kKeyboardBinding


def Bind(*codes):
    for code in codes:
        keys.BindKey(code, App.RKKeyboardEvent.KS_KEYDOWN, EVENT, keys.GET_EVENT)


def Show():
    text = App.RKString('')
    keys.FindKeyString(text, EVENT, keys.GET_EVENT, 0)
    return text.GetCString()


def play(stage):
    yield 1
    stage.Log('by default', Show())
    Bind(App.WC_F1, App.WC_F2, App.WC_F3)
    stage.Log('bound', Show())
    keys.GenerateMappingFile()


def again(stage):
    yield 1
    stage.Log('bound', Show())
    Bind(App.WC_F4)
    stage.Log('and F4', Show())
    with open('Scripts/KeyboardBinding.py', 'w') as file:
        file.write('def Initialize(:\n')


def broken(stage):
    yield 1
    stage.Log('by default', Show())
    with open('Scripts/KeyboardBinding.py', 'w'):
        pass


def empty(stage):
    yield 1
    stage.Log('by default', Show())


def direct(director):
    for part in ('play', 'again', 'broken', 'empty'):
        program = director.Start(part, {'folder': 'shared'})
        yield program.HasEnded, 60.0
        for line in program.ReadOutput().splitlines()[-2:]:
            director.Log(line)
