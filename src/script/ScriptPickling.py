"""How the objects of scripts come through a saved game. The program runs this text once, behind the importer's.

A saved game names classes and functions of the game's modules and of `App`, and the plain types of the language. Anything
else is refused when it is saved, so that what has been saved can be loaded.
"""
from _pickle import Pickler, PicklingError, Unpickler, UnpicklingError
from importlib import import_module
from io import BufferedReader, BytesIO
from types import BuiltinFunctionType, FunctionType, ModuleType

import Appc

PLAIN_MODULES = {'builtins', 'collections', 'copyreg', '_codecs'}
PLAIN_VALUES = {bool, bytes, dict, float, int, list, str, tuple}
FUNCTIONS = (FunctionType, BuiltinFunctionType, type(Appc.IsNull))
LIST_OF_LEFT_OUT = 'NonSerializedObjects'   # a module's own
constants = []  # (the module's names, the constant's name, its value), as they were before the last load


def is_game_module(name):
    return name in ('App', 'Appc', '__main__') or is_script_name(name)


def may_name(module):
    return module in PLAIN_MODULES or is_game_module(module)


class ScriptPickler(Pickler):
    """One for a whole save, so that what is shared stays shared."""

    def __init__(self):
        self.text = BytesIO()
        super().__init__(self.text, 1, fix_imports=False)

    def get_text(self):
        return self.text.getvalue()

    def reducer_override(self, thing):
        if isinstance(thing, (type, *FUNCTIONS)) and thing.__module__ and not may_name(thing.__module__):
            raise PicklingError('%s.%s does not belong to the game' % (thing.__module__, thing.__qualname__))
        return NotImplemented


class ScriptUnpickler(Unpickler):
    def __init__(self, text):
        super().__init__(BufferedReader(BytesIO(text)))    # It reads ahead from this one, which takes half the time.

    def find_class(self, module, name):
        if not may_name(module):
            raise UnpicklingError('%s.%s does not belong to the game' % (module, name))
        return getattr(import_module(module), name)


def is_code(names, name):
    """Whether the module defines or imports a function, class or module of this name."""
    present = names.get(name)
    return isinstance(present, (type, ModuleType, *FUNCTIONS)) and present.__name__.rpartition('.')[2] == name


def load_variable(names, name, value):
    """An older version of the script may have saved what is now code, or is no longer saved."""
    if name in names_left_out(names) or is_code(names, name):
        return
    if name.isupper() and type(names.get(name)) in PLAIN_VALUES:
        constants.append((names, name, names[name]))
    names[name] = value


def restore_constants():
    """A game that an older version has saved brings that one's constants. They end with it."""
    while constants:
        names, name, value = constants.pop()
        names[name] = value


def names_left_out(names):
    return MODULE_NAMES | {LIST_OF_LEFT_OUT, *names.get(LIST_OF_LEFT_OUT, ())}


def names_to_save(module, plain_values_only):
    names = vars(module)
    left_out = names_left_out(names)

    def is_saved(name, value):
        if not isinstance(name, str) or name in left_out:
            return False
        if plain_values_only:
            return type(value) in PLAIN_VALUES
        if isinstance(value, type):  # one that was only imported here is there again without our help
            return may_name(value.__module__)
        return not isinstance(value, (ModuleType, *FUNCTIONS))

    return [name for name, value in names.items() if is_saved(name, value)]
