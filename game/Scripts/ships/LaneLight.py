"""A beacon whose lamp burns."""
from ships.Beacon import MODEL, LoadModel, PreLoadModel
