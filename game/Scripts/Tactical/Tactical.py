"""The part of the tactical view that the panels leave free, for the reticles' arrows and the chat."""
from ScreenLayout import COLUMN_WIDTH, PANEL_GAP, STRIP_TOP


def GetEmptyAreaLeft():
    return COLUMN_WIDTH + PANEL_GAP


def GetEmptyAreaBottom():
    return STRIP_TOP - 0.015
