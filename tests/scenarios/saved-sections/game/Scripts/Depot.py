"""A game without episodes, and the variables that it keeps."""
import App

NonSerializedObjects = ('g_lHeard',)
g_lHeard = []


def Initialize(kGame):
    pass


def Terminate(kGame):
    pass


def Hear(kAction, sWhat):
    g_lHeard.append(sWhat)
    return 0


class Clerk:
    """Works in the background."""

    def __init__(self):
        self.iRounds = 0
        self.kProcess = App.PythonMethodProcess()
        self.kProcess.SetInstance(self)
        self.kProcess.SetFunction('Work')
        self.kProcess.SetPriority(App.TimeSliceProcess.UNSTOPPABLE)
        self.kProcess.SetDelay(0.25)

    def Work(self, fDeadline):
        self.iRounds += 1
