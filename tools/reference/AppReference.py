"""Describes the module App in Python's own notation for type hints. AppReference.cpp runs this inside the program."""
import re

import App

HEADER = '''"""What the program offers to scripts, as `import App`. The build writes this file from the tables in src/bindings.

Arguments have no names, and are called here after their types. An `int` may also mean yes (1) or no (0). A function that
returns an object may return None. `App.ShipClass_GetHull(ship)` is the same as `ship.GetHull()`, as with all methods.
"""
from typing import Any

'''
HINTS = {'char': 'str', 'object': 'Any', '...': 'Any'}
ARGUMENT_NAMES = {'int': 'number', 'float': 'value', 'str': 'text', 'char': 'character', 'object': 'anything', 'bytearray': 'buffer'}


def is_kind(value, kind):
    return type(value).__name__ == kind


def name_argument(kind):
    """`subsystem_property` for a SubsystemProperty, `point3` for an NiPoint3."""
    name = re.sub('^(RK|Ni|HX)(?=[A-Z])', '', kind.rpartition('__')[2])
    return ARGUMENT_NAMES.get(kind) or re.sub('(?<=[a-z0-9])(?=[A-Z])', '_', name).lower()


def name_arguments(types):
    """A name for each, numbered where several are alike."""
    names = [name_argument(kind) for kind in types]
    return [name + str(names[:i + 1].count(name)) if names.count(name) > 1 else name for i, name in enumerate(names)]


def describe_arguments(function, is_method):
    types = function.argument_types
    required = function.format.partition('|')[0]
    described = []
    for i, (name, kind) in enumerate(zip(name_arguments(types[is_method:]), types[is_method:]), is_method):
        if kind == '...':
            return ', '.join([*described, '/', '*rest: Any'] if described else ['*rest: Any'])
        hint = HINTS.get(kind, kind) + (' | None' if function.takes_none[i] else '')
        described.append('%s: %s%s' % (name, hint, '' if i < len(required) else ' = ...'))
    return ', '.join([*described, '/'] if described else [])


def describe_function(name, function):
    return 'def %s(%s) -> %s: ...\n' % (name, describe_arguments(function, False), hint_of_result(function))


def hint_of_result(function):
    return HINTS.get(function.result_type, function.result_type)


def describe_method(name, function):
    arguments = ', '.join(filter(None, ['self', describe_arguments(function, True)]))
    return '    def %s(%s) -> %s: ...\n' % (name, arguments, hint_of_result(function))


def describe_constructor(function):
    arguments = ', '.join(filter(None, ['self', describe_arguments(function, False)]))
    return '    def __init__(%s) -> None: ...\n' % arguments


def describe_class(name, described):
    bases = [base.__name__ for base in described.__bases__ if vars(App).get(base.__name__) is base]
    body = []
    for member, value in vars(described).items():
        if is_kind(value, 'Function'):
            body.append(describe_method(member, value))
        elif is_kind(value, 'Field'):
            body.append('    %s: %s\n' % (member, hint_of_result(getattr(App, '%s_%s_get' % (name, member)))))
        elif isinstance(value, int):
            body.append('    %s: int\n' % member)
    if constructor := getattr(App, 'new_' + name, None):
        body.insert(0, describe_constructor(constructor))
    return 'class %s%s:\n%s\n' % (name, '(%s)' % ', '.join(bases) if bases else '', ''.join(body) or '    ...\n')


def describe_globals():
    """Managers, colours and numbers, which are names of the module and of its object `globals`."""
    names = str(App.globals).partition('{')[2].partition('}')[0].replace(',', ' ').split()
    hints = ['%s: %s\n' % (name, type(getattr(App, name)).__name__) for name in sorted(names)]
    return ''.join(hints) + '\nclass Globals:\n' + ''.join('    ' + hint for hint in hints) + '\nglobals: Globals\n\n'


def describe_app():
    classes = {name: value for name, value in vars(App).items() if isinstance(value, type)}
    functions = {name: value for name, value in vars(App).items() if is_kind(value, 'Function')}
    constants = [name for name, value in vars(App).items() if isinstance(value, (int, float))]
    return ''.join([
        HEADER,
        *(describe_class(name, classes[name]) for name in sorted(classes)),
        describe_globals(),
        *(describe_function(name, functions[name]) for name in sorted(functions)),
        '\n',
        *('%s: %s\n' % (name, type(getattr(App, name)).__name__) for name in sorted(constants)),
    ])


reference = describe_app()
compile(reference, 'App.pyi', 'exec')
