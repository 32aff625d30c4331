"""An episode that starts FarMission."""


def PreLoadAssets(kEpisode):
    pass


def Initialize(kEpisode):
    kEpisode.LoadMission('FarMission')


def Terminate(kEpisode):
    pass
