"""Holds the ship still. Never done."""
import App
from AI.PlainAI import BaseAI


class Stay(BaseAI.BaseAI):
    fUpdateInterval = 2.0

    def Fly(self, kShip):
        # CompleteStop would also stop the weapons and drop the cloak, which belong to other nodes.
        kShip.SetSpeed(0.0, App.RKPoint3_GetModelForward(), App.PhysicsObjectClass.DIRECTION_MODEL_SPACE)
        kShip.SetTargetAngularVelocityDirect(App.NiPoint3(0.0, 0.0, 0.0))
        return BaseAI.US_ACTIVE
