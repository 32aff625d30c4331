def PreLoadAssets(kEpisode):
    pass


def Initialize(kEpisode):
    kEpisode.LoadMission("DuelMission")


def Terminate(kEpisode):
    pass
