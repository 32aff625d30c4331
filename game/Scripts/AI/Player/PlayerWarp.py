"""The AI that the helm's warp button gives the player's ship."""
import App

NAME = "PlayerWarp"


def CreateAI(kShip, kSequence):
    kAI = App.PlainAI_Create(kShip, NAME)
    kAI.SetScriptModule("WarpOut")
    kAI.GetScriptInstance().SetSequence(kSequence)
    return kAI
