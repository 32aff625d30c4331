"""The default keys. What the player changes stands in KeyboardBinding.py, which the program writes."""
import App

# Fired once, when the key goes down. In matches an event with a number carries it.
PRESSED = (
    (App.WC_ESCAPE, App.ET_INPUT_TOGGLE_OPTIONS),
    (App.WC_F11, App.ET_INPUT_DEBUG_TOGGLE_EDIT_MODE),
    (App.WC_F12, App.ET_INPUT_TOGGLE_CONSOLE),
    (App.WC_PRINTSCREEN, App.ET_INPUT_PRINT_SCREEN),
    (App.WC_TAB, App.ET_INPUT_TAB_FOCUS_CHANGE),
    (App.WC_SPACE, App.ET_INPUT_TOGGLE_BRIDGE_AND_TACTICAL),
    ('m', App.ET_INPUT_TOGGLE_MAP_MODE),
    ('k', App.ET_INPUT_TOGGLE_CINEMATIC_MODE),
    ('l', App.ET_INPUT_TOGGLE_SCORE_WINDOW),
    (App.WC_F10, App.ET_INPUT_TOGGLE_CHAT_WINDOW),
    (App.WC_BACKSPACE, App.ET_INPUT_SKIP_EVENTS),
    (App.WC_ALT_P, App.ET_INPUT_SELF_DESTRUCT),     # in a match, after a question

    (App.WC_F1, App.ET_INPUT_TALK_TO_HELM),
    (App.WC_F2, App.ET_INPUT_TALK_TO_TACTICAL),
    (App.WC_F3, App.ET_INPUT_TALK_TO_XO),
    (App.WC_F4, App.ET_INPUT_TALK_TO_SCIENCE),
    (App.WC_F5, App.ET_INPUT_TALK_TO_ENGINEERING),

    ('t', App.ET_INPUT_TARGET_NEXT),
    ('y', App.ET_INPUT_TARGET_PREV),
    ('n', App.ET_INPUT_TARGET_NEAREST),
    ('h', App.ET_INPUT_TARGET_NEXT_ENEMY),
    ('u', App.ET_INPUT_CLEAR_TARGET),
    ('j', App.ET_INPUT_TOGGLE_PICK_FIRE),
    ('i', App.ET_INPUT_INTERCEPT),

    ('c', App.ET_INPUT_CYCLE_CAMERA),
    ('v', App.ET_INPUT_REVERSE_CHASE),
    ('z', App.ET_INPUT_ZOOM_TARGET),
    (App.WC_INSERT, App.ET_INPUT_FIRSTPERSON),
    (App.WC_HOME, App.ET_INPUT_CHASE_PLAYER),
    (App.WC_END, App.ET_INPUT_CHASE_NEXT),

    # The number pad chooses the camera in the cinematic view, and the view screen's direction on the bridge.
    (App.WC_NUMPAD1, App.ET_INPUT_CINEMATIC_DROPANDWATCH),
    (App.WC_NUMPAD2, App.ET_INPUT_CINEMATIC_CHASE),
    (App.WC_NUMPAD3, App.ET_INPUT_CINEMATIC_TARGET),
    (App.WC_NUMPAD4, App.ET_INPUT_CINEMATIC_TORPCAM),
    (App.WC_NUMPAD5, App.ET_INPUT_CINEMATIC_WIDETARGET),
    (App.WC_NUMPAD6, App.ET_INPUT_CINEMATIC_FREEORBIT),
    (App.WC_NUMPAD7, App.ET_INPUT_CINEMATIC_1),
    (App.WC_NUMPAD8, App.ET_INPUT_CINEMATIC_2),
    (App.WC_NUMPAD8, App.ET_INPUT_VIEWSCREEN_FORWARD),
    (App.WC_NUMPAD2, App.ET_INPUT_VIEWSCREEN_BACKWARD),
    (App.WC_NUMPAD4, App.ET_INPUT_VIEWSCREEN_LEFT),
    (App.WC_NUMPAD6, App.ET_INPUT_VIEWSCREEN_RIGHT),
    (App.WC_NUMPAD9, App.ET_INPUT_VIEWSCREEN_UP),
    (App.WC_NUMPAD3, App.ET_INPUT_VIEWSCREEN_DOWN),
    (App.WC_NUMPAD5, App.ET_INPUT_VIEWSCREEN_TARGET),

    ('=', App.ET_INPUT_INCREASE_SPEED),
    ('-', App.ET_INPUT_DECREASE_SPEED),
    (App.WC_LEFT, App.ET_INPUT_CLOSE_MENU),
)

# Fired with 1 when the key goes down and with 0 when it comes up.
HELD = (
    ('f', App.ET_INPUT_FIRE_PRIMARY),
    ('x', App.ET_INPUT_FIRE_SECONDARY),
    ('g', App.ET_INPUT_FIRE_TERTIARY),
    ('b', App.ET_INPUT_FIRE_TRACTOR),
    ('a', App.ET_INPUT_TURN_LEFT),
    ('d', App.ET_INPUT_TURN_RIGHT),
    ('w', App.ET_INPUT_TURN_UP),
    ('s', App.ET_INPUT_TURN_DOWN),
    ('q', App.ET_INPUT_ROLL_LEFT),
    ('e', App.ET_INPUT_ROLL_RIGHT),
    ('r', App.ET_INPUT_ALLOW_CAMERA_ROTATION),
)

# A step in and the step out that undoes it.
ZOOM_IN, ZOOM_OUT = 0.4, -0.5

ALERTS = ((App.WC_F7, App.ShipClass.GREEN_ALERT), (App.WC_F8, App.ShipClass.YELLOW_ALERT), (App.WC_F9, App.ShipClass.RED_ALERT))

# Menus: down and up through the items, and the chosen one.
STEPS = ((App.WC_SCROLL_WHEEL_DOWN, 1), (App.WC_SCROLL_WHEEL_UP, -1), (App.WC_DOWN, 1), (App.WC_UP, -1), (App.WC_RETURN, 0))


def Initialize():
    kKeys, kStates = App.g_kKeyboardBinding, App.RKKeyboardEvent
    for kKey, eType in PRESSED:
        kKeys.BindKey(CodeOf(kKey), kStates.KS_KEYDOWN, eType, kKeys.GET_EVENT)
    for kKey, eType in HELD:
        kKeys.BindKey(CodeOf(kKey), kStates.KS_KEYDOWN, eType, kKeys.GET_BOOL_EVENT, 1)
        kKeys.BindKey(CodeOf(kKey), kStates.KS_KEYUP, eType, kKeys.GET_BOOL_EVENT, 0)
    for iKey, eLevel in ALERTS:
        kKeys.BindKey(iKey, kStates.KS_KEYDOWN, App.ET_SET_ALERT_LEVEL, kKeys.GET_INT_EVENT, eLevel)
    for iKey, fAmount in ((App.WC_PAGEUP, ZOOM_IN), (App.WC_PAGEDOWN, ZOOM_OUT)):
        kKeys.BindKey(iKey, kStates.KS_KEYDOWN, App.ET_INPUT_ZOOM, kKeys.GET_FLOAT_EVENT, fAmount)
    for iKey, iStep in STEPS:
        kKeys.BindKey(iKey, kStates.KS_KEYDOWN, App.ET_INPUT_SELECT_OPTION, kKeys.GET_INT_EVENT, iStep)
    for i in range(10): # speed, in ninths of the most
        kKeys.BindKey(CodeOf(str(i)), kStates.KS_KEYDOWN, App.ET_INPUT_SET_IMPULSE, kKeys.GET_INT_EVENT, i)


def CodeOf(kKey):
    return ord(kKey) if isinstance(kKey, str) else kKey
