"""Layout of the game's panels on a screen 640 pixels wide."""
from ScreenLayout import *
