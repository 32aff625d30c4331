"""A mission that cannot be played."""
import Cargo


def PreLoadAssets(kMission):
    pass


def Initialize(kMission):
    raise RuntimeError("She runs aground.")


def Terminate(kMission):
    pass
