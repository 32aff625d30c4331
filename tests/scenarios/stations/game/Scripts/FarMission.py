"""A mission that only counts how often it was started."""
import App


def PreLoadAssets(kMission):
    pass


def Initialize(kMission):
    App.g_kVarManager.SetFloatVariable('global', 'starts', App.g_kVarManager.GetFloatVariable('global', 'starts') + 1.0)


def Terminate(kMission):
    pass
