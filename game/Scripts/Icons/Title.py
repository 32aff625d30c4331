"""The loader of the game's name, as it stands on the start screen."""
from Icons.Loading import IconLoader

Title = IconLoader("Title")
