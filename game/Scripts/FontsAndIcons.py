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

kTheme = App.RKUITheme("Brass")
kTheme.SetWindowFrameName("FrameWindow")
kTheme.SetWindowFrameScale(1)
kTheme.SetDialogFrameName("FrameDialog")
kTheme.SetDialogFrameScale(1)
kTheme.SetButtonFrameName("FrameButton")
kTheme.SetButtonFrameScale(1)
App.g_kUIThemeManager.AddTheme(kTheme)
App.g_kUIThemeManager.SetCurrentTheme("Brass")
