"""The base of conditions that look at the game at certain times."""
import App

CHECK_INTERVAL = 0.25   # seconds of game time, for what no event tells


class TimedCondition:
    """Calls Check when the condition is activated, and again whenever the subclass has asked for it with CheckAfter.

    Each timer fires once, so a condition that is deleted leaves nothing running."""

    def __init__(self, pCodeCondition):
        self.pCodeCondition = pCodeCondition
        self.iTimer = App.NULL_ID
        self.kWrapper = App.RKPythonInstanceWrapper()
        self.kWrapper.SetPyWrapper(self)
        self.kWrapper.AddPythonMethodHandlerForInstance(App.ET_AI_TIMER, "HandleTimer")

    def __getstate__(self):
        self.kWrapper.pContainingInstance = self
        return self.__dict__

    def Activate(self):
        self.Check()

    def Deactivate(self):
        self.StopTimer()

    def Check(self):
        """Sets the status of the condition."""
        raise NotImplementedError

    def CheckAfter(self, fSeconds):
        self.StopTimer()
        kEvent = App.RKEvent_Create()
        kEvent.SetEventType(App.ET_AI_TIMER)
        kEvent.SetDestination(self.kWrapper)
        kTimer = App.RKTimer_Create()
        kTimer.SetTimerStart(App.g_kVeldanModule.GetGameTime() + fSeconds)
        kTimer.SetEvent(kEvent)
        App.g_kTimerManager.AddTimer(kTimer)
        self.iTimer = kTimer.GetObjID()

    def StopTimer(self):
        App.g_kTimerManager.DeleteTimer(self.iTimer)
        self.iTimer = App.NULL_ID

    def HandleTimer(self, kEvent):
        if self.iTimer != App.NULL_ID:  # the event may have been on its way when the condition was deactivated
            self.iTimer = App.NULL_ID
            self.Check()
