"""How the program's interpreter finds the game's modules. The program runs this text once, at start-up.

- `Scripts`, then the game folder; names keep their case. Folders are packages as they stand.
- Compiled code lies beside its source ("x.pyc" beside "x.py"), tested by the source's hash and the same bytes for the
  same source on every machine: joining players are compared by it. A compiled file marked "unchecked" came from a host
  and wins over the player's own source, which stays untouched.
- A plain `import X` inside a package takes its neighbour X first.
"""
import builtins
import marshal
import sys
from importlib import invalidate_caches, util
from importlib.machinery import FileFinder, SourceFileLoader

CHECKED, UNCHECKED = 0b11, 0b01


class ScriptLoader(SourceFileLoader):
    def get_code(self, fullname):
        compiled = self.path if self.path.endswith('.pyc') else self.path + 'c'
        stored = read_module_file(compiled)
        source = read_module_file(compiled[:-1])
        flags = None
        if stored and stored[:4] == util.MAGIC_NUMBER and len(stored) > 16:
            flags = int.from_bytes(stored[4:8], 'little')
        if flags == UNCHECKED or (flags == CHECKED and source is not None and stored[8:16] == util.source_hash(source)):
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
    try:
        return is_script_module(sys.modules[name]) if name in sys.modules else is_script_spec(util.find_spec(name))
    except ImportError:
        return False


def is_script_spec(spec):
    if spec is None:
        return False
    if isinstance(spec.loader, ScriptLoader):
        return True
    return any(is_game_folder(place) for place in spec.submodule_search_locations or ())


plain_import = builtins.__import__
no_neighbour = set()  # (package, name) that were looked for in vain


def script_import(name, globals=None, locals=None, fromlist=(), level=0):
    if level == 0 and globals and isinstance(globals.get('__spec__') and globals['__spec__'].loader, ScriptLoader):
        package = globals.get('__package__')
        first = name.partition('.')[0]
        if package and (package, first) not in no_neighbour:
            whole = package + '.' + first
            if whole in sys.modules or util.find_spec(whole):
                return plain_import(name, globals, locals, fromlist, 1)
            no_neighbour.add((package, first))
    return plain_import(name, globals, locals, fromlist, level)


def forget_folders():
    no_neighbour.clear()
    invalidate_caches()


sys.path_hooks.insert(0, find_in_folder)
sys.path += [SCRIPTS, '.']
builtins.__import__ = script_import
