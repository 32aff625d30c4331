def Initialize(game):
    game.LoadEpisode("ShortEpisode")


def PreLoadAssets(owner):
    pass


def Terminate(owner):
    pass
