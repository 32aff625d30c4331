"""A game from the menu to its end."""
import App


def top():
    return App.TopWindow_GetTopWindow()


def play(stage):
    yield 8
    stage.TakePicture().Save('menu.png')
    stage.Log('menu', top().FindMainWindow(App.MWT_OPTIONS).IsVisible())
