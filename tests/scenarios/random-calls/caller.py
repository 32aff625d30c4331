"""Chooses script functions and their arguments at random, and writes each call down before it is made."""
import collections
import random
import re

import App
import Appc

NEVER_CALLED = {'Breakpoint'}  # stops the program on purpose
CLASSES_OF_STAGE = {'Director', 'Picture', 'Program', 'Stage'}

ODD_ARGUMENT_RATE = 0.06
CALLBACKS_PER_CALL = 12
FOCUSED_CLASSES = 2
KEPT_PER_CLASS = 24
ID_SEARCH_MARGIN = 3000  # how far beyond the highest known object ID new objects are looked for
AI_ID_SEARCH_MARGIN = 300

INTEGERS = ['0', '0', '1', '1', '2', '3', '4', '5', '8', '16', '100', '-1']
ODD_INTEGERS = ['-2', '255', '256', '32767', '65536', '1000000', '2147483647', '-2147483648', '4294967295']
REALS = ['0.0', '0.01', '0.1', '0.25', '0.5', '1.0', '1.0', '2.0', '10.0', '300.0', '-1.0']
ODD_REALS = ['1e-30', '1e5', '1e7', '1e9', '-1e9', '3e38', '-3e38', '1e300', 'float("nan")', 'float("inf")', '-float("inf")']
TEXTS = ['a', 'b', 'c', 'bridge', 'warp', 'player', 'Oriswell1', 'caller', 'caller.handler', 'caller.handler', 'handler',
         'data/RKL/Options.rkl', 'data/Models/Misc/Box.NIF', 'data/stars.tga', 'data/Movies/Loading.bik',
         'Lamplight.Lamplight', 'Lamplight.Episode1.Episode1', 'Lamplight.Episode1.Mission2.Mission2']
ODD_TEXTS = ['None', '""', '"%s%n%d"', '"x" * 5000', '"two\\nlines\\t"', '"a\\0b"', '"\\xe9\\u20ac"', '"../up"', '"."']
SCRIPT_VALUES = ['None', '1', '"a"', '["a", "b"]', '(1.0, 2.0)', '{}', 'handler', 'endless_list']

endless_list = []
endless_list.append(endless_list)

active_caller = None


def handler(*arguments):
    """Stands in for any callback: a handler, a script action, a condition. It makes calls inside the program's call."""
    if active_caller:
        active_caller.call_nested(arguments)
    return 0


def send_fighter(number):
    """Calls soon kill a fighter or take its AI away, and only such a tree has all built-in preprocessors."""
    import MissionLib
    from AI import Fighter
    player = App.Game_GetCurrentPlayer()
    fighter = MissionLib.PlaceShip(player.GetContainingSet(), 'Snuffer', 'Fighter %d' % number, (0, 100 + number, 0))
    fighter.SetAI(Fighter.CreateAI(fighter, MissionLib.AddNames(App.ObjectGroup(), player.GetName())))
    return fighter


Initialize = PreLoadAssets = OnIdle = Terminate = handler  # so this module can be a game, an episode or a mission


def classes_of(value):
    return [base.__name__ for base in type(value).__mro__]


def most_derived(value, casts):
    fitting = [cast for cast in (function(value) for function in casts) if cast]
    return max(fitting, key=lambda cast: len(type(cast).__mro__), default=None)


class Caller:
    """Arguments are chosen as Python expressions, so what is written down is exactly what runs."""

    def __init__(self, seed, focus, script):
        global active_caller
        active_caller = self
        self.random = random.Random(seed)
        self.script = script
        self.succeeded = 0
        self.depth = 0  # calls that wait for an argument to be made
        self.nesting = 0  # callbacks that are running
        self.nested_calls_left = 0  # until the next ordinary call: calls post events, whose handlers make calls
        self.names = {'App': App, 'Appc': Appc, 'handler': handler, 'endless_list': endless_list, 'send_fighter': send_fighter}
        self.variables = 0
        self.objects = collections.defaultdict(list)  # variable names, by the name of each class that they fit
        self.highest_id = self.highest_ai_id = 0
        self.texts = list(TEXTS)
        self.event_types = ['App.' + name for name in sorted(dir(App)) if name.startswith('ET_')]
        self.event_types.remove('App.ET_QUIT')

        self.functions = [name for name, value in sorted(vars(Appc).items())
                          if callable(value) and hasattr(value, 'argument_types') and name not in NEVER_CALLED
                          and name.partition('_')[0] not in CLASSES_OF_STAGE]
        self.focus = focus
        self.focused = []
        self.makers = collections.defaultdict(list)  # functions, by the class of their result
        self.methods = collections.defaultdict(list)  # functions, by the class of their first argument
        for name in self.functions:
            function = getattr(Appc, name)
            if not name.endswith('_Cast'):
                self.makers[function.result_type].append(name)
            if function.argument_types:
                self.methods[function.argument_types[0]].append(name)
        self.casts = [getattr(App, name) for name in self.functions
                      if name.endswith('_Cast') and getattr(Appc, name).argument_types == ('RKObject',)]
        self.linked = collections.defaultdict(list)
        for name, value in sorted(vars(App).items()):
            if name != 'globals' and not isinstance(value, type) and hasattr(value, 'thisown'):
                for class_name in classes_of(value):
                    self.linked[class_name].append('App.' + name)

    def listen_to_all_events(self):
        for event_type in self.event_types:
            self.run('App.g_kEventManager.AddBroadcastPythonFuncHandler(%s, None, "caller.handler")' % event_type)

    def stop(self):
        global active_caller
        active_caller = None

    # -- Objects ---------------------------------------------------------------------------------------------------

    def new_variable(self):
        self.variables += 1
        return 'v%d' % self.variables

    def keep(self, variable, value):
        if isinstance(value, (tuple, list)):
            for index, item in enumerate(value[:3]):
                if hasattr(item, 'thisown'):
                    self.keep('%s[%d]' % (variable, index), item)
        elif hasattr(value, 'thisown'):
            for class_name in classes_of(value):
                kept = self.objects[class_name]
                if len(kept) >= KEPT_PER_CLASS:
                    kept.pop(self.random.randrange(len(kept)))
                kept.append(variable)
        elif isinstance(value, str) and '_p_' in value:
            App.DeleteBuffer(value)  # a number behind a pointer is the script's to free
        elif isinstance(value, str) and 0 < len(value) < 60 and value not in self.texts:
            self.texts.append(value)  # names of sets, objects, fonts and sounds

    def collect_objects(self):
        """Picks up objects that the program made itself, each as its most derived class."""
        find = App.RKObject_GetRKObjectPtr
        living = [i for i in range(1, self.highest_id + ID_SEARCH_MARGIN) if find(i)]
        self.highest_id = living[-1]
        by_class = collections.defaultdict(list)
        for object_id in living:
            by_class[find(object_id).GetObjType()].append(object_id)
        for ids in by_class.values():
            object_id = self.random.choice(ids)
            class_name = type(most_derived(find(object_id), self.casts)).__name__
            self.run('App.%s_Cast(App.RKObject_GetRKObjectPtr(%d))' % (class_name, object_id))

        # AI nodes have IDs of their own.
        find = App.ArtificialIntelligence_GetAIByID
        nodes = {type(node): node_id for node_id in range(1, self.highest_ai_id + AI_ID_SEARCH_MARGIN) if (node := find(node_id))}
        self.highest_ai_id = max([self.highest_ai_id, *nodes.values()])
        for node_id in nodes.values():
            self.run('App.ArtificialIntelligence_GetAIByID(%d)' % node_id)

    def choose_object(self, class_name, chosen):
        if self.random.random() < ODD_ARGUMENT_RATE:
            anything = self.random.choice(self.objects['RKObject'])
            return self.random.choice(['None', 'None', 'App.ANY_TARGET', anything] + chosen[:1] * 2)
        if self.linked[class_name] and (not self.objects[class_name] or self.random.random() < 0.15):
            return self.random.choice(self.linked[class_name])
        if self.depth < 3 and self.makers[class_name] and (not self.objects[class_name] or self.random.random() < 0.2):
            self.call(self.random.choice(self.makers[class_name]))
        if not self.objects[class_name]:
            return 'None'
        kept = self.objects[class_name]  # some of them have been deleted; the newest are the likeliest to live
        variable = self.random.choice(kept if self.random.random() < 0.5 else kept[-3:])
        return variable + '.this' if self.random.random() < 0.05 else variable

    # -- Arguments -------------------------------------------------------------------------------------------------

    def choose_integer(self, function_name):
        roll = self.random.random()
        if roll < (0.8 if 'Handler' in function_name or 'EventType' in function_name else 0.05):
            common = ['App.ET_DELETE_OBJECT_PUBLIC', 'App.ET_NAME_CHANGE', 'App.ET_ENTERED_SET', 'App.ET_MOUSE']
            return self.random.choice(common if self.random.random() < 0.4 else self.event_types)
        if roll > (0.4 if 'ID' in function_name else 0.95):
            return str(self.random.randint(1, self.highest_id))
        return self.random.choice(INTEGERS)

    def choose_argument(self, kind, function_name, chosen):
        is_odd = self.random.random() < ODD_ARGUMENT_RATE
        if kind == 'int':
            return self.random.choice(ODD_INTEGERS) if is_odd else self.choose_integer(function_name)
        if kind == 'float':
            return self.random.choice(ODD_REALS if is_odd else REALS)
        if kind == 'char':
            return ascii(self.random.choice('a0 \n\0\xff'))
        if kind == 'str' and 'Handler' in function_name and not is_odd:
            return '"caller.handler"'
        if kind == 'str':
            return self.random.choice(ODD_TEXTS) if is_odd else ascii(self.random.choice(self.texts))
        if kind == 'bytearray':
            return 'bytearray(%d)' % self.random.choice([0, 3] if is_odd else [4, 64, 64, 600])
        if kind == '...':
            return self.random.choice(['"caller", "handler"', self.choose_argument('object', function_name, chosen)])
        if kind == 'object':
            some = self.random.choice(self.objects['RKObject'])
            return self.random.choice(SCRIPT_VALUES + [some, '[%s]' % some])
        return self.choose_object(kind, chosen)

    # -- Calls -----------------------------------------------------------------------------------------------------

    def run(self, expression):
        variable = self.new_variable()
        print('    ' * self.nesting + '%s = %s' % (variable, expression), file=self.script)
        try:
            self.names[variable] = eval(expression, self.names)
        except Exception:
            return False
        self.keep(variable, self.names[variable])
        return True

    def call(self, name, first=None):
        function = getattr(Appc, name)
        kinds = function.argument_types
        required = function.format.find('|')
        count = len(kinds) if required < 0 else self.random.randint(required, len(kinds))
        self.depth += 1
        chosen = [first] if first else []
        for kind in kinds[len(chosen):count]:
            chosen.append(self.choose_argument(kind, name, chosen))
        self.depth -= 1
        return self.run('App.%s(%s)' % (name, ', '.join(chosen)))

    def choose_focus(self):
        """Half of the calls go to a few classes at a time, so that they build on each other."""
        classes = (self.random.choice(self.functions).rpartition('_')[0] for _ in range(FOCUSED_CLASSES))
        pattern = self.focus or '^(%s)_' % '|'.join(classes)
        self.focused = [name for name in self.functions if re.search(pattern, name)]

    def call_any(self):
        self.nested_calls_left = CALLBACKS_PER_CALL
        is_focused = self.focused and self.random.random() < 0.5
        self.succeeded += self.call(self.random.choice(self.focused if is_focused else self.functions))

    def call_nested(self, arguments):
        """Works on what the callback was given, for the program is in the middle of something with it."""
        if self.nesting >= 2 or self.nested_calls_left <= 0:
            return
        self.nested_calls_left -= 1
        self.nesting += 1
        try:
            if arguments and isinstance(arguments[-1], App.RKEvent):
                arguments += (most_derived(App.RKObject_Cast(arguments[-1].GetDestination()), self.casts),)
            for index, argument in enumerate(arguments):
                if not hasattr(argument, 'thisown'):
                    continue
                variable = self.new_variable()
                print('    ' * self.nesting + '%s = arguments[%d]' % (variable, index), file=self.script)
                self.names[variable] = argument
                methods = [name for class_name in classes_of(argument) for name in self.methods[class_name]]
                deleting = [name for name in methods if name.startswith('delete_')]
                if methods:
                    self.call(self.random.choice(deleting if deleting and self.random.random() < 0.2 else methods), variable)
            self.call(self.random.choice(self.functions))
        finally:
            self.nesting -= 1
