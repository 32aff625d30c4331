"""How icon groups and fonts are filled from their sheets, the images and measures that the build makes of game/source.

The program calls a loader with nothing or None when a group is first wanted, and with the group when all art is to be read
anew.
"""
import importlib

import App


def Fill(kGroup, sSheet, bSmaller=0):
    """Cuts all icons out of a sheet. bSmaller: they are also shown smaller than they were drawn."""
    kSheet = importlib.import_module("Icons.Sheets." + sSheet)
    iTexture = kGroup.LoadIconTexture("data/Textures/Icons/%s.png" % sSheet, bSmaller)
    for iNumber, fLeft, fTop, fWidth, fHeight in kSheet.icons:
        kGroup.SetIconLocation(iNumber, iTexture, fLeft, fTop, fWidth, fHeight)
    return kSheet


def IconLoader(sName, bSmaller=0, sSheet=None):
    """A loader for a group. Without another name its sheet has the same."""
    def Load(kGroup=None):
        kIcons = kGroup or App.g_kIconManager.CreateIconGroup(sName)
        Fill(kIcons, sSheet or sName, bSmaller)
        if not kGroup:
            App.g_kIconManager.AddIconGroup(kIcons)
    return Load


def ScreenIconLoader(sName, bSmaller=0):
    """A loader for a group that has one sheet for each width of the panels, and takes that of the present ones."""
    def Load(kGroup=None):
        sPanels = App.GraphicsModeInfo_GetCurrentMode().GetVexilString()    # their name ends with the width
        IconLoader(sName, bSmaller, sName + sPanels[sPanels.rindex("_"):])(kGroup)
    return Load


def FontLoader(sName, iSize, iDrawnSize=None):
    """A loader for a font. Without another size it has the one at which it was drawn."""
    def Load(kGroup=None):
        kFont = kGroup or App.g_kFontManager.CreateFontGroup(sName, iSize)
        kSheet = Fill(kFont, "%s%d" % (sName, iDrawnSize or iSize))
        kFont.SetSpaceWidth(kSheet.space)
        kFont.SetTabWidth(kSheet.tab)
        if not kGroup:
            App.g_kFontManager.AddFontGroup(kFont)
    return Load
