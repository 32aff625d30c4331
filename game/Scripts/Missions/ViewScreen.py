"""The view screen of the bridge."""
import LoadBridge
from Missions import Calls


def IsViewscreenOn():
    kScreen = LoadBridge.GetViewScreen()
    return bool(kScreen and kScreen.IsOn())


def SetViewscreenOn():
    """After a load. The screen knows its camera, but neither its textures nor its static."""
    if kScreen := LoadBridge.GetViewScreen():
        LoadBridge.ResetScreenTextures(kScreen)
        Calls.ShowStatic(kScreen)
        kScreen.SetIsOn(1)


def ResetViewscreen():
    """Takes the static away. A screen that is on goes back to the view of space."""
    if kScreen := LoadBridge.GetViewScreen():
        LoadBridge.ResetScreenTextures(kScreen)
        if kScreen.IsOn():
            kScreen.LookTowardsSpace()
