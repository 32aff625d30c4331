"""Ends the game and opens the menu, which empties the event queue, from its own OnIdle."""
import App


def Initialize(mission):
    pass


def OnIdle(mission):
    App.Game_GetCurrentGame().Terminate()
    App.TopWindow_GetTopWindow().ToggleOptionsMenu()


def PreLoadAssets(owner):
    pass


def Terminate(owner):
    pass
