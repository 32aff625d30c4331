"""Layout of the game's panels on a screen 1600 pixels wide."""
from ScreenLayout import *
