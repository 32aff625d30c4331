"""What the engineer's menu does."""


def ConfigureForShip(kPlayer):
    pass
