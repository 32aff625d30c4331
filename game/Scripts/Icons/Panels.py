"""The loaders of what the game's panels are made of."""
from Icons.Loading import IconLoader, ScreenIconLoader

VEXIL_640, VEXIL_800, VEXIL_1024, VEXIL_1280, VEXIL_1600 = (
    IconLoader("VEXIL_%d" % iWidth, 0, "Vexil_%d" % iWidth) for iWidth in (640, 800, 1024, 1280, 1600))
Title_640, Title_800, Title_1024, Title_1280, Title_1600 = (
    IconLoader("Title_%d" % iWidth) for iWidth in (640, 800, 1024, 1280, 1600))
Console = IconLoader("Console", 1)
PanelIcons, DamageIcons = ScreenIconLoader("PanelIcons"), ScreenIconLoader("DamageIcons")
ShipIcons = ScreenIconLoader("ShipIcons", 1)
ReticleTextures, TargetArrow = ScreenIconLoader("ReticleTextures"), ScreenIconLoader("TargetArrow")
