"""Three people chat in their consoles."""
import App


def Type(line):
    Console().EvalString(line)


def Console():
    return App.ConsoleWindow_Cast(App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_CONSOLE)).GetConsole()


def Lines():
    console = Console()
    lines = [App.RKParagraph_Cast(console.GetNthChild(i)) for i in range(console.GetNumChildren())]
    return [line.GetCString() for line in lines if line]


def Chat(stage, address, words=None, after=None):
    yield 2
    if not address: # a second call replaces the connection of the first
        Type('Chat(None)')
        yield 5
    Type('Chat(%r)' % address)
    yield 1
    yield lambda: 'Network connection completed.' in Lines(), 5.0
    stage.Log('is there')
    yield lambda: stage.HasLogged('second: is there'), 10.0
    yield 1.0
    if after:
        yield lambda: after in Lines(), 10.0
    if words:
        Type('Say(%r)' % words)
    yield lambda: any('client: hi' in line for line in Lines()), 10.0
    yield 1.0
    for line in Lines():
        if ': ' in line:
            stage.Log('"%s"' % line)
    yield 1.0


def host(stage):
    yield from Chat(stage, None, 'hello')


def first(stage):
    yield from Chat(stage, '127.0.0.2', 'hi', 'host: hello')


def second(stage):
    yield from Chat(stage, '127.0.0.2')


def direct(director):
    for part, address in (('host', '127.0.0.2'), ('first', '127.0.0.3'), ('second', '127.0.0.4')):
        director.Start(part, {'address': address, 'window': False})
        yield lambda: director.HasLogged(part + ': is there'), 10.0
