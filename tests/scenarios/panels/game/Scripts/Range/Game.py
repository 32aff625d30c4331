"""A game without a story: the Candlewether alone in a region."""


def PreLoadAssets(kGame):
    pass


def Initialize(kGame):
    kGame.LoadEpisode("Range.Episode")


Terminate = PreLoadAssets
