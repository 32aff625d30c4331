"""The keyboard's layout: what each key types, alone and with Shift, AltGr or Ctrl."""


def MapScancodes():
    pass
