"""The campaign: a watch on the Candlewether, who keeps the lane lights burning."""
import App


def PreLoadAssets(kGame):
    pass


def Initialize(kGame):
    App.g_kMusicManager.StartMusic("Watch")
    kGame.LoadEpisode("Lamplight.Episode1.Episode1")


def Terminate(kGame):
    App.g_kMusicManager.StartMusic("Harbour")
