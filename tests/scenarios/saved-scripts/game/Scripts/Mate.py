"""Can only be imported before `Berth`, which imports it in turn."""
import Berth


class Mate(Berth.Sleeper):
    pass
