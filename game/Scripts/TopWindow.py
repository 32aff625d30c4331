"""Fills the window that holds all views."""
import App


def Initialize(kTopWindow):
    kTopWindow.AddChild(App.SubtitleWindow_Create(), 0.0, 0.0)


def PassOn(kView, kEvent):
    """The handler of a view that has nothing to do with an event itself."""
    kView.CallNextHandler(kEvent)
