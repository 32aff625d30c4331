"""True while a torpedo tube that faces in a direction is loaded and can fire.

    App.ConditionScript_Create("Conditions.ConditionTorpsReady", "ConditionTorpsReady", sShip, kDirection)

The direction is a unit RKPoint3 in the ship's own axes. The program has a built-in form of this condition, which looks for the
ship and its tubes once, when it is created."""


class ConditionTorpsReady:
    """Used only when the built-in form refuses the arguments. It stays false."""

    def __init__(self, pCodeCondition, *tArguments):
        pass
