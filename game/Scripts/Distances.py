"""How far objects are from each other, in world units."""


def GetDistance(kFrom, kTo):
    """Between their centres. Both must be in the same set."""
    kOffset = kTo.GetWorldLocation()
    kOffset.Subtract(kFrom.GetWorldLocation())
    return kOffset.Length()
