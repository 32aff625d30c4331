"""A single rock that a mission places by hand. It is built like a ship, but has only a hull and never moves."""
import App
from ships import HullModel

MODEL = "Asteroid"      # the program knows rocks by the beginning of this name
FILES = ("asteroid", "asteroid1", "asteroid2", "asteroid3")
LENGTH = 150.0
VOXELS = 20.0           # along that length. tools/voxels reads both lines
SIZE = LENGTH * HullModel.SCALE


def GetModel(iShape):
    """Returns the name of one of the models, which is loaded first if need be."""
    sFile = FILES[iShape % len(FILES)]
    sModel = sFile.capitalize()
    if not App.g_kLODModelManager.Contains(sModel):
        kModel = App.g_kLODModelManager.Create(sModel)
        kModel.AddLOD("data/Models/Misc/Asteroids/%s.NIF" % sFile, HullModel.LEAF_SIZE, HullModel.FARTHEST, LENGTH / 30.0,
                      LENGTH / VOXELS, HullModel.INNER_THRESHOLD, HullModel.OUTER_THRESHOLD, None, None, None)
        kModel.Load()
    return sModel


def LoadModel():
    GetModel(0)


def PreLoadModel():
    for iShape in range(len(FILES)):
        GetModel(iShape)
