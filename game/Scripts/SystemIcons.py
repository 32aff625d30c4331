"""The mouse pointers. The program tells what the pointer is for by the number of its icon."""
import App

POINTER, TARGET, CIRCLE = 0, 10, 20

g_iTip = App.RKRootPane.MCPP_VERTICAL_TOP | App.RKRootPane.MCPP_HORIZONTAL_LEFT
g_iMiddle = App.RKRootPane.MCPP_VERTICAL_CENTER | App.RKRootPane.MCPP_HORIZONTAL_CENTER


def SetVantoraCursor():
    App.g_kRootWindow.SetMouseCursor("Cursors", POINTER, g_iTip)


def SetTargetCursor():
    App.g_kRootWindow.SetMouseCursor("Cursors", TARGET, g_iMiddle)


def SetCircleCursor():
    App.g_kRootWindow.SetMouseCursor("Cursors", CIRCLE, g_iMiddle)
