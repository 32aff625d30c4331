"""What the module App gets besides the program's own names."""


def FixApp():
    """The game needs no additions. A modification can make its own here, before any other script runs."""
