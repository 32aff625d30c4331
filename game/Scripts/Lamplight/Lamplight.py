"""The campaign: a watch on the Candlewether, who keeps the lane lights burning."""


def PreLoadAssets(kGame):
    pass


def Initialize(kGame):
    kGame.LoadEpisode("Lamplight.Episode1.Episode1")


def Terminate(kGame):
    pass
