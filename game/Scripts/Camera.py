"""The player's camera, and how each view uses it."""
import App

g_iCamera = App.NULL_ID


def MakePlayerCamera():
    global g_iCamera
    kCamera = App.CameraObjectClass_Create(0.0, 0.0, 0.0, 0.0, 0.0, 0.0, 1.0, "PlayerCamera")
    g_iCamera = kCamera.GetObjID()
    return g_iCamera


def ClearGlobals():
    global g_iCamera
    g_iCamera = App.NULL_ID


def PlayerCameraAsSpace():
    pass


def PlayerCameraAsCinematic():
    pass


def PlayerCameraAsViewscreen():
    pass


def PlayerCameraAsMap():
    pass


def DropAndWatch(sShip):
    pass
