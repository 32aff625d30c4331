"""Layout of the game's panels on a screen 1024 pixels wide."""
from ScreenLayout import *
