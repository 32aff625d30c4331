"""Names no list of providers."""
AllProviderReserveLists = {}
A3DTestProvider = EAXTestProvider = ""
