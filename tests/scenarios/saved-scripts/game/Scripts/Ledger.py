"""Something of everything that a mission may keep."""
import App

NonSerializedObjects = ['g_lForgotten']


class Clerk:
    """Hears events through a wrapper of its own, which comes back with its handlers."""

    def __init__(self, name):
        self.name = name
        self.heard = 0
        self.wrapper = App.RKPythonInstanceWrapper()
        self.wrapper.SetPyWrapper(self)
        self.wrapper.AddPythonMethodHandlerForInstance(App.ET_QUIT, 'Hear')

    def __getstate__(self):
        self.wrapper.pContainingInstance = self
        return self.__dict__

    def Hear(self, event):
        self.heard = self.heard + 1


class Berth(App.RKPoint3):
    """A place with a name."""


def Fill():
    global g_lFirst, g_lSecond, g_pcName, g_pcHigh, g_dCargo, g_bOpen, g_lForgotten
    global g_kBerth, g_kPaint, g_kPlan, g_kSign, g_kEvents, g_kClerk, g_kPost
    g_lFirst = g_lSecond = [1, App.NiPoint3_Length, App.RKEvent_Cast]
    g_pcName, g_pcHigh = '\u00e9', chr(200)
    g_dCargo = {'oats': 3, ('a', 1): None, 'weights': (1.5, b'\xff')}
    g_bOpen = True
    g_lForgotten = [1]
    g_kBerth = Berth()
    g_kBerth.name = 'north'
    g_kBerth.SetXYZ(1, 2, 3)
    g_kPaint = App.RKColorA()
    g_kPaint.SetRGBA(0.25, 0.5, 0.75, 1)
    g_kPlan = App.RKRect(0.25, 0, 1, 0.5)
    g_kSign = App.RKString('Harbour')
    g_kEvents = App.g_kEventManager
    g_kClerk = Clerk('Pim')
    g_kClerk.helper = Clerk('Adda')
    g_kPost = g_kClerk.wrapper
    g_kPost.SetAttrInt(7, 42)


def Describe():
    """One line for the plain values, one for the others."""
    names = 'g_lFirst', 'g_pcName', 'g_pcHigh', 'g_dCargo', 'g_bOpen', 'g_lForgotten'
    plain = [ascii(globals().get(name)) for name in names]
    plain.append('shared' if g_lFirst is g_lSecond else 'two lists')
    event = App.RKEvent_Create()
    event.SetEventType(App.ET_QUIT)
    event.SetDestination(g_kClerk.helper.wrapper)
    g_kEvents.AddEvent(event)
    objects = [g_kBerth.name, g_kBerth.x, g_kBerth.y, g_kBerth.z, g_kPaint.r, g_kPaint.b, g_kPlan.GetRight(),
               g_kPlan.GetBottom(), g_kSign.GetCString(), g_kClerk.name, g_kClerk.helper.name, g_kPost.GetAttrInt(7),
               g_kPost == g_kClerk.wrapper]
    return [' '.join(plain), ' '.join(map(str, objects))]


def Heard():
    return g_kClerk.heard, g_kClerk.helper.heard
