"""Prepares the opponents' minds."""


def GameInit():
    pass
