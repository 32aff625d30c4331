"""The campaign: a watch on the Candlewether, who keeps the lane lights burning."""
import App
import Hints    # here, so that it remembers through all missions what it has told
import LoadBridge

# Full volume up to the first distance, silence from the second on. The program sets its own for engines.
NEARBY, EVERYWHERE = (40.0, 500.0), (5000.0, 20000.0)
SOUNDS_IN_SPACE = {
    NEARBY: ("Lampwright Engine", "Snuffer Engine", "Chandler Engine", "Taper Engine", "Cloak", "Uncloak", "AtmosphereRumble",
             "Lance Start", "Lance Loop", "Haul", "Ember", "Flint", "Cinder", "Shield Hit", "Hull Hit", "Collision", "Blast 1",
             "Blast 2", "Ship Lost"),
    EVERYWHERE: ("Warp Flash",),    # the ship that makes it leaps away while it still sounds
}
# How strong the player's weapons and her ship are on Easy, Normal and Hard, compared with their hardpoints.
DIFFICULTIES = ((1.5, 2.0), (1.0, 1.0), (0.95, 0.9))
PITCH_VARIATION = 0.06      # so that a volley does not sound like one shot repeated
SOUNDS_ABOARD = ("InSystemWarp", "Warp Passage")


def PreLoadAssets(kGame):
    """Each mission asks for its own models."""


def LoadSounds(kGame):
    """Matches use them too."""
    for tDistances, tSounds in SOUNDS_IN_SPACE.items():
        for sSound in tSounds:
            kSound = kGame.LoadSound("data/Sounds/%s.wav" % sSound, sSound, App.RKSound.LS_3D)
            kSound.SetMinMaxDistance(*tDistances)
            kSound.SetPitchVariation(PITCH_VARIATION)
    for sSound in SOUNDS_ABOARD:
        kGame.LoadSound("data/Sounds/%s.wav" % sSound, sSound, 0)


def Initialize(kGame):
    tMultipliers = [fMultiplier for tDifficulty in DIFFICULTIES for fMultiplier in tDifficulty]
    App.Game_SetDifficultyMultipliers(*tMultipliers)
    App.Game_SetDefaultDifficultyMultipliers(*tMultipliers)     # at the end of each mission they return to these
    Hints.Forget()
    LoadSounds(kGame)
    App.g_kMusicManager.StartMusic("Watch")
    LoadBridge.Load("Wheelhouse")
    kGame.LoadEpisode("Lamplight.Episode1.Episode1")


def Terminate(kGame):
    App.g_kMusicManager.StartMusic("Harbour")
