"""The loaders of the frames: engraved brass on dark glass."""
from Icons.Loading import IconLoader, ScreenIconLoader

FrameWindow = IconLoader("FrameWindow")
FrameDialog = ScreenIconLoader("FrameDialog")
FrameButton = IconLoader("FrameButton", 1) # the editors draw it at a third of its size
