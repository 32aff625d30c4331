def PreLoadAssets(kEpisode):
    pass


def Initialize(kEpisode):
    kEpisode.LoadMission("Range.Mission")


Terminate = PreLoadAssets
