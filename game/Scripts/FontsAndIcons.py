"""Tells the program where icons and fonts are loaded from, and which frames windows have.

It is imported at the start, and again when a saved game could not be loaded.
"""
import App

# The first one is the default font.
for iSize in (9, 11, 14, 18, 22):
    App.g_kFontManager.RegisterFont("Wheelhouse", iSize, "Icons.Fonts", "Wheelhouse%d" % iSize)
App.g_kFontManager.RegisterFont("Tahoma", 14, "Icons.Fonts", "Tahoma14")
App.g_kFontManager.RegisterFont("Crillee", 15, "Icons.Fonts", "Crillee15")

for sGroup in ("FrameWindow", "FrameDialog", "FrameButton"):
    App.g_kIconManager.RegisterIconGroup(sGroup, "Icons.Frames", sGroup)
App.g_kIconManager.RegisterIconGroup("Cursors", "Icons.Cursors", "Cursors")
App.g_kIconManager.RegisterIconGroup("Title", "Icons.Title", "Title")
App.g_kIconManager.RegisterIconGroup("Console", "Icons.Panels", "Console")
for iWidth in (640, 800, 1024, 1280, 1600):
    App.g_kIconManager.RegisterIconGroup("VEXIL_%d" % iWidth, "Icons.Panels", "VEXIL_%d" % iWidth)

kTheme = App.RKUITheme("Brass")
kTheme.SetWindowFrameName("FrameWindow")
kTheme.SetWindowFrameScale(1)
kTheme.SetDialogFrameName("FrameDialog")
kTheme.SetDialogFrameScale(1)
kTheme.SetButtonFrameName("FrameButton")
kTheme.SetButtonFrameScale(1)
App.g_kUIThemeManager.AddTheme(kTheme)
App.g_kUIThemeManager.SetCurrentTheme("Brass")

# -- Palette: amber for what can be pressed, sea-green for what is well, rust for what is not ---------------------------------

AMBER, BRASS, BRONZE, DARK = (0.96, 0.74, 0.36), (0.78, 0.58, 0.29), (0.45, 0.33, 0.17), (0.05, 0.08, 0.09)
IVORY, PAPER, GREY = (1.0, 0.95, 0.84), (0.86, 0.82, 0.73), (0.38, 0.38, 0.36)
SEA, RUST, SMOKE = (0.35, 0.78, 0.62), (0.80, 0.28, 0.14), (0.55, 0.60, 0.62)

PALETTE = {
    AMBER: ("HXButtonMarkerDefault", "HXButtonMarkerHighlighted", "HXButtonMarkerSelected", "HXButtonCheckmarkOn", "HXMenuArrowColor",
            "TextHighlightColor", "MainMenuButtonHighlightedColor", "RadarUnknownColor", "TIPhotonReadyColor",
            "EngineeringMainPowerColor", "EngineeringWeaponsColor", "TitleColor", "MultiplayerButtonOrange", "HXRadarBorderHighlighted",
            "DamageDisplayDamagedColor")
           + tuple("HXMenu%d%s" % (n, s) for n in range(1, 5) for s in ("HighlightedBase", "OpenedHighlightedBase"))
           + tuple("MainMenuButton%dHighlightedColor" % n for n in range(1, 4)),
    BRASS: ("InterfaceBorderColor", "LeftSeparatorColor", "RadarBorder", "MainMenuButtonColor", "MainMenuBorderMainColor",
            "MainMenuBorderTopColor", "MainMenuBorderBlock1Color", "EngineeringCtrlBkgndLineColor", "MultiplayerBorderBlue",
            "MultiplayerBorderPurple", "MultiplayerStylizedPurple", "MultiplayerButtonPurple", "MultiplayerDividerPurple",
            "EngineeringSensorsColor", "EngineeringTractorColor")
           + tuple("HXMenu%dNormalBase" % n for n in range(1, 5)) + tuple("MainMenuButton%dColor" % n for n in range(1, 4)),
    BRONZE: ("MainMenuButtonSelectedColor", "MainMenuBorderOffColor", "TextEntryBackgroundHighlightColor", "EngineeringBackupPowerColor")
            + tuple("HXMenu%dSelected" % n for n in range(1, 5)) + tuple("MainMenuButton%dSelectedColor" % n for n in range(1, 4)),
    IVORY: ("HXMenuTextHighlightColor", "HXMenuTextSelectedColor", "TextEntryColor"),
    PAPER: ("HXMenuTextColor", "TacWeaponsCtrlHeaderTextColor"),
    GREY: ("HXButtonMarkerGray", "HXButtonCheckmarkOff", "SubsystemEmptyColor", "SubsystemDisabledColor", "TIPhotonNotReadyColor",
           "DamageDisplayDisabledColor") + tuple("HXMenu%dDisabled" % n for n in range(1, 5)),
    SEA: ("RadarFriendlyColor", "SubsystemFillColor", "EngineeringShieldsColor", "EngineeringEnginesColor", "EngineeringWarpCoreColor"),
    RUST: ("RadarEnemyColor", "HXRadarIncomingTorpColor", "DamageDisplayDestroyedColor", "QuickBattleBrightRed"),
    SMOKE: ("RadarNeutralColor", "EngineeringCloakColor"),
    DARK: ("TextEntryBackgroundColor",),
}
for tColor, tNames in PALETTE.items():
    for sName in tNames:
        getattr(App.globals, "g_k" + sName).SetRGBA(*tColor, 1.0)
