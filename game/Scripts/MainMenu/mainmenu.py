"""The start screen."""
import App

BUTTON_WIDTH, BUTTON_HEIGHT, BUTTON_STEP = 0.2, 0.05, 0.064


def BuildMainMenu():
    kScreen = App.RKPane_Create(1.0, 1.0)
    App.g_kRootWindow.AddChild(kScreen)

    for i, sText in enumerate(("Console", "Quit")):
        kButton = App.RKTextButton_Create(sText, "FrameButton")
        kScreen.AddChild(kButton, 0.045, 0.27 + i * BUTTON_STEP)
        kButton.Resize(BUTTON_WIDTH, BUTTON_HEIGHT)

    kDialog = App.RKDialogWindow_CreateFromTheme(0.4, 0.3, "Keep this course?",
                                                 App.RKDialogWindow.DFT_YESNOCANCEL | App.RKDialogWindow.DFT_DRAGGABLE, None)
    kScreen.PrependChild(kDialog, 0.3, 0.3)
