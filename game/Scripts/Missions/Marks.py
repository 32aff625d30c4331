"""Marks the objects that a goal is about."""
import App
from Missions.Running import GetLine

g_dMarked = {}      # their usual names, by their own


def Mark(*tObjects):
    """Wherever their names are shown, in the list of targets and on the map too, they now say that a goal is there."""
    for sObject in tObjects:
        kObject = App.ObjectClass_GetObject(None, sObject)
        if kObject and sObject not in g_dMarked:
            g_dMarked[sObject] = kObject.GetDisplayName().GetCString()
            kObject.SetDisplayName(GetLine("Goal") % g_dMarked[sObject])


def ShowClock(sObject, fSeconds):
    """Puts so much time behind the name of a marked object."""
    kObject = App.ObjectClass_GetObject(None, sObject)
    if kObject and sObject in g_dMarked:
        kObject.SetDisplayName("%s %d:%02d" % (GetLine("Goal") % g_dMarked[sObject], *divmod(int(fSeconds), 60)))


def GetUsualName(kObject):
    """Without its mark, for where there is little room."""
    return g_dMarked.get(kObject.GetName()) or kObject.GetDisplayName().GetCString()


def GetMarked():
    """Their names, in the order in which they were marked."""
    return list(g_dMarked)


def IsMarked(kObject):
    return kObject.GetName() in g_dMarked


def Unmark(*tObjects):
    for sObject in tObjects:
        sName = g_dMarked.pop(sObject, None)
        kObject = App.ObjectClass_GetObject(None, sObject)
        if kObject and sName:
            kObject.SetDisplayName(sName)


def UnmarkAll():
    Unmark(*g_dMarked)
