def PreLoadAssets(kEpisode):
    pass


def Initialize(kEpisode):
    kEpisode.LoadMission("Skirmish.Mission")


def Terminate(kEpisode):
    pass
