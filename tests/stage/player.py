"""What a player does and reads, for stories. What he does takes some ticks: call it with `yield from`."""
import App

SYMBOLS = {' ': 'SPACE', '.': 'PERIOD', '/': 'SLASH', '\b': 'BACKSPACE'}


def Press(stage, *keys):
    for key in keys:
        for down in (True, False):
            stage.Key(key, down)
            yield 1


def Type(stage, text):
    """Letters, digits and the characters of SYMBOLS."""
    for character in text:
        stage.Key(App.KY_SHIFT, character.isupper())
        yield from Press(stage, getattr(App, 'KY_' + SYMBOLS.get(character, character.upper())))
    stage.Key(App.KY_SHIFT, False)


def Click(stage, target, across=0.5, down=0.5):
    """On a widget, or on the text that has these words."""
    widget = stage.FindText(target) if isinstance(target, str) else target
    assert widget, 'nothing reads "%s"' % target
    stage.PointAt(widget, across, down)
    for pressed in (True, False):
        stage.Button(0, pressed)
        yield 1


def ReadLog(stage):
    """The lines of the mission log, which is closed again."""
    import MissionLib
    MissionLib.ShowMissionLog()
    yield 2
    lines = Texts(App.HXMissionLog_GetMissionLog())
    yield from Click(stage, 'Close')
    return lines


def ChooseGame(script='Lamplight.Lamplight'):
    """As the menu does. The game begins in the next tick."""
    event = App.RKStringEvent_Create()
    event.SetEventType(App.ET_NEW_GAME)
    event.SetDestination(App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_OPTIONS))
    event.SetString(script)
    App.g_kEventManager.AddEvent(event)


def StartGame(stage):
    """The campaign, up to the beginning of its first mission."""
    yield 2
    ChooseGame()
    yield App.Game_GetCurrentPlayer, 10.0


def StopScenes():
    """Ends the mission's scenes, and the timers that would begin others, so that only the story acts."""
    import MissionLib
    MissionLib.StopScenes()
    MissionLib.DeleteAllMissionTimers()
    App.TopWindow_GetTopWindow().AbortFade()
    App.TopWindow_GetTopWindow().AbortCutscene()


def Children(pane, *path):
    """Those of the pane, or of the one below it that the path of positions leads to."""
    for position in path:
        pane = App.RKPane_Cast(pane).GetNthChild(position)
    pane = App.RKPane_Cast(pane)
    return [pane.GetNthChild(i) for i in range(pane.GetNumChildren())] if pane else []


def Texts(widget):
    """All that can be read in it."""
    if not widget.IsCompletelyVisible():
        return []
    if text := App.RKParagraph_Cast(widget):
        string = App.RKString()
        text.GetString(string)
        return [string.GetCString()]
    pane = App.RKPane_Cast(widget)
    return [text for i in range(pane.GetTrueNumChildren() if pane else 0) for text in Texts(pane.GetTrueNthChild(i)) if text]
