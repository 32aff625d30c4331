"""How the objects of scripts come through a saved game. The program runs this text once, behind the importer's.

A saved game may name whatever scripts may import. What could not be loaded again is refused when it is saved. The tests load
what the game's own scripts save. Once others have run, nobody knows what is held where, and the program tries each save.
"""
import builtins
import copyreg
import sys
from _pickle import Pickler, PicklingError, Unpickler
from importlib import import_module
from io import BufferedReader, BytesIO
from pkgutil import resolve_name
from types import BuiltinFunctionType, FunctionType, MethodType, ModuleType

import Appc

PLAIN_VALUES = {bool, bytes, dict, float, int, list, str, tuple}
FUNCTIONS = (FunctionType, BuiltinFunctionType, type(Appc.IsNull))
NOTHING = type(None), ()    # as the recipe for an object
LIST_OF_LEFT_OUT = 'NonSerializedObjects'   # a module's own
start_path = sys.path.copy()
constants = []  # (the module's names, the constant's name, its value), as they were before the last load

has_remains = False         # whether the present or last save has met something of a module that `is_left_over`
leaves_out_remains = False  # whether the next one has None in its place


class ScriptPickler(Pickler):
    """One for a whole save, so that what is shared stays shared."""
    has_plain_values_only = True

    def __init__(self, leaves_out_remains=False):
        self.text = BytesIO()
        self.leaves_out_remains = leaves_out_remains
        super().__init__(self.text, 1, fix_imports=False)
        if folders := get_added_folders():
            self.dump(folders)

    def get_text(self):
        return self.text.getvalue()

    def reducer_override(self, thing):
        """For all but plain values."""
        global has_remains
        self.has_plain_values_only = False
        kind = type(thing)
        is_code = isinstance(thing, (type, *FUNCTIONS))     # saved by name
        if is_left_over(thing if is_code else type(thing.__self__) if kind is MethodType else kind):
            has_remains = True
            if self.leaves_out_remains:
                return NOTHING
            if is_code:     # The load imports the module, and takes what then has this name.
                return resolve_name, ('%s:%s' % (thing.__module__, thing.__qualname__),)
        if is_code:
            if not is_there_after_import(thing):
                raise PicklingError('the import of %s defines no %s, so a load would not find it' %
                                    (thing.__module__, thing.__qualname__))
            return NotImplemented
        if kind.__getstate__ is object.__getstate__ or hasattr(kind, '__setstate__'):
            return NotImplemented
        recipe = thing.__reduce_ex__(1)
        if not all(isinstance(state, dict) and hasattr(thing, '__dict__') for state in recipe[2:3]):
            raise PicklingError('%s needs __setstate__, as its state is no dictionary of attributes' % kind.__name__)
        return recipe


def get_added_folders():
    """Where scripts have the interpreter look for modules. A load needs these folders before it runs the scripts anew."""
    return [folder for folder in dict.fromkeys(sys.path) if isinstance(folder, str) and folder not in start_path]


def add_folders(folders):
    sys.path += [folder for folder in folders if folder not in sys.path]


def start_save():
    global has_remains, leaves_out_remains
    pickler = ScriptPickler(leaves_out_remains)
    has_remains = leaves_out_remains = False
    return pickler


def leave_out_remains():
    """What ended missions have left must not keep the player from saving. After a failed save, this has the next one do without
    it. Returns whether there was any."""
    global leaves_out_remains
    leaves_out_remains = has_remains
    return has_remains


def is_left_over(code):
    """Whether a class or function belongs to a module that has been unloaded or imported anew since. An ended mission leaves such
    things where other scripts hold them, and so do the files of a match's host."""
    name = code.__module__
    if id(name) not in name_objects:
        return False    # It is the interpreter's or the program's own.
    module = sys.modules.get(name)
    return module is None or (name is not module.__name__ and getattr(module, code.__name__, None) is not code)


def get_loader(module):
    """None if it is no module of the game."""
    loader = getattr(getattr(module, '__spec__', None), 'loader', None)
    return loader if isinstance(loader, ScriptLoader) else None


def is_there_after_import(thing):
    """Whether a load finds this class or function. One that a function or the console has made is not there again."""
    loader = get_loader(sys.modules.get(thing.__module__))
    if loader is None:
        return thing.__module__ != '__main__'
    return thing.__qualname__.partition('.')[0] in loader.code_names


start_modules = set()   # names of all modules that were loaded when the program had started
start_contents = []     # (a list or dictionary that scripts may add to, a copy of it from then)
forgotten = {}          # modules by name


def note_start():
    """Now the interpreter is as a load finds it in a new program."""
    start_modules.update(sys.modules)
    for names in sys.path, sys.path_hooks, sys.meta_path, vars(sys), vars(builtins), vars(sys.modules['App']):
        start_contents.append((names, names.copy()))


def forget_modules(names):
    """So that they are imported anew, by an interpreter that is as after the start: without the modules and the names that missions
    have added. Modules are not deleted, or what belongs to them would go with them. Packages that are just folders stay, as the
    resident modules in them need them."""
    folders = get_added_folders()
    scripts = [name for name in names if get_loader(sys.modules[name])]
    others = [name for name, module in sys.modules.items() if name not in start_modules and not is_script_module(module)]
    for name in scripts + others:
        forgotten[name] = sys.modules.pop(name)
        leave_package(name)
    for present, before in start_contents:
        put_back = present.update if isinstance(before, dict) else present.extend
        present.clear()
        put_back(before)
    add_folders(folders)


def name_holder(holder):
    """The class of an object that could not be saved or loaded, and if it can be found the attribute that is to blame."""
    kind, present = type(holder), dict(sys.modules)
    if kind in PLAIN_VALUES:
        return 'A %s in a script object' % kind.__name__
    name = '%s.%s' % (kind.__module__, kind.__qualname__)
    for attribute, value in getattr(holder, '__dict__', {}).items():
        try:
            sys.modules.update(forgotten)   # the holder is from before the trial
            pickler = ScriptPickler()
            pickler.dump(value)
            sys.modules.update(present)
            if forgotten:
                ScriptUnpickler(pickler.get_text()).load()
        except Exception:
            return '%s.%s' % (name, attribute)
    return name


def reduce_method(method):
    """Its function may have another name, as `ShipClass_GetHull` for `GetHull`, or be no method of the object's class."""
    function, owner = method.__func__, method.__self__
    if isinstance(owner, type):
        return method.__reduce__()
    for name in dir(type(owner)):
        if getattr(type(owner), name, None) is function:
            return getattr, (owner, name)
    return function.__get__, (owner,)


copyreg.pickle(MethodType, reduce_method)


class ScriptUnpickler(Unpickler):
    def __init__(self, text):
        super().__init__(BufferedReader(BytesIO(text)))    # It reads ahead from this one, which takes half the time.
        if text.startswith(b']'):   # The list of folders. Without one, the text begins with a number.
            add_folders(self.load())

    def find_class(self, module, name):
        found = getattr(import_module(module), name)
        if isinstance(found, type) and hasattr(found, '__getattr__') and not hasattr(found, '__setstate__'):
            found.__setstate__ = set_state
        return found


def set_state(self, state):
    """For classes with `__getattr__`: one that asks another attribute whom to ask would never end in an empty object."""
    vars(self).update(state)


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


def has_name(kind):
    """Some of the interpreter's types have none under which they could be found again, such as `types.FunctionType`."""
    return hasattr(sys.modules.get(kind.__module__), kind.__qualname__.partition('.')[0])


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
        if isinstance(value, type):     # one that the module defines or imports is there again without our help
            return has_name(value) and not is_code(names, name)
        return not isinstance(value, (ModuleType, *FUNCTIONS))

    return [name for name, value in names.items() if is_saved(name, value)]
