"""A ship class whose hardpoint module raises."""
from ships.Lampwright import MODEL, LoadModel
