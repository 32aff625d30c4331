"""A panel with one widget of each kind, which notes the events that they send."""
import App
import UIHelpers

PRESSED, DIMMED = App.VeldanModule_GetNextEventType(), App.VeldanModule_GetNextEventType()

g_iWindow = App.NULL_ID
g_lEvents = []
g_fCharge = 30.0


def Build():
    global g_iWindow
    kWindow = App.HXStylizedWindow_Create("StylizedWindow", "NormalStyle", "Lamp room", 0.0, 0.0, None, 1, 0.3, 0.4)
    g_iWindow = kWindow.GetObjID()
    kWindow.AddPythonFuncHandlerForInstance(PRESSED, __name__ + ".Pressed")
    kWindow.AddPythonFuncHandlerForInstance(DIMMED, __name__ + ".Dimmed")
    kList = App.HXSubPane_Create()
    kWindow.AddChild(kList)

    kLamps, kBow = App.HXMenu_Create("Lamps"), App.HXMenu_Create("Bow")
    kList.AddChild(kLamps)
    kLamps.AddChild(kBow)
    App.HXSubPane_Cast(kBow.GetSubPane()).SetRadioGroup(1)
    for sName in ("Low", "Half", "Full"):
        kButton = CreateButton(sName)
        kButton.SetChoosable(1)
        kButton.SetAutoChoose(1)
        kBow.AddChild(kButton)
    kList.AddChild(App.HXToggle_Create("Glow:", 0, "On", CreateEvent("On"), "Off", CreateEvent("Off")))
    kList.AddChild(UIHelpers.CreateSlider(App.RKString("Flame"), UIHelpers.CreateEvent(DIMMED, kWindow, 0.0),
                                          kWindow.GetMaximumInteriorWidth(), 0.5))
    for i in range(40):
        kList.AddChild(CreateButton("Lamp %d" % (i + 1)))

    kGauge = App.HXFillGauge_Create()
    kGauge.SetPythonMethods(__name__, "GetCharge", "GetCapacity", "IsLow")
    kGauge.SetFillColor(App.globals.g_kSubsystemFillColor)
    kGauge.SetEmptyColor(App.globals.g_kSubsystemEmptyColor)
    kGauge.SetAlternateColor(App.globals.g_kSubsystemDisabledColor)
    kGauge.Resize(0.25, 0.03)

    kTop = App.TopWindow_GetTopWindow()
    kTop.PrependChild(kGauge, 0.5, 0.1)
    kTop.PrependChild(kWindow, 0.1, 0.1)
    kTop.SetFocus(kWindow)


def GetWindow():
    return App.HXStylizedWindow_Cast(App.RKObject_GetRKObjectPtr(g_iWindow))


def CreateEvent(sName):
    return UIHelpers.CreateEvent(PRESSED, GetWindow(), sName)


def CreateButton(sName):
    return App.HXButton_Create(sName, CreateEvent(sName))


def Pressed(kWindow, kEvent):
    g_lEvents.append(kEvent.GetCString())


def Dimmed(kWindow, kEvent):
    g_lEvents.append(round(kEvent.GetFloat(), 2))


def Turned(kTop, kEvent):
    g_lEvents.append("the ship turns")


def GetCharge(kObject):
    return g_fCharge


def GetCapacity(kObject):
    return 120.0


def IsLow(kObject):
    return g_fCharge < 20.0


class BrokenStyle:
    def __getattr__(self, sName):
        raise RuntimeError("this style is broken")
