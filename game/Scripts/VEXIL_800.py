"""Layout of the game's panels on a screen 800 pixels wide."""
from ScreenLayout import *
