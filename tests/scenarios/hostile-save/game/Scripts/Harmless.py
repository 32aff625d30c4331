"""A game without episodes."""


def Initialize(kGame):
    pass


def Terminate(kGame):
    pass
