"""A game that an earlier build has saved in the first mission's fight must still load. Damaged copies of it are refused, and
the running game goes on.

If a change to a record or a script breaks the file, players' files are broken too. Then raise `VERSION` in SavedGameFile.cpp,
and replace game/Saves/earlier.sav by the fight.sav among this scenario's results.
"""
import struct
import zlib

import App
import player
import savefile

FILE = 'Saves/earlier.sav'
VERSION_BYTES = range(13, 17)   # another version has a message of its own
COPIES = 200


def Load(name):
    App.g_kVeldanModule.SetLoadFromFileName(name)
    yield 1


def Damage(whole):
    places = [place for place in range(len(whole)) if place not in VERSION_BYTES]
    for index in range(COPIES):
        yield whole[:len(whole) * index // COPIES]
        changed = bytearray(whole)
        changed[places[(len(places) - 1) * index // (COPIES - 1)]] ^= 1 << index % 8
        yield changed


def Play(stage):
    yield 1
    with open(FILE, 'rb') as file:
        records = savefile.WithoutChecks(file.read())
    with open('Saves/copy.sav', 'wb') as file:
        file.write(records)
    stage.SealGame('Saves/copy.sav')    # or the player would be asked, which takes a window
    yield from Load('Saves/copy.sav')
    ship, snuffer = App.Game_GetCurrentPlayer(), App.ShipClass_GetObject(None, 'Snuffer 1')
    stage.Log(ship.GetName(), 'fires at' if ship.GetPhaserSystem().IsFiring() else 'spares', ship.GetTarget().GetName(),
              'which attacks', snuffer.GetTarget().GetName())
    start = App.g_kVeldanModule.GetGameTime()
    yield 2.0

    dialog, refusals = App.TopWindow_GetTopWindow().FindMainWindow(App.MWT_MODAL_DIALOG), 0
    for data in Damage(records + struct.pack('<I', zlib.crc32(records))):
        with open('Saves/damaged.sav', 'wb') as file:
            file.write(data)
        yield from Load('Saves/damaged.sav')
        refusals += bool(dialog.IsVisible())
        yield from player.Press(stage, App.KY_RETURN)
        assert not dialog.IsVisible()
    stage.Log(refusals, 'damaged copies are refused with a dialog')
    before = App.g_kVeldanModule.GetGameTime()
    yield 1.0
    stage.Log('the same game goes on:', ship.GetName(), start < before < App.g_kVeldanModule.GetGameTime())

    from Missions import Goals
    Goals.g_sStart = 'First Round part 1'   # the file of its orders, which is gone; it does not say when that was written
    ship.DestroySystem(ship.GetHull())
    yield lambda: App.g_kVeldanModule.GetGameTime() < before, 60.0
    stage.Log('after a loss it begins again where it was loaded')
