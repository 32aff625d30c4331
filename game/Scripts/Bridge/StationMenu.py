"""What the menus of the stations are made of."""
import App
import Tactical.Interface.TacticalControlWindow as ControlWindow
import UIHelpers


def Create(sName):
    """An empty menu in a window of its own, hidden. Its name is the key of a text."""
    kMenu = App.HXTopLevelMenu_CreateW(ControlWindow.Text(sName))
    ControlWindow.AddStationMenu(kMenu, ControlWindow.Text(sName))
    return kMenu


def AddButton(kMenu, kButton):
    """Gives it the colours of a submenu's title."""
    kButton.SetUseUIHeight(0)
    kButton.SetNormalColor(App.globals.g_kHXMenu1NormalBase)
    kButton.SetHighlightedColor(App.globals.g_kHXMenu1HighlightedBase)
    kButton.SetSelectedColor(App.globals.g_kHXMenu1Selected)
    UIHelpers.DimWhenDisabled(kButton)
    kMenu.AddChild(kButton)


def AddKeyButtons(kMenu, tOrders, sHandler):
    """Buttons that give the same orders as keys. An order is the key of a text, an event type and the event's value. The
    menu's handler lets the officer answer, and calls PassToKeys."""
    for sText, eType, kValue in tOrders:
        AddButton(kMenu, App.HXButton_CreateW(ControlWindow.Text(sText), UIHelpers.CreateEvent(eType, kMenu, kValue)))
    for eType in sorted({tOrder[1] for tOrder in tOrders}):
        kMenu.AddPythonFuncHandlerForInstance(eType, sHandler)


def PassToKeys(kEvent):
    """The top window handles the events of the keys."""
    kTop = App.TopWindow_GetTopWindow()
    kEvent.SetDestination(kTop)
    kTop.ProcessEvent(kEvent)
