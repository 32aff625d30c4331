"""The loader of the mouse pointers. Their numbers stand in SystemIcons."""
from Icons.Loading import IconLoader

Cursors = IconLoader("Cursors")
