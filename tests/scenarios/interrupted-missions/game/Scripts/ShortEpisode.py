def Initialize(episode):
    episode.LoadMission("Forwarding")


def PreLoadAssets(owner):
    pass


def Terminate(owner):
    pass
