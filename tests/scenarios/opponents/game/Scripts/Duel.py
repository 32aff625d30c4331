"""A game of one episode with one mission."""


def PreLoadAssets(kGame):
    pass


def Initialize(kGame):
    kGame.LoadEpisode("DuelEpisode")


def Terminate(kGame):
    pass
