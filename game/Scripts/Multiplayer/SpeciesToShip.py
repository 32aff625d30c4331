"""The net types of ships: the numbers by which machines tell each other a ship's class."""
import loadspacehelper

CLASSES = ("Lampwright", "Snuffer", "Chandler", "Taper", "Lighthall", "Beacon")     # from net type 1 on


def GetNetType(sClass):
    """0 for a class that is not listed, whose ships stay on their own machine."""
    return CLASSES.index(sClass) + 1 if sClass in CLASSES else 0


def InitObject(kShip, iNetType):
    """Builds the copy of another machine's ship. -1 refuses it."""
    if not 1 <= iNetType <= len(CLASSES):
        return -1
    kClass = loadspacehelper.ClassModule(CLASSES[iNetType - 1])
    kClass.LoadModel()
    kShip.SetupModel(kClass.MODEL)
    loadspacehelper.Equip(kShip, CLASSES[iNetType - 1])
    return 0
