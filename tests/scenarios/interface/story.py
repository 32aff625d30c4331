"""A dialog is dragged over the screen's edge, asks and is answered; a console runs Python; the screen changes its size under
them, and another program shows the same interface again."""
import App

ANSWER = App.FIRST_RK_UI_MODULE_EVENT_TYPE + 2
root = App.globals.g_kRootWindow
answers = []


def Hear(dialog, event):
    answers.append('%d from %s' % (event.GetInt(), 'the dialog' if event.GetSource().GetObjID() == dialog.GetObjID() else 'somebody'))


def TakeAnswers():
    taken = list(answers)
    answers.clear()
    return taken or 'nothing'


def MakeDialog(left=0.3, top=0.3):
    dialog = App.RKDialogWindow_CreateFromTheme(
        0.4, 0.3, 'Keep this course?', App.RKDialogWindow.DFT_YESNOCANCEL | App.RKDialogWindow.DFT_DRAGGABLE, None)
    dialog.AddPythonFuncHandlerForInstance(ANSWER, 'story.Hear')
    root.PrependChild(dialog, left, top)
    return dialog


def Corner(element):
    """Where its upper left corner is on the screen, in pixels."""
    left = top = 0
    while element:
        left, top, element = left + element.GetLeft(), top + element.GetTop(), element.GetParent()
    return round(left * 1024), round(top * 768)


class Pointer:
    """Knows where the mouse points to, in parts of the screen; 640 x 480 counts cross it."""
    def __init__(self, stage):
        self.stage, self.x, self.y = stage, 0.5, 0.5

    def Move(self, x, y):
        right, down = round((x - self.x) * 640), round((y - self.y) * 480)
        self.stage.MoveMouse(right, down)
        self.x, self.y = self.x + right / 640, self.y + down / 480


def Drag(stage, pointer):
    dialog = MakeDialog()
    yield 2
    steps = []
    stage.Button(0)
    for i in range(4):
        pointer.Move(pointer.x + 0.1, pointer.y + 0.1)
        yield 2
        steps.append((Corner(dialog), stage.TakePicture()))
    stage.Button(0, False)
    yield 1
    root.DeleteChild(dialog)
    for corner, picture in steps:
        placed = MakeDialog(corner[0] / 1024, corner[1] / 768)
        yield 2
        stage.Log('dragged to', corner, 'pixels that differ from a dialog placed there:',
                  picture.CountDifferences(stage.TakePicture()))
        root.DeleteChild(placed)

    dialog = MakeDialog()
    pointer.Move(dialog.GetLeft() + 0.02, dialog.GetTop() + 0.01)
    stage.Button(0)
    pointer.Move(pointer.x + 0.1, pointer.y)
    stage.Button(0, False)
    yield 2
    stage.Log('taken by its title, to', Corner(dialog))
    root.DeleteChild(dialog)


def Answer(stage, pointer):
    dialog = MakeDialog()
    no = App.RKPane_Cast(dialog.GetFirstChild()).GetNthChild(1)
    left, top = Corner(no)
    x, y = left / 1024 + no.GetWidth() / 2, top / 768 + no.GetHeight() / 2
    for name, away in (('beside it', 0.2), ('on it', 0)):
        pointer.Move(x, y)
        yield 1
        stage.Button(0)
        yield 2
        stage.Expect(stage.TakePicture().Cut((left - 5, top - 5, left + 70, top + 35)), 'pressed')
        pointer.Move(x, y - away)
        stage.Button(0, False)
        yield 2
        stage.Log('pressed "No" and let go', name + ':', TakeAnswers())
    root.DeleteChild(dialog)

    dialog = MakeDialog()
    stage.Key(App.KY_RETURN)
    yield 1
    stage.Key(App.KY_RETURN, False)
    yield 2
    stage.Log('Enter:', TakeAnswers())
    root.DeleteChild(dialog)


def ChangePointers(stage, pointer):
    """Each lies on the mouse with its own point, and stays as large as it was drawn."""
    def LogPoint(name, part):
        icon = root.GetMouseCursor()
        stage.Log(name, round((icon.GetLeft() + part * icon.GetWidth()) * 1024), round((icon.GetTop() + part * icon.GetHeight()) * 768),
                  'of size', round(icon.GetWidth() * 1024))

    pointer.Move(0.25, 0.25)
    yield 1
    root.SetMouseCursor('Cursors', 0, App.RKRootPane.MCPP_VERTICAL_TOP | App.RKRootPane.MCPP_HORIZONTAL_LEFT)
    LogPoint('tip', 0)
    root.PushCursor('Cursors', 10, App.RKRootPane.MCPP_VERTICAL_CENTER | App.RKRootPane.MCPP_HORIZONTAL_CENTER, 2)
    LogPoint('middle', 0.5)
    pointer.Move(0.5, 0.25)
    yield 1
    LogPoint('moved', 0.5)
    root.PopCursor()
    LogPoint('tip again', 0)


KEYS = {'(': App.KY_9, ')': App.KY_0, '*': App.KY_8, ' ': App.KY_SPACE, '\r': App.KY_RETURN}


def Type(stage, text):
    for character in text:
        key = KEYS.get(character) or getattr(App, 'KY_' + character.upper())
        modifiers = (App.KY_SHIFT,) if character in '()*' else ()
        for code, down in [(k, True) for k in (*modifiers, key)] + [(k, False) for k in (key, *modifiers)]:
            stage.Key(code, down)
            yield 1


def UseConsole(stage, pointer):
    pane = App.RKPane_Create(0.5, 0.4)
    root.PrependChild(pane, 0.25, 0.3)
    console = App.RKConsole()
    pane.AddChild(console)

    def GetLines():
        return [App.RKParagraph_Cast(console.GetNthChild(i)).GetCString() for i in range(console.GetNumChildren())]

    yield from Type(stage, 'print(6*7)\rprint(6*7)\r')
    stage.Log('console:', GetLines())
    yield from Type(stage, 'exit()\r')
    stage.Log('after exit():', GetLines()[7:])
    left, top = Corner(console.GetFirstChild())
    pointer.Move((left + 10) / 1024, (top + 5) / 768)
    stage.Button(0)
    yield 1
    stage.Button(0, False)
    yield from Type(stage, 'on')
    stage.Log('typed after a click on an old line:', GetLines()[0], GetLines()[-1])

    button = App.RKTextButton_Create('A button as wide as its text', 'FrameButton')
    root.PrependChild(button, 0.1, 0.1)
    console.SetConsoleFont('Tahoma', 14)
    stage.ChangeScreen(640, 480)
    yield 1
    stage.Log('after the screen has shrunk:', [f for o in (console, button) for f in stage.FindInterfaceFaults(o) if 'overlaps' in f or 'button' in f])
    stage.ChangeScreen(1024, 768)
    root.DeleteChild(button)
    root.DeleteChild(pane)


def KeepIconInFront(stage):
    """A white icon on a dark plate."""
    pane, black = App.RKPane_Create(0.1, 0.1), App.NiColorA()
    black.a = 1.0
    pane.SetBatchChildPolys()
    for icon in (App.RKIcon_Create('PanelIcons', 20), App.RKIcon_Create('VEXIL_1024', 201, black)):
        icon.Resize(0.1, 0.1)
        pane.AddChild(icon)
    root.PrependChild(pane, 0.45, 0.45)
    colors = []
    for width, height in ((800, 600), (1024, 768)):
        stage.ChangeScreen(width, height)
        yield 1
        colors.append(stage.TakePicture().GetPixel(width // 2, height // 2))
    stage.Log('an icon on a plate, after changes of the screen:', colors)
    root.DeleteChild(pane)


def ChangeScreen(stage):
    App.g_kUIThemeManager.GetCurrentTheme().SetDialogFrameName('FrameWindow')    # one sheet serves all screen sizes
    dialog = MakeDialog()
    yield 2
    pictures, corners = [], []
    for width, height in ((1024, 768), (800, 600), (1024, 768)):
        stage.ChangeScreen(width, height)
        yield 2
        pictures.append(stage.TakePicture())
        right, bottom = round(dialog.GetRight() * width), round(dialog.GetBottom() * height)
        corners.append(pictures[-1].Cut((right - 20, bottom - 20, right, bottom)))
    stage.Log("at 800 x 600, pixels that differ in the frame's corner:", corners[0].CountDifferences(corners[1]))
    stage.Log('there and back, pixels that differ:', pictures[0].CountDifferences(pictures[2], 0))

    stage.Keep(pictures[2], 'saved')
    yield stage.SaveGame('interface.sav')
    root.DeleteChild(dialog)


def Clear():
    """Only the interface of the scene, no pointer before it and no sky behind."""
    App.g_kSetManager.DeleteAllSets()
    root.KillChildren()
    root.SetCursorVisible(0)


def play(stage):
    Clear()
    pointer = Pointer(stage)
    yield from Drag(stage, pointer)
    yield from Answer(stage, pointer)
    yield from ChangePointers(stage, pointer)
    yield from UseConsole(stage, pointer)
    yield from KeepIconInFront(stage)
    yield from ChangeScreen(stage)


def again(stage):
    """Another program that gets the interface out of a file."""
    Clear()
    yield 2
    objects = stage.CountObjects()
    yield stage.LoadGame('interface.sav')
    yield 2
    stage.Log('pixels that differ:', stage.TakePicture().CountDifferences(stage.GetKept('saved')))
    root.DeleteChild(root.GetFirstChild())
    stage.Log('objects left of the dialog:', stage.CountObjects() - objects)


def direct(director):
    for part in ('play', 'again'):
        program = director.Start(part)
        yield program.HasEnded, 60.0
