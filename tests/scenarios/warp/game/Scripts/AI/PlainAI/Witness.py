"""An AI that only notes that it has run."""
import App
from AI.PlainAI import BaseAI


class Witness(BaseAI.BaseAI):
    def Fly(self, kShip):
        App.g_kVarManager.SetFloatVariable("global", "AI has run", 1.0)
        return BaseAI.US_ACTIVE
