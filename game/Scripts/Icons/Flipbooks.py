"""Loads the icon groups that are the frames of an animation. Each frame is a whole texture."""
import App


def WarpFlashTextures(kGroup=None):
    """From nearly nothing to the full blaze."""
    Load(kGroup, "WarpFlashTextures", "data/Textures/Warp/WarpFlash%d.tga", 8, 128)


def DamageTextures(kGroup=None):
    """The embers inside the holes of a hull, as a loop."""
    Load(kGroup, "DamageTextures", "data/Textures/Effects/Embers%d.tga", 6, 128)


def ViewStatic(kGroup=None):
    Load(kGroup, "ViewStatic", "data/Textures/Bridge/Static%d.tga", 4, 256)


def System(kGroup=None):
    """The noise that covers the map at a nebula."""
    Load(kGroup, "System", "data/Textures/Bridge/Static%d.tga", 3, 256, 200)


def Load(kGroup, sName, sFilePattern, iFrames, iSize, iFirstIcon=0):
    kIcons = kGroup or App.g_kIconManager.CreateIconGroup(sName)
    for iFrame in range(iFrames):
        kIcons.SetIconLocation(iFirstIcon + iFrame, kIcons.LoadIconTexture(sFilePattern % iFrame), 0, 0, iSize, iSize)
    if not kGroup:
        App.g_kIconManager.AddIconGroup(kIcons)
