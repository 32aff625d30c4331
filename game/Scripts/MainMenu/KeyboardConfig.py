"""The page on which the player gives the game's actions other keys."""
import App
import DefaultKeyboardBinding
from MainMenu import Widgets

# The actions whose event carries a number.
NUMBERED = {
    "ZOOM_IN": (App.ET_INPUT_ZOOM, DefaultKeyboardBinding.ZOOM_IN),
    "ZOOM_OUT": (App.ET_INPUT_ZOOM, DefaultKeyboardBinding.ZOOM_OUT),
    "GREEN_ALERT": (App.ET_SET_ALERT_LEVEL, App.ShipClass.GREEN_ALERT),
    "YELLOW_ALERT": (App.ET_SET_ALERT_LEVEL, App.ShipClass.YELLOW_ALERT),
    "RED_ALERT": (App.ET_SET_ALERT_LEVEL, App.ShipClass.RED_ALERT),
}
SPEEDS = tuple("SPEED_%d" % i for i in range(10))
NUMBERED.update((sSpeed, (App.ET_INPUT_SET_IMPULSE, i)) for i, sSpeed in enumerate(SPEEDS))

# Every other action is an event type without its prefix. The text key is "Key " and the action. The first group has no heading.
GROUPS = (
    (None, ("TURN_LEFT", "TURN_RIGHT", "TURN_UP", "TURN_DOWN", "ROLL_LEFT", "ROLL_RIGHT", "INTERCEPT")),
    ("Speed Keys", ("INCREASE_SPEED", "DECREASE_SPEED") + SPEEDS),
    ("Weapon Keys", ("FIRE_PRIMARY", "FIRE_SECONDARY", "FIRE_TERTIARY", "FIRE_TRACTOR", "TOGGLE_PICK_FIRE")),
    ("Target Keys", ("TARGET_NEXT", "TARGET_PREV", "TARGET_NEAREST", "TARGET_NEXT_ENEMY", "CLEAR_TARGET")),
    ("Crew Keys", ("TALK_TO_HELM", "TALK_TO_TACTICAL", "TALK_TO_XO", "TALK_TO_SCIENCE", "TALK_TO_ENGINEERING",
                   "GREEN_ALERT", "YELLOW_ALERT", "RED_ALERT")),
    ("View Keys", ("TOGGLE_BRIDGE_AND_TACTICAL", "TOGGLE_MAP_MODE", "TOGGLE_CINEMATIC_MODE", "CYCLE_CAMERA", "ZOOM_IN", "ZOOM_OUT",
                   "REVERSE_CHASE", "ZOOM_TARGET", "FIRSTPERSON", "CHASE_PLAYER", "CHASE_NEXT", "ALLOW_CAMERA_ROTATION",
                   "SKIP_EVENTS")),
    ("View Screen Keys", ("VIEWSCREEN_FORWARD", "VIEWSCREEN_BACKWARD", "VIEWSCREEN_LEFT", "VIEWSCREEN_RIGHT", "VIEWSCREEN_UP",
                          "VIEWSCREEN_DOWN", "VIEWSCREEN_TARGET")),
    ("Cinematic Keys", ("CINEMATIC_DROPANDWATCH", "CINEMATIC_CHASE", "CINEMATIC_TARGET", "CINEMATIC_WIDETARGET",
                        "CINEMATIC_FREEORBIT", "CINEMATIC_TORPCAM", "CINEMATIC_1", "CINEMATIC_2")),
    ("Match Keys", ("TOGGLE_SCORE_WINDOW", "TOGGLE_CHAT_WINDOW", "SELF_DESTRUCT")),
)
ONE_VIEW_ONLY = ("View Screen Keys", "Cinematic Keys")     # a key may have a task in each of these views
RESERVED_KEYS = (App.WC_ESCAPE, App.WC_TAB, App.WC_F11, App.WC_F12, App.WC_PRINTSCREEN, App.WC_LBUTTON)

g_sAction = None    # that waits for its new key
g_iPressedKey = None


def Name(sAction):
    return Widgets.Text("Key " + sAction).GetCString()


def IsHeld(sAction):
    """Whether it lasts as long as its key is down."""
    return any(getattr(App, "ET_INPUT_" + sAction, None) == eType for kKey, eType in DefaultKeyboardBinding.HELD)


def GetBindings(sAction):
    """The key state, event type, event kind and value of each. Turning and firing last as long as the key is down, so they
    take two: with only the first the ship would turn for ever."""
    kKeys, kStates = App.KeyboardBinding, App.RKKeyboardEvent
    if sAction in NUMBERED:
        eType, kNumber = NUMBERED[sAction]
        return [(kStates.KS_KEYDOWN, eType, kKeys.GET_INT_EVENT if isinstance(kNumber, int) else kKeys.GET_FLOAT_EVENT, kNumber)]
    eType = getattr(App, "ET_INPUT_" + sAction)
    if IsHeld(sAction):
        return [(kStates.KS_KEYDOWN, eType, kKeys.GET_BOOL_EVENT, 1), (kStates.KS_KEYUP, eType, kKeys.GET_BOOL_EVENT, 0)]
    return [(kStates.KS_KEYDOWN, eType, kKeys.GET_EVENT, 0)]


def GetKey(sAction):
    """-1 for none."""
    return App.g_kKeyboardBinding.FindKey(*GetBindings(sAction)[0][1:])


def CreatePage():
    kPage = App.RKPane_Create(1.0, 1.0)
    kList = Widgets.AddListWindow(kPage, "Keys")
    for sHeading, tActions in GROUPS:
        if sHeading:
            Widgets.AddHeading(kList, Widgets.Text(sHeading))
        for sAction in tActions:
            AddRow(kList, sAction)
    Widgets.AddHeading(kList, Widgets.Text("All Keys"))
    kList.AddChild(App.HXButton_CreateW(Widgets.Text("Restore Keys"), Widgets.CreateCommand("KeyboardConfig.AskToRestore")))
    return kPage


def AddRow(kList, sAction):
    """The action on the left, its key on the right."""
    kButton = App.HXButton_Create(Name(sAction), Widgets.CreateCommand("KeyboardConfig.AskForKey", sAction))
    kList.AddChild(kButton, 0.0, 0.0, 0)
    kButton.Resize(kList.GetWidth(), 0.0, 0)
    iKey = GetKey(sAction)
    kName = App.g_kInputManager.GetDisplayStringFromUnicode(iKey) if iKey >= 0 else Widgets.Text("No Key")
    Widgets.AddNote(kButton, kName)


def AskForKey(sAction):
    global g_sAction, g_iPressedKey
    g_sAction, g_iPressedKey = sAction, None
    Widgets.GetDialog().Run(None, Widgets.Fill("Press Key", Name(sAction)), None, None, Widgets.Text("Cancel"), None)
    Widgets.GetDialog().SetAsKeyboardConfig(1)


def NewKeySelected(kEvent):
    """Receives each key's press, character and release. The key is bound at its release, or it would act at once; and only
    if its press came here too, which that of the Enter key that opened the dialog did not."""
    global g_iPressedKey
    iKey, eState = kEvent.GetUnicode(), kEvent.GetKeyState()
    if eState == App.RKKeyboardEvent.KS_KEYDOWN and iKey not in RESERVED_KEYS:
        g_iPressedKey = iKey
    elif eState == App.RKKeyboardEvent.KS_KEYUP and g_iPressedKey and GetPlainKey(iKey) == GetPlainKey(g_iPressedKey):
        Widgets.GetDialog().Cancel()
        lLosers = Bind(g_sAction, GetNewKey(g_iPressedKey))
        KeysChanged()
        if lLosers:
            Widgets.TellText(Widgets.Fill("Key Taken", '", "'.join(Name(sAction) for sAction in lLosers)))


def GetNewKey(iKey):
    """The commands that Ctrl and Alt make are keys of their own, and so is a default key that takes Shift, like "=" on a German
    keyboard. But none is for an action that lasts as long as its key is down."""
    bOwn = iKey >= App.WC_PRIVATE_USE_START or chr(iKey) in dict(DefaultKeyboardBinding.PRESSED)
    return iKey if bOwn and not IsHeld(g_sAction) else GetPlainKey(iKey)


def GetPlainKey(iKey):
    """The key that types this character, whatever Shift, Ctrl or Alt made of it. The player may release them first."""
    return App.g_kInputManager.GetUnicodeKey(App.g_kInputManager.GetScanCode(iKey), 0) or iKey


def FindLosers(sAction, iKey):
    """The other actions that the key had. The menus are none: in them it does nothing else."""
    sGroup = next(sHeading for sHeading, tActions in GROUPS if sAction in tActions)
    return [sOther for sHeading, tActions in GROUPS for sOther in tActions
            if sOther != sAction and GetKey(sOther) == iKey
            and (sHeading == sGroup or not {sHeading, sGroup} <= set(ONE_VIEW_ONLY))]


def Bind(sAction, iKey):
    """Returns the actions that lose the key."""
    lLosers = FindLosers(sAction, iKey)
    for sOther in lLosers + [sAction]:
        for tBinding in GetBindings(sOther):
            App.g_kKeyboardBinding.ClearBinding(*tBinding[1:])
    for tBinding in GetBindings(sAction):
        App.g_kKeyboardBinding.BindKey(iKey, *tBinding)
    return lLosers


def AskToRestore():
    Widgets.Ask("Restore Keys Prompt", "Restore", Widgets.CreateCommand("KeyboardConfig.Restore"))


def Restore():
    App.g_kKeyboardBinding.RebuildMappingFromFile("DefaultKeyboardBinding")
    KeysChanged()


def KeysChanged():
    App.g_kEventManager.AddEvent(Widgets.CreateCommand("mainmenu.Rebuild"))
    App.g_kKeyboardBinding.GenerateMappingFile()
