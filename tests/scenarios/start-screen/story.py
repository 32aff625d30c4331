"""The menu by keyboard: Tab goes from button to button, "Quit" asks first, and Enter answers with "Yes"."""
import App


def Press(stage, *keys):
    for key in keys:
        for down in (True, False):
            stage.Key(key, down)
            yield 1


def GetFocusText():
    focus = App.RKPane_Cast(App.g_kRootWindow.GetTrueFocus())
    text = App.RKParagraph_Cast(focus) or App.RKParagraph_Cast(focus.GetFirstChild())
    return text.GetCString()


def play(stage):
    yield 1
    for i in range(3):
        yield from Press(stage, App.KY_TAB)
        stage.Log('the focus is on', GetFocusText())
    yield from Press(stage, App.KY_RETURN)
    yield 1
    stage.Log('still here')
    stage.AllowEnd()
    yield from Press(stage, App.KY_RETURN)
    yield 5
    stage.Log('nobody has ended the program')
