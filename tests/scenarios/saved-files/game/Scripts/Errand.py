"""A game without episodes."""
import App

g_iCoins = 0


def Initialize(kGame):
    pass


def Terminate(kGame):
    pass


class Clerk:
    def __init__(self):
        self.iHandled = 0
        self.kWrapper = App.RKPythonInstanceWrapper()
        self.kWrapper.SetPyWrapper(self)
        self.kWrapper.AddPythonMethodHandlerForInstance(App.ET_QUIT, 'Handle')

    def __getstate__(self):
        self.kWrapper.pContainingInstance = self
        return self.__dict__

    def Handle(self, kEvent):
        self.iHandled += 1


class Storm(Exception):
    def __init__(self, sWhere, iStrength):
        super().__init__(sWhere)
