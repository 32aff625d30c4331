"""Lets the direction call functions of the story in the processes of a match, so that one script tells what happens on all.

Calls and results travel as files. The processes run in lockstep, so calls that are made together run in the same tick.
"""
import os
import pickle
import types


def Take(path):
    with open(path, 'rb') as file:
        content = pickle.load(file)
    os.remove(path)
    return content


def Put(path, content):
    with open(path, 'wb') as file:
        pickle.dump(content, file)


def Serve(stage):
    """The whole part of a process. A function that is called gets the stage first, and may wait as a part does."""
    while True:
        if not os.path.exists('call'):
            yield 1
            continue
        function, arguments = Take('call')
        if function is None:
            return
        result = function(stage, *arguments)
        Put('result', (yield from result) if isinstance(result, types.GeneratorType) else result)


class Machine:
    def __init__(self, director, name, address, **options):
        self.name = name
        self.program = director.Start(name, {'address': address, 'window': False, **options})

    def Path(self, name):
        return os.path.join(self.program.GetFolder(), name)

    def Begin(self, function, *arguments):
        Put(self.Path('call'), (function, arguments))

    def Finish(self):
        yield lambda: os.path.exists(self.Path('result')) or self.program.HasEnded(), 300.0
        return Take(self.Path('result'))

    def Call(self, function, *arguments):
        self.Begin(function, *arguments)
        return (yield from self.Finish())

    def End(self):
        """Fails if one of the game's scripts has."""
        self.Begin(None)
        yield self.program.HasEnded, 60.0
        assert 'Traceback' not in self.program.ReadOutput(), 'a script of %s has failed' % self.name


def CallAll(machines, function, *arguments):
    for machine in machines:
        machine.Begin(function, *arguments)
    results = []
    for machine in machines:
        results.append((yield from machine.Finish()))
    return results
