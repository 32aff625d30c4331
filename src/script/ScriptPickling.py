"""How the objects of scripts come through a saved game. The program runs this text once, behind the importer's.

A save may name plain types of the language, and classes and functions that stand in modules of the game or in `App`.
What could not be found again is refused already when it is saved.
"""
from _pickle import Pickler, PicklingError, Unpickler, UnpicklingError
from importlib import import_module
from io import BytesIO
from types import BuiltinFunctionType, FunctionType, ModuleType

import Appc

PLAIN = {
    'builtins': {'bool', 'bytearray', 'bytes', 'complex', 'dict', 'float', 'frozenset', 'int', 'list', 'object', 'range',
                 'set', 'slice', 'str', 'tuple'},
    '_codecs': {'encode'},
    'copyreg': {'__newobj__', '_reconstructor'},
}
PLAIN_VALUES = {bool, bytes, dict, float, int, list, str, tuple}
FUNCTIONS = (FunctionType, BuiltinFunctionType, type(Appc.IsNull))
MODULE_NAMES = {'__name__', '__file__', '__builtins__', '__cached__', '__doc__', '__loader__', '__package__', '__path__',
                '__spec__'}


def is_game_module(name):
    if name in ('App', 'Appc', '__main__'):
        return True
    first = name.partition('.')[0]
    return is_script_name(first) and (name == first or is_script_name(name))


def find_named(module, name):
    if name in PLAIN.get(module, ()):
        return getattr(import_module(module), name)
    if is_game_module(module):
        found = vars(import_module(module)).get(name)
        if isinstance(found, (type, *FUNCTIONS)) and found.__module__ == module:
            return found
    raise UnpicklingError('%s.%s does not belong into a saved game' % (module, name))


class ScriptPickler(Pickler):
    """One for a whole save, so that what is shared stays shared."""

    def __init__(self):
        self.text = BytesIO()
        super().__init__(self.text, 1, fix_imports=False)

    def get_text(self):
        return self.text.getvalue()

    def reducer_override(self, thing):
        if isinstance(thing, (type, *FUNCTIONS)) and find_named(thing.__module__, thing.__qualname__) is not thing:
            raise PicklingError('%s.%s is another one by now' % (thing.__module__, thing.__qualname__))
        return NotImplemented


class ScriptUnpickler(Unpickler):
    def __init__(self, text):
        super().__init__(BytesIO(text), fix_imports=False)

    def find_class(self, module, name):
        return find_named(module, name)


def names_to_save(module, plain_values_only):
    names = vars(module)
    left_out = names.get('NonSerializedObjects', ())

    def is_saved(name, value):
        if not isinstance(name, str) or name in MODULE_NAMES or name in left_out:
            return False
        if plain_values_only:
            return type(value) in PLAIN_VALUES
        if isinstance(value, type):  # one that was only imported here is there again without our help
            return is_game_module(value.__module__)
        return not isinstance(value, (ModuleType, *FUNCTIONS))

    return [name for name, value in names.items() if is_saved(name, value)]
