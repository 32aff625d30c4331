"""How the program's interpreter finds the game's modules. The program runs this text once, at start-up.

- `Scripts`, then the game folder; names keep their case. Folders are packages as they stand.
- Compiled code lies beside its source ("x.pyc" beside "x.py"), tested by the source's hash and the same bytes for the
  same source on every machine: joining players are compared by it. Without a source only code marked "unchecked" counts.
- What a host has sent takes the place of the player's own modules during that connection. It stays in memory, so nothing
  of it is there at the next start, or is sent on to others.
- A plain `import X` inside a package takes its neighbour X first.
"""
import builtins
import marshal
import sys
from _sha1 import sha1
from importlib import invalidate_caches, util
from importlib.machinery import FileFinder, ModuleSpec, SourceFileLoader

CHECKED, UNCHECKED = 0b11, 0b01
MODULE_NAMES = {'__name__', '__file__', '__builtins__', '__cached__', '__doc__', '__loader__', '__package__', '__path__',
                '__spec__'}     # what the interpreter itself gives to a module

# They differ in each installation: the player's settings, and what the build makes.
LOCAL = SCRIPTS + '/KeyConfig.py', SCRIPTS + '/KeyboardBinding.py', SCRIPTS + '/Icons/Sheets/'

name_objects = {}   # by `id`: one for each import of a script. Its classes and functions have it as their `__module__`.
received = {}  # compiled code from a host, by the module's name
own_scripts = dict(line.split()[:-3:-1] for line in read_own_scripts().splitlines())    # checksums by file name
foreign_module = None   # the first in this process that is none of them


class ScriptLoader(SourceFileLoader):
    """There is one for each import of a module."""
    code_names = frozenset()    # of the functions and classes that are there after it

    def get_code(self, fullname):
        if fullname in received:
            note_foreign_module(fullname)
            return marshal.loads(received[fullname][16:])
        compiled = self.path if self.path.endswith('.pyc') else self.path + 'c'
        stored = read_module_file(compiled)
        source = read_module_file(compiled[:-1])
        if not is_own_script(compiled[:-1], source):
            note_foreign_module(fullname)
        flags = None
        if stored and stored[:4] == util.MAGIC_NUMBER and len(stored) > 16:
            flags = int.from_bytes(stored[4:8], 'little')
        if flags == UNCHECKED if source is None else flags == CHECKED and stored[8:16] == util.source_hash(source):
            return marshal.loads(stored[16:])
        if source is None:
            raise ImportError('%s is no module of this program' % compiled, name=fullname, path=compiled)
        header = util.MAGIC_NUMBER + CHECKED.to_bytes(4, 'little') + util.source_hash(source)
        return compile_module_file(compiled[:-1], header)

    def get_data(self, path):
        data = read_module_file(path)
        if data is None:
            raise OSError('no module at ' + path)
        return data

    def exec_module(self, module):
        # Each time with a name object of its own, which tells whether a class is still the module's: see `is_left_over`.
        module.__name__ = module.__name__.encode().decode()
        name_objects[id(module.__name__)] = module.__name__
        try:
            super().exec_module(module)
            self.code_names = frozenset(name for name, value in vars(module).items() if callable(value))
        except ImportError as error:
            # A region goes on without its `_S` module: it takes every ImportError to mean that there is none.
            if module.__name__.endswith('_S'):
                print('%s cannot be imported: %s' % (module.__name__, error), file=sys.stderr)
            raise


def note_foreign_module(name):
    global foreign_module
    foreign_module = foreign_module or name


def get_foreign_module():
    return foreign_module


def is_own_script(path, source):
    """Whether it is a file of the game as it was published. What has been changed since is somebody's mod."""
    if source is None or path.startswith(LOCAL):
        return source is not None
    sums = sha1(source).hexdigest(), sha1(b'blob %d\0' % len(source) + source).hexdigest()     # the file's, and that which git has
    return own_scripts.get(path) in sums


class ReceivedFinder:
    """Finds received modules that the player himself does not have, and the folders that they would lie in."""

    @staticmethod
    def find_spec(name, path=None, target=None):
        place = SCRIPTS + '/' + name.replace('.', '/')
        if name in received:
            return util.spec_from_file_location(name, place + '.py', loader=ScriptLoader(name, place + '.py'))
        if not any(other.startswith(name + '.') for other in received):
            return None
        folder = ModuleSpec(name, None, is_package=True)
        folder.submodule_search_locations = [place]
        return folder


def receive_module(name, compiled):
    """False for code that this interpreter cannot run."""
    if compiled[:4] != util.MAGIC_NUMBER or len(compiled) <= 16:
        return False
    received[name] = compiled
    return True


def drop_received_modules():
    """Returns the loaded ones that the player has himself. They are empty until they are loaded anew."""
    names = [name for name in received if name in sys.modules]
    received.clear()
    kept = []
    for name in names:
        module = sys.modules.pop(name)
        if find_spec(name):
            for own in [own for own in vars(module) if own not in MODULE_NAMES]:
                delattr(module, own)
            sys.modules[name] = module
            kept.append(name)
        else:
            leave_package(name)
    return kept


def leave_package(name):
    package, _, leaf = name.rpartition('.')
    if package in sys.modules:
        vars(sys.modules[package]).pop(leaf, None)


def find_in_folder(path):
    if not is_game_folder(path):
        raise ImportError('not a folder of the game', path=path)
    finder = FileFinder(path, (ScriptLoader, ['.py', '.pyc']))
    finder.path = path  # not made absolute: names inside compiled code are the same on every machine
    return finder


def is_game_folder(path):
    return path == '.' or path == SCRIPTS or path.startswith(SCRIPTS + '/') or path.startswith('./')


def is_script_module(module):
    """Whether a module, or a package that is just a folder, belongs to the game."""
    return is_script_spec(getattr(module, '__spec__', None))


def is_script_name(name):
    """The same for one that need not be loaded yet."""
    # To find a module of a package is to import the package, so its own name comes first.
    return is_script_spec(find_spec(name.partition('.')[0])) and is_script_spec(find_spec(name))


def find_spec(name):
    """None if there is no such module."""
    try:
        return getattr(sys.modules[name], '__spec__', None) if name in sys.modules else util.find_spec(name)
    except (ImportError, ValueError):
        return None


def is_script_spec(spec):
    if spec is None:
        return False
    if isinstance(spec.loader, ScriptLoader):
        return True
    return any(is_game_folder(place) for place in spec.submodule_search_locations or ())


plain_import = builtins.__import__
no_neighbour = set()  # (package, name) that were looked for in vain


def script_import(name, globals=None, locals=None, fromlist=(), level=0):
    if level == 0 and globals and is_script_namespace(globals):
        package = globals.get('__package__')
        first = name.partition('.')[0]
        if package and (package, first) not in no_neighbour:
            whole = package + '.' + first
            if whole in sys.modules or util.find_spec(whole):
                return plain_import(name, globals, locals, fromlist, 1)
            no_neighbour.add((package, first))
    return plain_import(name, globals, locals, fromlist, level)


def is_script_namespace(names):
    return isinstance(getattr(names.get('__spec__'), 'loader', None), ScriptLoader)


def forget_folders():
    no_neighbour.clear()
    invalidate_caches()


sys.path_hooks.insert(0, find_in_folder)
sys.meta_path.append(ReceivedFinder)
sys.path += [SCRIPTS, '.']
builtins.__import__ = script_import
