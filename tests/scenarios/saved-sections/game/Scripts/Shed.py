"""A second module, whose plain variables are also kept as a mission state."""
g_iCrates = 0
