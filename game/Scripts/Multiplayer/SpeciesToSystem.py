"""The regions in which matches are played, by the numbers that MissionMenusShared.g_iSystem holds."""
SYSTEMS = ("Oriswell2", "Quenchwater1")


def GetScriptFromSpecies(iSystem):
    return SYSTEMS[iSystem] if 0 <= iSystem < len(SYSTEMS) else ""
