def PreLoadAssets(kEpisode):
    pass


def Initialize(kEpisode):
    kEpisode.LoadMission("Patrol.Mission")


def Terminate(kEpisode):
    pass
