"""The menu by keyboard: the arrow keys go from button to button, past the disabled one, and into a page and back. "Exit
Program" asks first, and Enter agrees."""
import App
from player import Press


def LogFocus(stage):
    focus = App.g_kRootWindow.GetTrueFocus()
    stage.Log('the focus is on', (App.HXButton_Cast(focus) or App.HXRoundedButton_Cast(focus)).GetName().GetCString())


def play(stage):
    yield 1
    for keys in ([App.KY_DOWN] * 3, [App.KY_RETURN], [App.KY_LEFT], [App.KY_RIGHT], [App.KY_ESCAPE], [App.KY_UP] * 4):
        yield from Press(stage, *keys)
        LogFocus(stage)
    yield from Press(stage, App.KY_RETURN, App.KY_DOWN)
    LogFocus(stage)
    stage.AllowEnd()
    yield from Press(stage, App.KY_UP, App.KY_RETURN)
    yield 5
    stage.Log('nobody has ended the program')


def direct(director):
    director.Start('play', {'window': False})
