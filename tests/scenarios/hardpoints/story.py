"""A ship keeps its hull when the template goes; templates are there again after a save."""
import App

HULL_TYPE = 1537


def Describe(ship):
    """Each instance: its hardpoint, its template's name, the name of what it uses."""
    lines, everything = [], ship.GetPropertiesByType(HULL_TYPE)
    everything.RKBeginIteration()
    while not everything.RKDoneIterating():
        instance = everything.RKGetNext()
        lines.append((instance.GetHardpointName(), instance.GetOriginalTemplate().GetName().GetCString(),
                      instance.GetProperty().GetName().GetCString()))
    everything.RKDestroy()
    return lines


def play(stage):
    templates = App.g_kModelPropertyManager
    before = stage.CountObjects()
    ship, hull = App.RKModelPropertySet(), App.RKModelProperty_Create('Hull')
    templates.RegisterGlobalTemplate(hull)
    ship.AddToSet('Bow', hull)
    templates.RegisterGlobalTemplate(App.RKModelProperty_Create('HULL'))
    App.delete_RKModelProperty(hull)
    stage.Log(Describe(ship), 'template:', templates.FindByName('hull').GetName().GetCString())
    ship.AddToSet('Bow', templates.FindByName('hull'))
    stage.Log(Describe(ship), 'references:', templates.FindByName('hull').GetRefCount())
    App.delete_RKModelPropertySet(ship)
    yield 1

    yield stage.SaveGame('game')
    yield stage.LoadGame('game')
    stage.Log('template:', templates.FindByName('hull').GetName().GetCString())
    templates.ClearGlobalTemplates()
    stage.Log('templates left:', templates.FindByName('hull'))
