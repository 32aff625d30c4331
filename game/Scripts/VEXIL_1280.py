"""Layout of the game's panels on a screen 1280 pixels wide."""
from ScreenLayout import *
