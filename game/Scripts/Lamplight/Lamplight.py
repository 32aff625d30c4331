"""The campaign: a watch on the Candlewether, who keeps the lane lights burning."""
import App
import Hints    # here, so that it remembers through all missions what it has told
import LoadBridge

SHIP_SOUNDS = ("Lampwright Engine", "Snuffer Engine", "Chandler Engine", "Taper Engine", "Cloak", "Uncloak", "Warp Flash")
BATTLE_SOUNDS = ("Lance Start", "Lance Loop", "Haul", "Ember", "Flint", "Cinder", "Shield Hit", "Hull Hit", "Collision",
                 "Blast 1", "Blast 2", "Ship Lost", "AtmosphereRumble")


def PreLoadAssets(kGame):
    """Each mission asks for its own models."""


def LoadSounds(kGame):
    """Matches use them too."""
    for sSound in SHIP_SOUNDS + BATTLE_SOUNDS:
        kGame.LoadSound("data/Sounds/%s.wav" % sSound, sSound, App.RKSound.LS_3D)
    kGame.LoadSound("data/Sounds/InSystemWarp.wav", "InSystemWarp", 0)     # heard aboard, so it has no position


def Initialize(kGame):
    LoadSounds(kGame)
    App.g_kMusicManager.StartMusic("Watch")
    LoadBridge.Load("Wheelhouse")
    kGame.LoadEpisode("Lamplight.Episode1.Episode1")


def Terminate(kGame):
    App.g_kMusicManager.StartMusic("Harbour")
