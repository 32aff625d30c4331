"""The keyboard's layout: what each key types, alone and with Shift, AltGr, Ctrl or Alt.

A key types nothing where a list lacks it, so each list gets every key. Of several keys with the same character the one
registered last is taken for its own: that is the key that a binding for the character names.
"""
import App

g_pcLayout = 'American'  # or 'German'

# The keys with characters, row by row from the left. The key between Shift and Z stands only on European keyboards.
ROWS = (
    (App.KY_EU_LEFT, *range(App.KY_Z, App.KY_SLASH + 1)),
    (*range(App.KY_A, App.KY_QUOTE + 1), App.KY_SEPARATOR),
    tuple(range(App.KY_Q, App.KY_CLOSE_BRACKET + 1)),
    (App.KY_BACKQUOTE, *range(App.KY_1, App.KY_EQUALS + 1)),
)

# What these rows type; a blank is the same as without the modifier.
LAYOUTS = {
    'American': {
        0: ('\\zxcvbnm,./', "asdfghjkl;'\\", 'qwertyuiop[]', '`1234567890-='),
        App.KY_SHIFT: ('|ZXCVBNM<>?', 'ASDFGHJKL:"|', 'QWERTYUIOP{}', '~!@#$%^&*()_+'),
    },
    'German': {
        0: ('<yxcvbnm,.-', 'asdfghjklöä#', 'qwertzuiopü+', '^1234567890ß´'),
        App.KY_ALTGR: ('|      µ   ', '            ', '@ €        ~', '  ²³   {[]}\\ '),
        App.KY_SHIFT: ('>YXCVBNM;:_', "ASDFGHJKLÖÄ'", 'QWERTZUIOPÜ*', '°!"§$%&/()=?`'),
    },
}

# Dead keys. The accented letters of each are in the order of PLAIN_LETTERS.
PLAIN_LETTERS = 'aeiouAEIOU'
ACCENTS = {
    'American': {},
    'German': {'^': 'âêîôûÂÊÎÔÛ', '´': 'áéíóúÁÉÍÓÚ', '`': 'àèìòùÀÈÌÒÙ'},
}

# The other keys: what they type, and their names. Left and right of one kind count as one key, the left one.
OTHERS = (
    ('ESCAPE', 'Escape'), ('BACKSPACE', 'Backspace'), ('TAB', 'Tab'), ('RETURN', 'Return'), ('SPACE', 'Space'),
    ('SHIFT', 'Shift'), ('CTRL', 'Ctrl'), ('ALT', 'Alt'), ('ALTGR', 'AltGr'), ('CAPSLOCK', 'Caps Lock'),
    ('LEFT', 'Left'), ('UP', 'Up'), ('RIGHT', 'Right'), ('DOWN', 'Down'),
    ('PRINTSCREEN', 'Print Screen'), ('SCROLL', 'Scroll Lock'), ('PAUSE', 'Pause'),
    ('INSERT', 'Insert'), ('DELETE', 'Delete'), ('HOME', 'Home'), ('END', 'End'),
    ('PAGEUP', 'Page Up'), ('PAGEDOWN', 'Page Down'), ('NUMLOCK', 'Num Lock'),
    *(('F%d' % n, 'F%d' % n) for n in range(1, 13)),
    *(('NUMPAD%d' % n, 'Num %d' % n) for n in range(10)),
    ('DECIMAL', 'Num .'), ('ADD', 'Num +'), ('SUBTRACT', 'Num -'), ('MULTIPLY', 'Num *'), ('DIVIDE', 'Num /'),
    ('NUMPADENTER', 'Num Enter'),
    ('SCROLL_WHEEL_UP', 'Wheel Up'), ('SCROLL_WHEEL_DOWN', 'Wheel Down'),
    ('LBUTTON', 'Left Button'), ('MBUTTON', 'Middle Button'), ('RBUTTON', 'Right Button'),
)


def CodeOf(sCharacter):
    """The program's code of a character: its own, but for the euro."""
    return App.WC_EURO_SIGN if sCharacter == '€' else ord(sCharacter)


def NameOf(iCode):
    """A letter's name is the capital, where there is one."""
    sCapital = chr(iCode).upper()
    return sCapital if len(sCapital) == 1 and ord(sCapital) < 256 else chr(iCode)


def Register(iCode, iKey, sName, iModifier):
    App.globals.g_kInputManager.RegisterUnicodeKey(iCode, iKey, None, sName, iModifier)


def MapOthers(iModifier):
    for sKey, sName in OTHERS:
        Register(getattr(App, 'WC_' + sKey), getattr(App, 'KY_' + sKey), sName, iModifier)


def MapCharacters(iModifier, lTyped):
    """The list of a modifier that types other characters."""
    MapOthers(iModifier)
    for lKeys, sTyped, sPlain in zip(ROWS, lTyped, LAYOUTS[g_pcLayout][0]):
        for iKey, sCharacter, sAlone in zip(lKeys, sTyped, sPlain):
            iCode = CodeOf(sCharacter if sCharacter != ' ' else sAlone)
            Register(iCode, iKey, NameOf(iCode), iModifier)


def MapCommands(iModifier, sModifier):
    """The list of Ctrl or Alt, which make commands of letters, digits and function keys."""
    MapCharacters(iModifier, LAYOUTS[g_pcLayout][0])
    dKeys = {'F%d' % n: getattr(App, 'KY_F%d' % n) for n in range(1, 13)}
    for lKeys, sPlain in zip(ROWS, LAYOUTS[g_pcLayout][0]):
        dKeys.update((sCharacter.upper(), iKey) for iKey, sCharacter in zip(lKeys, sPlain))
    for sKey, iKey in dKeys.items():
        iCode = getattr(App, 'WC_%s_%s' % (sModifier.upper(), sKey), None)
        if iCode is not None:
            Register(iCode, iKey, sModifier + '+' + sKey, iModifier)


def MapScancodes():
    # Of two modifiers held together, the one whose list was made first counts.
    for iModifier, lTyped in LAYOUTS[g_pcLayout].items():
        if iModifier not in (0, App.KY_SHIFT):
            MapCharacters(iModifier, lTyped)
    MapCommands(App.KY_CTRL, 'Ctrl')
    MapCommands(App.KY_ALT, 'Alt')
    MapCharacters(App.KY_SHIFT, LAYOUTS[g_pcLayout][App.KY_SHIFT])
    MapCharacters(0, LAYOUTS[g_pcLayout][0])
    for sAccent, sLetters in ACCENTS[g_pcLayout].items():
        for sLetter, sResult in zip(PLAIN_LETTERS + ' ', sLetters + sAccent):
            App.globals.g_kInputManager.RegisterDeadKey(CodeOf(sAccent), CodeOf(sLetter), CodeOf(sResult))
