"""The helm's menu: the course menu, the warp button, and orders for the engines.

A mission that goes on in another region calls SetMission. The player then sets the course and warps there."""
import App
import Camera
import PlayerOrders
import Steering
import UIHelpers
from Bridge import Officers, Refusals, StationMenu
from Tactical.Interface.TacticalControlWindow import Text

# The star systems and their regions. A course for the system itself leads to its first region.
SYSTEMS = {
    "Oriswell": ("Oriswell1", "Oriswell2"),
    "Quenchwater": ("Quenchwater1",),
}
ORDERS = (
    ("Intercept", App.ET_INPUT_INTERCEPT, None),
    ("Full Ahead", App.ET_INPUT_SET_IMPULSE, Steering.SPEED_STEPS),
    ("All Stop", App.ET_INPUT_SET_IMPULSE, 0),
)


def Create():
    kMenu = StationMenu.Create("Helm")
    PlayerOrders.Watch(App.ET_START_WARP_NOTIFY, __name__ + ".WarpBegins")
    kCourse = App.SortedRegionMenu_CreateW(Text("Set Course"))
    kWarp = App.HXWarpButton_CreateW(Text("Warp"))
    kWarp.AddPythonFuncHandlerForInstance(App.ET_WARP_BUTTON_PRESSED, __name__ + ".HandleWarp")
    kWarp.SetCourseMenu(kCourse)
    App.SortedRegionMenu_SetWarpButton(kWarp)
    kMenu.AddPythonFuncHandlerForInstance(App.ET_SET_COURSE, __name__ + ".HandleCourse")
    StationMenu.AddKeyButtons(kMenu, ORDERS, __name__ + ".HandleOrder")
    StationMenu.AddButton(kMenu, kWarp)
    kMenu.AddChild(kCourse)     # the last one, so that no button moves when it opens or closes

    for sSystem, tSets in SYSTEMS.items():
        kSystem = App.SortedRegionMenu_CreateW(Title(sSystem), Region(sSystem, tSets[0]))
        for sSet in tSets:
            kSystem.AddChild(App.SortedRegionMenu_CreateW(Title(sSet), Region(sSystem, sSet)))
        kCourse.AddChild(kSystem)


def Region(sSystem, sSet):
    return "Systems.%s.%s" % (sSystem, sSet)


def Title(sName):
    """A region's name begins with that of its system, which the menu shows already."""
    sTitle = UIHelpers.GetText("Systems", sName).GetCString().split(", ")[-1]
    return App.RKString(sTitle[:1].upper() + sTitle[1:])


def SetMission(sRegion, sMission):
    """A warp to the region (its module's name) loads that mission on the way; None takes that back."""
    for kEntry in FindEntries(App.SortedRegionMenu_GetRoot(), sRegion):
        kEntry.SetMissionName(sMission)


def FindEntries(kMenu, sRegion):
    lEntries = [App.SortedRegionMenu_Cast(kMenu.GetNthChild(i)) for i in range(kMenu.GetNumChildren() if kMenu else 0)]
    lFound = [k for k in lEntries if k and k.GetRegionName() == sRegion]
    return lFound + [k for kBelow in lEntries for k in FindEntries(kBelow, sRegion)]


# -- Handlers -----------------------------------------------------------------------------------------------------------------

def HandleOrder(kMenu, kEvent):
    """If her engines cannot obey, the key's handler has said so."""
    StationMenu.PassToKeys(kEvent)
    kPlayer = App.Game_GetCurrentPlayer()
    kEngines = kPlayer and kPlayer.GetImpulseEngineSubsystem()
    if kEvent.GetEventType() == App.ET_INPUT_SET_IMPULSE and kEngines and not Refusals.Find(kEngines):
        Officers.Say("Helm", "WheelSteady" if kEvent.GetInt() else "WheelStop")


def HandleWarp(kWarp, kEvent):
    kPlayer = App.Game_GetCurrentPlayer()
    kEngines = kPlayer and kPlayer.GetWarpEngineSubsystem()
    if not kEngines or kEngines.IsDisabled():
        App.g_kSoundManager.PlaySound("UIBeep")
        Refusals.Explain(Refusals.Find(kEngines))
    elif not kEngines.GetWarpSequence():
        Steering.CancelIntercept(kPlayer)
        Officers.Say("Helm", "WheelWarp")
    kWarp.CallNextHandler(kEvent)


def WarpBegins(kTop, kEvent):
    """The captain watches her leave."""
    kMenu = Officers.GetOpenMenu()
    if kMenu and Camera.IsPlayer(kEvent.GetDestination()) and kMenu.GetObjID() == Officers.FindMenu("Helm").GetObjID():
        Officers.Dismiss()


def HandleCourse(kMenu, kEvent):
    Officers.Say("Helm", "WheelAye")
    kMenu.CallNextHandler(kEvent)
