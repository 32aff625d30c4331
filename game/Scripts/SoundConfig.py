"""How many sounds play at once, and through which provider. Read before the program's own names exist: it imports nothing.

Each list begins with the most sounds at once; then come pairs of places reserved for sounds in space (-1: all) and the
provider that has them. The setting "ProviderReserveList" names the list that counts.
"""

AllProviderReserveLists = {
    "LowQualitySoftware": (32, (-1, "OpenAL")),
}

# Which providers to ask for these two technologies. There is neither.
A3DTestProvider = ""
EAXTestProvider = ""
