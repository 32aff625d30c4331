"""The level-of-detail models of the hulls that tools/models builds."""
import App

LEVELS = ("", "Mid", "Far")     # what the file names end with, the finest first
SCALE = 0.01                    # world units in one unit of a model file
LEAF_SIZE = 8
FARTHEST = 100000.0             # nothing is drawn beyond this distance
# Of each level, along the longest side, for cutting damage into large triangles. A part is some two pixels long when the
# ship is as near as the level is ever shown.
SUBDIVISIONS = (60.0, 60.0, 20.0)
VOXELS = 43.0                   # along the longest side. tools/voxels reads this line and each ship's LENGTH
INNER_THRESHOLD, OUTER_THRESHOLD = 15.0, 30.0   # the damage at which the skin burns, and at which it opens


def Define(sName, fLength):
    """Returns the new model, or None when it is defined already. fLength is the hull's longest side in its model file.

    The end of a game and every load empty the manager, so only the manager can tell whether a model is defined."""
    if App.g_kLODModelManager.Contains(sName):
        return None
    kModel = App.g_kLODModelManager.Create(sName)
    tDistances = (6.25 * fLength * SCALE, 25.0 * fLength * SCALE, FARTHEST)
    for sLevel, fDistance, fParts in zip(LEVELS, tDistances, SUBDIVISIONS):
        kModel.AddLOD("data/Models/Ships/%s/%s%s.NIF" % (sName, sName, sLevel), LEAF_SIZE, fDistance,
                      fLength / fParts, fLength / VOXELS, INNER_THRESHOLD, OUTER_THRESHOLD, "_glow", None, "_gloss")
        sTexture = sName + sLevel + "_glow.tga"     # its alpha marks windows and engines
        kModel.AddGlowPassTexture(sTexture, "data/Models/Ships/%s/%s" % (sName, sTexture))
    return kModel


def Load(sName, fLength):
    kModel = Define(sName, fLength)
    if kModel:
        kModel.Load()


def PreLoad(sName, fLength):
    """Queues the files, which are then read in slices before the mission starts."""
    kModel = Define(sName, fLength)
    if kModel:
        kModel.LoadIncremental()
