"""Loads the next mission from its own Initialize."""
import App


def Initialize(mission):
    sequence = App.RKSequence_Create()
    sequence.AppendAction(App.LoadMissionAction_Create("Quitting"))
    sequence.AppendAction(App.RKScriptAction_Create("story", "Note", "the action has completed"))
    sequence.Play()


def PreLoadAssets(owner):
    pass


def Terminate(owner):
    pass
