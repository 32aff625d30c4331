"""Icons and measures of the game's panels on a screen 800 pixels wide."""
from Icons.Layout import *

g_fRepairButtonFontSize = 11.0
