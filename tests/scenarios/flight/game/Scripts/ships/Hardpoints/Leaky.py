raise RuntimeError("She takes on water.")
