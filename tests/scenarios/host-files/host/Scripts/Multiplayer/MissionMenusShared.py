"""What the host has chosen for the match. The program reports these to players who look for one."""
NO_LIMIT = -1

g_iPlayerLimit = 16
g_iTimeLimit = NO_LIMIT     # minutes
g_iFragLimit = NO_LIMIT     # kills, or a team's points
g_iUseScoreLimit = 0        # whether the list of servers announces that limit in units of 10,000 points
g_iSystem = 0               # see SpeciesToSystem


def __getattr__(sName):
    if sName == "g_sHouseRule":
        return "No shouting"
    raise AttributeError(sName)
