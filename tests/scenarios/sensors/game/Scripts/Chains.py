"""Called by PlayerWeapons.cpp."""
import App


def OutliveShip(kSystem):
    kChain = kSystem.GetFiringChain(0)
    App.delete_FiringChain(kChain)      # It belongs to the system, so this does nothing.
    sName = kChain.GetName()
    App.delete_ShipClass(kSystem.GetParentShip())
    try:
        return kChain.GetName()
    except TypeError as kError:
        return "the chain %s after its ship has died: %s" % (sName, kError)
