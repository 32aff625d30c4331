"""Prepares the AI for a new game or match."""
import contextlib
import importlib
import pkgutil

import AI.PlainAI
import Conditions


def GameInit():
    """Imports what the ships' trees consist of.

    A mission unloads the modules that it has imported, but ships can keep their trees beyond its end, and a saved game must
    find the classes of their leaves and conditions. Modules that are imported before the game starts stay."""
    importlib.import_module("AI.Fighter")
    for kPackage in (AI.PlainAI, Conditions):
        for kModule in pkgutil.iter_modules(kPackage.__path__, kPackage.__name__ + "."):
            with contextlib.suppress(ImportError):      # compiled code can outlast its source
                importlib.import_module(kModule.name)
