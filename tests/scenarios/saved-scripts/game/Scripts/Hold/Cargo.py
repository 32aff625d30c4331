class Cargo:
    pass
