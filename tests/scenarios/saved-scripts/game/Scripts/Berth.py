import Mate


class Sleeper:
    pass
