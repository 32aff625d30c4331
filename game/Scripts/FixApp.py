"""What the module App gets besides the program's own names."""


def FixApp():
    pass
