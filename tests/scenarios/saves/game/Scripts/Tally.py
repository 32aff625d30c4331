"""Counts the torpedoes that hit a ship."""
g_iTorpedoHits = 0


def Count(kShip, kEvent):
    global g_iTorpedoHits
    g_iTorpedoHits += kEvent.GetWeaponType() == kEvent.TORPEDO
    kShip.CallNextHandler(kEvent)
