"""Looks at the raider as soon as it is imported."""
import App

g_kRaider = App.ShipClass_GetObject(None, 'Raider')
g_pcRaider = g_kRaider.GetName()
