"""Fills the window that holds all views."""
import App


def Initialize(kTopWindow):
    kTopWindow.AddChild(App.SubtitleWindow_Create(), 0.0, 0.0)
