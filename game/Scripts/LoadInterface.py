"""The sounds of buttons, menus and pointers. They are there from the program's start to its end."""
import App

GROUP = 'Interface'
SOUNDS = (
    'UIButtonClicked', 'UIBeep', 'UIMenuOpened', 'UIMenuClosed', 'UIScrolling', 'UINumericBarClick', 'UITextEntryClick',
    'UIMinimize', 'UIUnminimize', 'UICrosshair', 'UIQuit', 'ViewOff',
)


def LoadSounds():
    for name in SOUNDS:
        sound = App.RKSound_Create('data/Sounds/%s.wav' % name, name, 0)
        # They are heard in a pause too, and have a volume of their own.
        sound.SetSFX(0)
        sound.SetInterface(1)
        sound.SetGroup(GROUP)
        sound.SetLooping(name == 'UIScrolling')


def UnloadSounds():
    App.g_kSoundManager.DeleteAllSoundsInGroup(GROUP)
