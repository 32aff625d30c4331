"""Scripts see the program as the module App: numbers by name, values, and functions that say what they want."""
import sys

import App
import Appc


def attempt(function, *arguments):
    try:
        return function(*arguments)
    except Exception as error:
        return '%s: %s' % (type(error).__name__, error)


def play(stage):
    stage.Log(App.CT_SHIP, App.ET_MOUSE, App.HXB_DEFAULTS, App.PI)
    p = App.NiPoint3(3, 4, 0)
    stage.Log('length', p.Unitize(), 'then x', round(p.x, 6))
    text, wanted = App.RKString('ab'), App.RKString('B')
    stage.Log('found at', text.Find(wanted), text.Find(wanted, 0, 1))
    stage.Log(Appc.RKString_Find.format, attempt(Appc.NiPoint3_Length, '_1f_p_RKString'))
    first, second = App.NiPoint3(0, 0, 0), App.NiPoint3(0, 0, 0)
    start, way, center = App.NiPoint3(-2, 0, 0), App.NiPoint3(4, 0, 0), App.NiPoint3(0, 0, 0)
    count = App.RKGeomUtils_LineSphereIntersection(start, way, center, 1, first, second)
    stage.Log('through the sphere at', count, 'points:', first.x, second.x)
    App.globals.INFINITE_LIFE = 2
    stage.Log('for ever is', App.INFINITE_LIFE)
    texts, name = App.g_kLocalizationManager.Load('data/RKL/Ships.rkl'), [None]
    again = App.RKLocalizationDatabase.__new__(App.RKLocalizationDatabase)
    stage.Log('texts are pickled as', name if App.RKLocDBWrapperSerialize(texts, name) else None, 'and come back:',
              App.RKLocDBWrapperUnserialize(again, name[0]) and again == texts)
    stage.Log('refused:', App.RKLocDBWrapperSerialize(text, name), App.RKLocDBWrapperSerialize(None, name),
              App.RKLocDBWrapperSerialize(texts, []), App.RKLocDBWrapperUnserialize(text, name[0]),
              App.RKLocDBWrapperUnserialize(again, 'data/RKL/None.rkl'))
    yield 1

    for i in range(1000):
        App.RKPoint3_GetModelForward()
    memory, blocks = stage.GetMemory(), sys.getallocatedblocks()
    for i in range(1000000):
        App.RKPoint3_GetModelForward()
    stage.Log('each of a million vectors leaves', int((stage.GetMemory() - memory) / 1000000), 'bytes and',
              int((sys.getallocatedblocks() - blocks) / 1000000), 'Python objects behind')
