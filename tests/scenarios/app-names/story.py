"""Every name of the program that the game's scripts write is there. Nothing may be logged."""
import ast
import os

import App


def find_names(tree):
    """What stands behind `App`, as ('Game', 'EASY'), with its line."""
    for node in ast.walk(tree):
        if isinstance(node, ast.ImportFrom) and node.module == 'App':
            yield from ((node.lineno, (alias.name,)) for alias in node.names if alias.name != '*')
        names = []
        while isinstance(node, ast.Attribute):
            names.insert(0, node.attr)
            node = node.value
        if names and isinstance(node, ast.Name) and node.id == 'App':
            yield node.lineno, tuple(names)


def find_missing(names):
    """The first part that is not there; an attribute that an object has only at run time counts as there."""
    found = App
    for i, name in enumerate(names):
        if found is not App and found is not App.globals and not isinstance(found, type):
            return None
        try:
            found = getattr(found, name)
        except (AttributeError, NameError):
            return '.'.join(names[:i + 1])
    return None


def play(stage):
    for folder, folders, files in os.walk('Scripts'):
        folders.sort()
        for file in sorted(file for file in files if file.endswith('.py')):
            path = os.path.join(folder, file)
            with open(path, encoding='utf-8') as source:
                used = sorted(set(find_names(ast.parse(source.read()))))
            for line, names in used:
                if missing := find_missing(names):
                    stage.Log('%s:%d: there is no App.%s' % (path, line, missing))
