"""A game of one episode with one mission."""


def PreLoadAssets(kGame):
    pass


def Initialize(kGame):
    kGame.LoadEpisode("Skirmish.Episode")


def Terminate(kGame):
    pass
