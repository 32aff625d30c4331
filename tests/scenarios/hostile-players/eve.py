"""A player who has passed the script check and wants to ruin the match. These functions run in her process."""
import struct

import App
import bad_input
import machine
from bad_input import Event

STATION, VICTIM = 'Gravel Station', 'Pat'
STATION_PLACE, PLACE = (78.0, -560.0, 0.0), (60.0, -560.0, 0.0)


def GetShip():
    return App.Game_GetCurrentPlayer()


def OpenScreens():
    """By events of the match's scripts, to nobody and to ships."""
    match = machine.Match()
    return [Event(App.CLIENT_EVENT_MESSAGE, event_type, destination)
            for event_type in (match.ET_ROUND_OVER, match.ET_NEEDS_SHIP, match.ET_ROUND_STARTED)
            for destination in (0, GetShip().GetObjID(), machine.Ship(VICTIM).GetObjID())]


def Launch():
    tubes = [part.GetObjID() for part in machine.Subsystems(GetShip()) if App.TorpedoTube_Cast(part)]
    return [bad_input.Launch(tube, GetShip().GetNetPlayerID()) for tube in tubes for i in range(400)]


def Create():
    """Ships of her own and of nobody, under another player's name. She may have some of nobody."""
    position = 12   # in the message
    sample = machine.heard[App.CREATE_PLAYER_OBJECT_MESSAGE]
    sample = sample[:position] + struct.pack('<3f', *PLACE) + sample[position + 12:]
    ship, player = GetShip().GetObjID(), GetShip().GetNetPlayerID()
    slot = (ship - 0x3FFFFFFF) // 0x40000
    created = [bad_input.Creation(sample, slot, player, ship + 1000 * (i + 1)) for i in range(30)]
    return created + [bytes([App.CREATE_OBJECT_MESSAGE, slot]) + message[3:] for message in created]


def Bother():
    """With what the others would hear, or wait for."""
    player = GetShip().GetNetPlayerID()
    return ([bytes([App.CLIENT_READY_MESSAGE, 0x20])] * 50 + [bytes([App.MAX_MESSAGE_TYPES, player]) + b'Boo!'] * 200 +
            [bytes([machine.Match().TEAM_MESSAGE, App.TEAM_TRIMMERS + i % 2]) for i in range(100)] +
            [struct.pack('<Bi', App.SEND_OBJECT_MESSAGE, machine.Ship(VICTIM).GetObjID())] * 100)


def Collide():
    """She lies beside the station and says that she has hit it."""
    return [struct.pack('<BiiiiB4bf', App.CLIENT_COLLISION_MESSAGE, App.CT_COLLISION_EVENT, App.ET_OBJECT_COLLISION,
                        machine.Ship(STATION).GetObjID(), GetShip().GetObjID(), 1, 0, 127, 0, 100, 1e30)]


def CallFleet():
    """Ships of her own that wait outside all regions, until they warp to the others."""
    sample, slot = machine.heard[App.CREATE_PLAYER_OBJECT_MESSAGE], App.g_kVeldanModule.GetPlayerNumber()
    fleet = [0x3FFFFFFF + slot * 0x40000 + 1000 * (i + 1) for i in range(3)]
    return ([bad_input.InNoRegion(bad_input.Creation(sample, slot, machine.Network().GetLocalID(), ship)) for ship in fleet] +
            [bad_input.Warp(ship, b'Systems.Oriswell.Oriswell2') for ship in fleet])


def Attack(stage):
    if not GetShip():   # with one, she would get no other
        bad_input.Send(stage, CallFleet())
        yield 10.0
    for make in (OpenScreens, Launch, Create, Bother, Collide):
        if not GetShip():
            yield from machine.AwaitPlay(stage, 30.0)
            machine.ChooseShip(stage, place=PLACE)
            yield 1.0
        bad_input.Send(stage, make())
        yield 5.0   # until the host has heard it all
    machine.Network().SetName(App.RKString(VICTIM))
    yield 1.0
