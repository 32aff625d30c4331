"""Icons and measures of the game's panels on a screen 640 pixels wide."""
from Icons.Layout import *

g_fRepairButtonFontSize = 9.0
