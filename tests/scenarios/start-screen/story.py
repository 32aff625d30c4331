"""Keys open the console and the question before the end; Enter answers it with "Yes"."""
import App


def Press(stage, *keys):
    for key in keys:
        for down in (True, False):
            stage.Key(key, down)
            yield 1


def play(stage):
    yield 1
    yield from Press(stage, App.KY_F12, App.KY_7)
    typed = App.RKParagraph_Cast(App.g_kRootWindow.GetTrueFocus())
    stage.Log('typed in the console:', typed.GetCString())
    yield from Press(stage, App.KY_F12, App.KY_ESCAPE, App.KY_ESCAPE, App.KY_ESCAPE)
    stage.Log('still here')
    stage.AllowEnd()
    yield from Press(stage, App.KY_RETURN)
    yield 5
    stage.Log('nobody has ended the program')
