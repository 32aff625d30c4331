"""The menus of the crew, and the boxes of their tooltips."""
import App
import UIHelpers
from Bridge import CallMenu, CommanderMenu, EngineerMenuHandlers, HelmMenu, ScienceMenu, TacticalMenu

TOOLTIP_WIDTH, TOOLTIP_HEIGHT = 0.26, 0.115


def Initialize(kWindow):
    for kStation in (HelmMenu, TacticalMenu, CommanderMenu, ScienceMenu, EngineerMenuHandlers, CallMenu):
        kStation.Create()


def CreateCharacterTooltipBox(kCharacter):
    """A window with the character's name as its title. The program puts the status texts in."""
    kName = UIHelpers.GetText("Names", kCharacter.GetCharacterName())
    kBox = App.HXStylizedWindow_CreateW("StylizedWindow", "NoMinimize", kName)
    kBox.SetNoFocus()
    kBox.SetNotVisible(0)
    UIFixTooltipBox(kBox)
    return kBox


def UIFixTooltipBox(kPane):
    kBox = App.HXStylizedWindow_Cast(kPane)
    kBox.SetFixedSize(TOOLTIP_WIDTH, TOOLTIP_HEIGHT)
    kBox.InteriorChangedSize(1)
