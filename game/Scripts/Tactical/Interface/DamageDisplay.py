"""The marks of damaged subsystems. The program creates and places them."""
import App


def ResizeUI(kDamage):
    """It covers the shields display, so that both have the silhouette in their middle."""
    kPanel = App.ShipDisplay_Cast(kDamage.GetConceptualParent())
    if kShields := kPanel and kPanel.GetShieldsDisplay():
        kDamage.Resize(kShields.GetWidth(), kShields.GetHeight(), 0)
