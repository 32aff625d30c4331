print("A script of the host runs.")
