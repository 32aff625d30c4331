"""The sounds of buttons, menus and pointers. They are there from the program's start to its end."""
import App

GROUP = "Interface"
SOUNDS = (
    "UIButtonClicked", "UIBeep", "UIMenuOpened", "UIMenuClosed", "UIScrolling", "UINumericBarClick", "UITextEntryClick",
    "UIMinimize", "UIUnminimize", "UICrosshair", "UIQuit", "ViewOff",
)


def LoadSounds():
    for sName in SOUNDS:
        kSound = App.RKSound_Create("data/Sounds/%s.wav" % sName, sName, 0)
        # They are heard in a pause too, and have a volume of their own.
        kSound.SetSFX(0)
        kSound.SetInterface(1)
        kSound.SetGroup(GROUP)
        kSound.SetLooping(sName == "UIScrolling")


def UnloadSounds():
    App.g_kSoundManager.DeleteAllSoundsInGroup(GROUP)
