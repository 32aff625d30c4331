"""A game without episodes: it only gives the story a player."""


def Initialize(kGame):
    pass


def Terminate(kGame):
    pass
