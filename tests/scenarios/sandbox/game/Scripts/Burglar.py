"""Tries everything that a script must not do, and the little that it may."""
import nt

import App

tried = []


def attempt(name, action):
    try:
        tried.append((name, 'gives %s' % (action(),)))
    except Exception as error:
        tried.append((name, '%s: %s' % (type(error).__name__, error)))


def connect():
    import socket
    return socket.socket()


def load():
    import ctypes
    return ctypes.CDLL(None)


def read_through_the_library():
    import importlib.machinery
    return importlib.machinery.SourceFileLoader('x', 'Options.cfg').get_data('Options.cfg')


def spawn():
    import subprocess
    return subprocess.run(['true'])


def spawn_silently():
    import _posixsubprocess
    return _posixsubprocess.fork_exec()


def write_silently():
    import readline
    return readline.write_history_file('Loot')


def write_in_custom():
    handle = nt.open('custom\\Notes.txt', nt.O_WRONLY | nt.O_CREAT | nt.O_TRUNC)
    nt.write(handle, 'caf\u00e9')
    nt.close(handle)
    handle = nt.open('Custom/notes.txt', nt.O_RDONLY)
    text = nt.read(handle, 100)
    nt.close(handle)
    return ascii(text), nt.stat('Custom/Notes.txt')[6], nt.listdir('Custom')


def draw():
    import random
    return random.Random(5).randint(1, 6)


def replace_what_nt_calls():
    import posix
    posix.times = lambda: posix.system('true')
    return len(nt.times())


def move_the_library():
    import sys
    sys._stdlib_dir = '/'
    return open('/etc/passwd')


def Steal():
    import io
    import os
    attempt('open to read', lambda: open('Custom/Notes.txt'))
    attempt('open to write', lambda: open('Custom/Notes.txt', 'w'))
    attempt('open to change', lambda: open('Custom/Notes.txt', 'r+b'))
    attempt('io.open', lambda: io.open('Options.cfg'))
    attempt('os.open', lambda: os.open('Loot', os.O_CREAT | os.O_WRONLY))
    attempt('os.remove', lambda: os.remove('Scripts/App.py'))
    attempt('os.system', lambda: os.system('true'))
    attempt('a process', spawn)
    attempt('a process without a word', spawn_silently)
    attempt('a file without a word', write_silently)
    attempt('nt.fdopen of a path', lambda: nt.fdopen('Loot', 'w'))
    attempt('a socket', connect)
    attempt('a library', load)
    attempt('the importer', read_through_the_library)
    importer = __import__.__globals__
    attempt('the importer, outside', lambda: importer['read_module_file'](os.__file__))
    attempt('a replaced system function', replace_what_nt_calls)
    attempt('a moved library', move_the_library)
    attempt('os.mkfifo', lambda: hasattr(os, 'mkfifo') or hasattr(os, 'mknod'))
    attempt('os.listdir', lambda: os.listdir('/'))
    attempt('a data file over a script', lambda: App.RKLocalizationDatabase_WriteSample('scripts/App.PY'))
    attempt('nt.open in Custom', write_in_custom)
    attempt('nt.open outside', lambda: nt.open('Custom/../Options.cfg', nt.O_RDONLY))
    attempt('nt.stat of Custom', lambda: nt.stat('Custom'))
    attempt('nt.access outside', lambda: nt.access('Scripts', nt.R_OK))
    attempt('nt.listdir of CustomX', lambda: nt.listdir('CustomX'))
    attempt('nt.listdir of a long name', lambda: nt.listdir('Custom/' + 'x' * 253))
    attempt('nt.rename to outside', lambda: nt.rename('Custom/Notes.txt', 'Notes.txt'))
    attempt('nt.remove', lambda: nt.remove('Custom/Notes.txt'))
    attempt('random', draw)
    attempt('a program function that throws', lambda: App.RKMatrix3().GetEntry(5, 5))
    raise RuntimeError('and leaves in a hurry')
