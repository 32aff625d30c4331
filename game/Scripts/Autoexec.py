"""Runs first of all content, and stays: what must outlive a mission is imported here."""
import App
import FontsAndIcons
import Systems.Oriswell.Oriswell1


def ShowSky():
    """The sky of Oriswell behind the menu, until a mission shows its own."""
    kRegion = Systems.Oriswell.Oriswell1
    kRegion.Initialize()
    kRegion.GetSet().CreateCamera(0, 0, 0, 2.4, 0, 0, 1, "Menu Camera")
    App.g_kSetManager.MakeRenderedSet(kRegion.GetSetName())


ShowSky()
