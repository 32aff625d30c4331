"""The music of a match: "Watch" until the player's ship hits something or is hit, "Alarm" for as long as that goes on, and a
fanfare at the end of a round."""
import App
import Camera
from Multiplayer import Match

BATTLE_TIME = 20.0      # seconds from the last hit until the fight is over

g_fLastHit = None       # game time, during a fight


def Initialize(kGame):
    global g_fLastHit
    g_fLastHit = None
    App.g_kMusicManager.StartMusic("Watch")
    for eType, sHandler in ((App.ET_WEAPON_HIT, "WeaponHit"), (Match.ET_SECOND, "PassSecond"), (Match.ET_ROUND_OVER, "EndRound")):
        App.g_kEventManager.AddBroadcastPythonFuncHandler(eType, kGame, __name__ + "." + sHandler)


def Terminate():
    App.g_kMusicManager.StartMusic("Harbour")


def WeaponHit(kGame, kHit):
    global g_fLastHit
    if Match.IsRoundOver() or not (Camera.IsPlayer(kHit.GetDestination()) or Camera.IsPlayer(kHit.GetFiringObject())):
        return
    if g_fLastHit is None:
        App.g_kMusicManager.StartMusic("Alarm")
    g_fLastHit = App.g_kVeldanModule.GetGameTime()


def PassSecond(kGame, kEvent):
    if g_fLastHit is not None and not 0.0 <= App.g_kVeldanModule.GetGameTime() - g_fLastHit < BATTLE_TIME:
        EndFight()


def EndRound(kGame, kEvent):
    EndFight()
    App.g_kMusicManager.PlayFanfare("Dawn")


def EndFight():
    global g_fLastHit
    g_fLastHit = None
    App.g_kMusicManager.StartMusic("Watch")
