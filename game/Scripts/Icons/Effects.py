"""Loads the textures that effects take from icon groups."""
from Icons.Loading import IconLoader

EffectTextures = IconLoader("EffectTextures", 1)
