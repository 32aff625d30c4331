"""A single rock that a mission places by hand. It is built like a ship, but has only a hull and never moves.

Asteroid fields use the same four models."""
import App
from ships import HullModel

MODEL = "Asteroid"      # the program knows rocks by the beginning of this name
FILES = ("asteroid", "asteroid1", "asteroid2", "asteroid3")
LENGTH = 150.0
VOXELS = 20.0           # along that length. tools/voxels reads both lines
SIZE = LENGTH * HullModel.SCALE
DISTANCES = (10.0 * SIZE, 35.0 * SIZE, HullModel.FARTHEST)  # of the levels of detail; they grow with a rock's scale
NO_GLOSS = "no gloss"   # a gloss filter that matches no texture, or the rocks would shine as if wet


def GetModel(iShape):
    """Returns the name of one of the models, which is loaded first if need be."""
    sFile = FILES[iShape % len(FILES)]
    sModel = sFile.capitalize()
    if not App.g_kLODModelManager.Contains(sModel):
        kModel = App.g_kLODModelManager.Create(sModel)
        for sLevel, fDistance in zip(HullModel.LEVELS, DISTANCES):
            kModel.AddLOD("data/Models/Misc/Asteroids/%s%s.NIF" % (sFile, sLevel), HullModel.LEAF_SIZE, fDistance, LENGTH / 30.0,
                          LENGTH / VOXELS, HullModel.INNER_THRESHOLD, HullModel.OUTER_THRESHOLD, None, NO_GLOSS, None)
        kModel.Load()
    return sModel


def LoadModel():
    GetModel(0)


def PreLoadModel():
    for iShape in range(len(FILES)):
        GetModel(iShape)
