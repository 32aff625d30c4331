"""The page on which the player gives the game's actions other keys."""
import App
import DefaultKeyboardBinding
from MainMenu import Widgets

# Each action is an event type without its prefix; its text key is "Key " and that name. The first group has no heading.
GROUPS = (
    (None, ("TURN_LEFT", "TURN_RIGHT", "TURN_UP", "TURN_DOWN", "ROLL_LEFT", "ROLL_RIGHT", "INCREASE_SPEED", "DECREASE_SPEED",
            "INTERCEPT")),
    ("Weapon Keys", ("FIRE_PRIMARY", "FIRE_SECONDARY", "FIRE_TERTIARY", "FIRE_TRACTOR", "TOGGLE_PICK_FIRE")),
    ("Target Keys", ("TARGET_NEXT", "TARGET_PREV", "TARGET_NEAREST", "TARGET_NEXT_ENEMY", "CLEAR_TARGET")),
    ("View Keys", ("TOGGLE_BRIDGE_AND_TACTICAL", "TOGGLE_MAP_MODE", "TOGGLE_CINEMATIC_MODE", "CYCLE_CAMERA", "REVERSE_CHASE",
                   "ZOOM_TARGET", "FIRSTPERSON", "CHASE_PLAYER", "CHASE_NEXT", "ALLOW_CAMERA_ROTATION", "SKIP_EVENTS")),
    ("Crew Keys", ("TALK_TO_HELM", "TALK_TO_TACTICAL", "TALK_TO_XO", "TALK_TO_SCIENCE", "TALK_TO_ENGINEERING", "TALK_TO_GUEST")),
    ("Match Keys", ("TOGGLE_SCORE_WINDOW", "TOGGLE_CHAT_WINDOW")),
)
RESERVED_KEYS = (App.WC_ESCAPE, App.WC_TAB, App.WC_F11, App.WC_F12, App.WC_PRINTSCREEN, App.WC_LBUTTON)

g_sAction = None    # that waits for its new key
g_iPressedKey = None


def GetBindings(sAction):
    """The key state, event type, event kind and value of each. Turning and firing last as long as the key is down, so they
    take two: with only the first the ship would turn for ever."""
    eType, kKeys, kStates = getattr(App, "ET_INPUT_" + sAction), App.KeyboardBinding, App.RKKeyboardEvent
    if any(eType == eHeld for kKey, eHeld in DefaultKeyboardBinding.HELD):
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
    kButton = App.HXButton_CreateW(Widgets.Text("Key " + sAction), Widgets.CreateCommand("KeyboardConfig.AskForKey", sAction))
    kList.AddChild(kButton, 0.0, 0.0, 0)
    kButton.Resize(kList.GetWidth(), 0.0, 0)
    iKey = GetKey(sAction)
    kName = App.g_kInputManager.GetDisplayStringFromUnicode(iKey) if iKey >= 0 else Widgets.Text("No Key")
    kKey = App.RKParagraph_CreateW(kName, 1.0, App.globals.g_kTitleColor)
    kCaptionPane = kButton.GetText().GetParent()
    kCaptionPane.AddChild(kKey, kCaptionPane.GetWidth() - kKey.GetWidth() - 2 * App.globals.DEFAULT_HX_INDENT_HORIZ,
                          kButton.GetText().GetTop(), 0)


def AskForKey(sAction):
    global g_sAction, g_iPressedKey
    g_sAction, g_iPressedKey = sAction, None
    sQuestion = Widgets.Text("Press Key").GetCString().replace("%s", Widgets.Text("Key " + sAction).GetCString())
    Widgets.GetDialog().Run(None, App.RKString(sQuestion), None, None, Widgets.Text("Cancel"), None)
    Widgets.GetDialog().SetAsKeyboardConfig(1)


def NewKeySelected(kEvent):
    """Receives each key's press, character and release. The key is bound at its release, or it would act at once; and only
    if its press came here too, which that of the Enter key that opened the dialog did not."""
    global g_iPressedKey
    iKey, eState = kEvent.GetUnicode(), kEvent.GetKeyState()
    if eState == App.RKKeyboardEvent.KS_KEYDOWN and iKey not in RESERVED_KEYS:
        g_iPressedKey = iKey
    elif eState == App.RKKeyboardEvent.KS_KEYUP and iKey == g_iPressedKey:
        Widgets.GetDialog().Cancel()
        Bind(g_sAction, iKey)
        KeysChanged()


def Bind(sAction, iKey):
    """Another action loses the key. The menus do not: a player may steer with the arrow keys."""
    for sHeading, tActions in GROUPS:
        for sOther in tActions:
            if sOther == sAction or GetKey(sOther) == iKey:
                for tBinding in GetBindings(sOther):
                    App.g_kKeyboardBinding.ClearBinding(*tBinding[1:])
    for tBinding in GetBindings(sAction):
        App.g_kKeyboardBinding.BindKey(iKey, *tBinding)


def AskToRestore():
    Widgets.Ask("Restore Keys Prompt", "Restore", Widgets.CreateCommand("KeyboardConfig.Restore"))


def Restore():
    App.g_kKeyboardBinding.RebuildMappingFromFile("DefaultKeyboardBinding")
    KeysChanged()


def KeysChanged():
    App.g_kEventManager.AddEvent(Widgets.CreateCommand("mainmenu.Rebuild"))
    App.g_kKeyboardBinding.GenerateMappingFile()
