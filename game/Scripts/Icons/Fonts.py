"""The loaders of the fonts, one for each size that is drawn. Other sizes are scaled from these."""
from Icons.Loading import FontLoader

# One for each width of the screen, from 640 to 1600.
Wheelhouse9 = FontLoader("Wheelhouse", 9)
Wheelhouse11 = FontLoader("Wheelhouse", 11)
Wheelhouse14 = FontLoader("Wheelhouse", 14)
Wheelhouse18 = FontLoader("Wheelhouse", 18)
Wheelhouse22 = FontLoader("Wheelhouse", 22)

Tahoma14 = FontLoader("Tahoma", 14)
Crillee15 = FontLoader("Crillee", 15)
