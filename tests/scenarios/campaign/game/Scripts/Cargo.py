"""Goes down with the Wrecked."""


def Weigh():
    return 1
