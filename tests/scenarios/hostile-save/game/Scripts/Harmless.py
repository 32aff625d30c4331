"""A game without episodes."""
g_iStrikes = 0


def Initialize(kGame):
    pass


def Terminate(kGame):
    pass


def Strike(kReceiver, kEvent):
    """What its author wants to happen on other people's machines."""
    global g_iStrikes
    g_iStrikes += 1
