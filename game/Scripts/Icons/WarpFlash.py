"""Loads the frames of the warp flash, from nearly nothing to the full blaze. Each is a whole texture."""
import App

FRAMES, SIZE = 8, 128


def WarpFlashTextures(kGroup=None):
    kIcons = kGroup or App.g_kIconManager.CreateIconGroup("WarpFlashTextures")
    for iFrame in range(FRAMES):
        iTexture = kIcons.LoadIconTexture("data/Textures/Warp/WarpFlash%d.tga" % iFrame)
        kIcons.SetIconLocation(iFrame, iTexture, 0, 0, SIZE, SIZE)
    if not kGroup:
        App.g_kIconManager.AddIconGroup(kIcons)
