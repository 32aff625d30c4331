"""Builds the bridge: the room, its view screen, the captain's eye and the crew. One unit is 2.5 cm."""
import App
import Bridge.CaptainsEye
import Bridge.Characters.Crew
import Bridge.Officers
import Bridge.Remarks
import ships.Hardpoints.LampwrightBridge

SET = "bridge"
SOUNDS = ("Bridge Hit", "Alert Bell")


def GetSet():
    return App.BridgeSet_Cast(App.g_kSetManager.GetSet(SET))


def GetRoom():
    kSet = GetSet()
    return kSet and App.BridgeObjectClass_GetObject(kSet, "bridge")


def GetViewScreen():
    kSet = GetSet()
    return kSet and kSet.GetViewScreen()


def Load(sModel):
    """For a game's Initialize. The bridge then stays from mission to mission."""
    if GetSet() and GetSet().IsSameConfig(sModel):
        return
    Terminate()
    kSet = BuildRoom(sModel)
    Bridge.Characters.Crew.CreateAll(kSet)
    Bridge.Officers.TakeStations()
    for sSound in SOUNDS:
        App.Game_GetCurrentGame().LoadSound("data/Sounds/%s.wav" % sSound, sSound, 0)


def BuildRoom(sModel):
    """The set with everything but the crew. The screen is off until a mission starts."""
    kSet = App.BridgeSet_Create()
    kSet.SetConfig(sModel)
    App.g_kSetManager.AddSet(kSet, SET)

    kRoom = App.BridgeObjectClass_Create("data/Models/Bridge/%s.NIF" % sModel)
    kSet.AddObjectToSet(kRoom, "bridge")
    for kEmitter in ships.Hardpoints.LampwrightBridge.Properties:
        kRoom.GetPropertySet().AddToSet("Scene Root", kEmitter)

    kSet.SetViewScreen(App.ViewScreenObject_Create("data/Models/Bridge/Viewscreen.NIF"), "viewscreen")
    ResetScreenTextures(kSet.GetViewScreen())

    Bridge.CaptainsEye.Create(kSet)
    return kSet


def ResetScreenTextures(kScreen):
    kScreen.SetOffTexture("data/Textures/Bridge/ScreenOff.tga")
    kScreen.SetStaticTextureIconGroup("ViewStatic")
    kScreen.SetStaticIsOn(0)


# -- Called by the program ----------------------------------------------------------------------------------------------------

def ConfigureForShip(kSet, kPlayer):
    """Ships are built at red alert, but a new command begins with a quiet watch."""
    kPlayer.SetAlertLevel(kPlayer.GREEN_ALERT)
    if kRoom := GetRoom():
        kRoom.GoToGreenAllert()
    Bridge.Remarks.ConfigureForShip(kSet, kPlayer)


def Terminate():
    App.g_kSetManager.DeleteSet(SET)
