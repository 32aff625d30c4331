"""Tells the program where icons and fonts are loaded from, and which frames windows have.

It is imported at the start, and again when a saved game could not be loaded.
"""
import App

# The first one is the default font.
for iSize in (9, 11, 14, 18, 22, 5):
    App.g_kFontManager.RegisterFont("Wheelhouse", iSize, "Icons.Fonts", "Wheelhouse%d" % iSize)
App.g_kFontManager.RegisterFont("Tahoma", 14, "Icons.Fonts", "Tahoma14")
for iSize in (15, 30):
    App.g_kFontManager.RegisterFont("Crillee", iSize, "Icons.Fonts", "Crillee%d" % iSize)

for sGroup in ("FrameWindow", "FrameDialog", "FrameButton"):
    App.g_kIconManager.RegisterIconGroup(sGroup, "Icons.Frames", sGroup)
App.g_kIconManager.RegisterIconGroup("Cursors", "Icons.Cursors", "Cursors")
App.g_kIconManager.RegisterIconGroup("EffectTextures", "Icons.Effects", "EffectTextures")
for sGroup in ("DamageTextures", "System", "ViewStatic", "WarpFlashTextures"):
    App.g_kIconManager.RegisterIconGroup(sGroup, "Icons.Flipbooks", sGroup)
for sGroup in ("Console", "DamageIcons", "PanelIcons", "ShipIcons", "ReticleTextures", "TargetArrow"):
    App.g_kIconManager.RegisterIconGroup(sGroup, "Icons.Panels", sGroup)
for iWidth in (640, 800, 1024, 1280, 1600):
    for sGroup in ("VEXIL_%d" % iWidth, "Title_%d" % iWidth):
        App.g_kIconManager.RegisterIconGroup(sGroup, "Icons.Panels", sGroup)

kTheme = App.RKUITheme("Brass")
kTheme.SetWindowFrameName("FrameWindow")
kTheme.SetWindowFrameScale(1)
kTheme.SetDialogFrameName("FrameDialog")
kTheme.SetDialogFrameScale(1)
kTheme.SetButtonFrameName("FrameButton")
kTheme.SetButtonFrameScale(1)
App.g_kUIThemeManager.AddTheme(kTheme)
App.g_kUIThemeManager.SetCurrentTheme("Brass")

App.globals.DEFAULT_HX_INDENT_HORIZ = 0.006    # from the edge of a plate to its caption

# -- Palette: amber for what can be pressed, sea-green for what is well, rust for what is not ---------------------------------

# For text, markers and artwork that is drawn white.
AMBER, BRASS, BRONZE = (1.0, 0.776, 0.353), (0.91, 0.68, 0.34), (0.45, 0.33, 0.17)
WHITE, IVORY, GREY, SOOT = (1.0, 1.0, 1.0), (0.965, 0.914, 0.812), (0.38, 0.38, 0.36), (0.16, 0.15, 0.13)
RUST, DARK = (0.80, 0.28, 0.14), (0.05, 0.08, 0.09)

# For small marks only, never for a surface. Those of the radar stay apart for colour-blind eyes of all three kinds.
SKY, RED, YELLOW = (0.490, 0.863, 1.0), (1.0, 0.353, 0.314), (1.0, 0.882, 0.314)
ASH, VIOLET, ORANGE = (0.588, 0.588, 0.620), (0.863, 0.392, 1.0), (1.0, 0.6, 0.15)

# For plates: icon 200 and the end caps. They are drawn in the tone (0.68, 0.95, 0.36), which these multiply; the names
# tell the result.
PLATE_BRASS, PLATE_BRIGHT, PLATE_PRESSED = (1.0, 0.5, 0.62), (1.0, 0.62, 0.66), (0.7, 0.33, 0.36)
PLATE_SEA, PLATE_RUST, PLATE_GREY, PLATE_DARK = (0.2, 0.6, 1.0), (0.85, 0.2, 0.12), (0.36, 0.26, 0.66), (0.14, 0.12, 0.33)

PALETTE = {
    AMBER: ("HXButtonMarkerDefault", "HXButtonMarkerHighlighted", "HXButtonMarkerSelected", "HXButtonCheckmarkOn", "HXMenuArrowColor",
            "TIPhotonReadyColor", "TitleColor", "MultiplayerButtonOrange", "HXRadarBorderHighlighted",
            "TacWeaponsCtrlHeaderTextColor"),
    BRASS: ("InterfaceBorderColor", "RadarBorder", "MainMenuBorderMainColor", "MainMenuBorderTopColor",
            "MainMenuBorderBlock1Color", "EngineeringCtrlBkgndLineColor", "MultiplayerBorderBlue", "MultiplayerBorderPurple",
            "MultiplayerStylizedPurple", "MultiplayerButtonPurple", "MultiplayerDividerPurple"),
    BRONZE: ("MainMenuBorderOffColor", "TextEntryBackgroundHighlightColor"),
    WHITE: ("HXMenuTextHighlightColor", "HXMenuTextSelectedColor", "TextHighlightColor", "TextEntryColor"),
    IVORY: ("HXMenuTextColor",),
    GREY: ("HXButtonMarkerGray",),
    SOOT: ("HXButtonCheckmarkOff", "TIPhotonNotReadyColor"),
    RUST: ("QuickBattleBrightRed",),
    DARK: ("TextEntryBackgroundColor",),

    SKY: ("RadarFriendlyColor",),
    RED: ("RadarEnemyColor", "DamageDisplayDestroyedColor"),
    YELLOW: ("RadarNeutralColor", "DamageDisplayDamagedColor"),
    ASH: ("RadarUnknownColor",),
    VIOLET: ("HXRadarIncomingTorpColor",),
    ORANGE: ("DamageDisplayDisabledColor",),

    PLATE_BRASS: ("LeftSeparatorColor", "EngineeringSensorsColor", "EngineeringTractorColor", "EngineeringWeaponsColor")
                 + tuple("MainMenuButton%sColor" % n for n in ("", 1, 2, 3)),
    PLATE_BRIGHT: ("EngineeringMainPowerColor",) + tuple("MainMenuButton%sHighlightedColor" % n for n in ("", 1, 2, 3)),
    PLATE_PRESSED: ("EngineeringBackupPowerColor",) + tuple("MainMenuButton%sSelectedColor" % n for n in ("", 1, 2, 3)),
    PLATE_SEA: ("SubsystemFillColor", "EngineeringShieldsColor", "EngineeringEnginesColor", "EngineeringWarpCoreColor"),
    PLATE_RUST: ("SubsystemDisabledColor",),
    PLATE_GREY: ("EngineeringCloakColor",),
    PLATE_DARK: ("SubsystemEmptyColor",),
}
MENU_PLATES = {"NormalBase": PLATE_BRASS, "HighlightedBase": PLATE_BRIGHT, "OpenedHighlightedBase": PLATE_BRIGHT,
               "Selected": PLATE_PRESSED, "Disabled": PLATE_GREY}


def SetPaletteColor(sName, tColor):
    getattr(App.globals, "g_k" + sName).SetRGBA(*tColor, 1.0)


for tColor, tNames in PALETTE.items():
    for sName in tNames:
        SetPaletteColor(sName, tColor)
for iLevel in range(App.HX_MAX_LEVEL_COLORS):     # each level inside is a tenth darker
    for sState, tColor in MENU_PLATES.items():
        SetPaletteColor("HXMenu%d%s" % (iLevel + 1, sState), tuple(fPart * (1.0 - 0.1 * iLevel) for fPart in tColor))
