"""Can only be imported while the player has a ship."""
import App

g_pcCaptain = App.Game_GetCurrentPlayer().GetName()
