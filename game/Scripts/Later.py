"""Calls that come after a while of game time. A saved game keeps them."""
import App


def Call(fSeconds, fnStep, *tArguments):
    """Calls a function of a script, whose first argument is the action that does it. Returns the ID for Cancel."""
    kCall = App.RKSequence_Create()
    kCall.AppendAction(App.RKScriptAction_Create(fnStep.__module__, fnStep.__name__, *tArguments), fSeconds)
    iCall = kCall.GetObjID()
    kCall.Play()    # without a delay, this is the call, and then the sequence has gone
    return iCall


def Cancel(iCall):
    """Returns whether the call was still to come."""
    kCall = App.RKAction_Cast(App.RKObject_GetRKObjectPtr(iCall))
    if kCall:
        kCall.Abort()
    return bool(kCall)
