"""How the objects of scripts come through a saved game. The program runs this text once, behind the importer's.

A save may name plain types of the language, and classes and functions that stand in modules of the game or in `App`.
SHADOW, the base of all classes of `App`, is given by the program.

While a save is read, no function or constructor of the game is called: `rebuild` and `set_state` only make data. What
could not be rebuilt that way is refused already when it is saved. Functions come back as items of lists and dictionaries,
but not as attributes: see `refuse_methods`.
"""
import builtins
from _codecs import encode
from _pickle import PickleError, Pickler, PicklingError, UnpicklingError
from copyreg import __newobj__, _reconstructor, dispatch_table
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
# The types that are pickled as a call of themselves, and the types of the arguments.
PLAIN_CONSTRUCTORS = {
    bytearray: {(), (bytes,), (str, str)},
    bytes: {()},
    complex: {(float, float)},
    frozenset: {(list,)},
    range: {(int, int, int)},
    set: {(list,)},
}
FUNCTIONS = (FunctionType, BuiltinFunctionType, type(Appc.IsNull))
# A save may not even name these: stored as a callback, they would run a text from the file as code.
EVALUATORS = {'RKConsole_EvalString'}
LIST_OF_LEFT_OUT = 'NonSerializedObjects'   # a module's own
constants = []  # (the module's names, the constant's name, its value), as they were before the last load


def is_game_module(name):
    return name in ('App', 'Appc', '__main__') or is_script_name(name)


def find_named(module, name):
    if name in PLAIN.get(module, ()):
        return getattr(import_module(module), name)
    if is_game_module(module) and name not in EVALUATORS:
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
        if isinstance(thing, (type, *FUNCTIONS)):
            if find_named(thing.__module__, thing.__qualname__) is not thing:
                raise PicklingError('%s.%s is another one by now' % (thing.__module__, thing.__qualname__))
            return NotImplemented
        recipe = dispatch_table[complex](thing) if type(thing) is complex else thing.__reduce_ex__(1)
        if not can_rebuild(*recipe[:2]) or any(recipe[3:]):
            raise PicklingError('a %s could not be loaded again' % type(thing).__name__)
        refuse_methods(thing)
        return recipe


def can_rebuild(builder, arguments):
    """Whether calling this only makes data, and no more of it than the pickle holds."""
    if type(arguments) is not tuple:
        return False
    kinds = tuple(map(type, arguments))
    if builder is __newobj__:  # an empty shadow
        return len(arguments) == 1 and isinstance(arguments[0], type) and issubclass(arguments[0], SHADOW)
    if builder is _reconstructor:  # an instance of a script's class, with the value of the plain type that is its base
        if len(arguments) != 3 or not isinstance(arguments[0], type) or issubclass(arguments[0], SHADOW):
            return False
        return arguments[1] is object or (arguments[1] is kinds[2] and kinds[2] in PLAIN_VALUES)
    if builder is encode:  # bytes
        return kinds == (str, str) and arguments[1] == 'latin1'
    return builder is slice or (type(builder) is type and kinds in PLAIN_CONSTRUCTORS.get(builder, ()))


def rebuild(builder, arguments):
    if not can_rebuild(builder, arguments):
        raise UnpicklingError('a saved game may not call %s' % getattr(builder, '__name__', 'that'))
    return SHADOW.__new__(*arguments) if builder is __newobj__ else builder(*arguments)


def set_state(instance, state):
    """Asks only the class for `__setstate__`: an attribute of the instance could have come from the file."""
    if isinstance(instance, (type, *FUNCTIONS)):
        raise UnpicklingError('a saved game may not change a class or a function')
    setter = getattr(type(instance), '__setstate__', None)
    if setter:
        setter(instance, state)
    elif type(state) is dict:
        vars(instance).update(state)
    else:
        raise UnpicklingError('the state of a %s is no dictionary' % type(instance).__name__)
    refuse_methods(instance)


def refuse_methods(instance):
    """Scripts call the methods of what they are given. A function among the attributes would run in a method's place, and the
    author of a saved game could choose any, with its arguments."""
    for name, value in getattr(instance, '__dict__', {}).items():
        if isinstance(value, FUNCTIONS):
            raise PickleError('the attribute %s.%s is a function' % (type(instance).__name__, name))


def is_code(names, name):
    """Whether the module calls this by its name: a function, class or module, also one of the language's own functions."""
    present = names.get(name, vars(builtins).get(name))
    return isinstance(present, (type, ModuleType, *FUNCTIONS)) and present.__name__.rpartition('.')[2] == name


def load_variable(names, name, value):
    """What is never saved is not loaded either, so a file cannot change what a module's code calls."""
    if not isinstance(name, str) or name in MODULE_NAMES or isinstance(value, FUNCTIONS):
        raise UnpicklingError('the variable %r does not belong into a saved game' % (name,))
    if name in names_left_out(names) or is_code(names, name):   # it may have become one of these since
        return
    if name.isupper() and type(names.get(name)) in PLAIN_VALUES:
        constants.append((names, name, names[name]))
    names[name] = value


def restore_constants():
    """What a module names in capitals is the same in each game, so a file cannot change it for those that follow."""
    while constants:
        names, name, value = constants.pop()
        names[name] = value


def names_left_out(names):
    return {LIST_OF_LEFT_OUT, *names.get(LIST_OF_LEFT_OUT, ())}


def names_to_save(module, plain_values_only):
    names = vars(module)
    left_out = names_left_out(names)

    def is_saved(name, value):
        if not isinstance(name, str) or name in MODULE_NAMES or name in left_out:
            return False
        if plain_values_only:
            return type(value) in PLAIN_VALUES
        if isinstance(value, type):  # one that was only imported here is there again without our help
            return is_game_module(value.__module__)
        return not isinstance(value, (ModuleType, *FUNCTIONS))

    return [name for name, value in names.items() if is_saved(name, value)]
