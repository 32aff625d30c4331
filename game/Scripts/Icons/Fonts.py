"""The loaders of the fonts, one for each size that is drawn. Other sizes are scaled from these."""
import App
from Icons.Loading import FontLoader

SIZES = (9, 11, 14, 18, 22)     # one for each width of the screen, from 640 to 1600
Wheelhouse9, Wheelhouse11, Wheelhouse14, Wheelhouse18, Wheelhouse22 = (FontLoader("Wheelhouse", iSize) for iSize in SIZES)


def Wheelhouse5(kGroup=None):
    """The weapons control asks for this size on every screen. It gets the letters that suit the screen."""
    FontLoader("Wheelhouse", 5, SIZES[App.GraphicsModeInfo_GetCurrentMode().GetCurrentResolution()])(kGroup)


Tahoma14 = FontLoader("Tahoma", 14)
Crillee15 = FontLoader("Crillee", 15)
Crillee30 = FontLoader("Crillee", 30)
