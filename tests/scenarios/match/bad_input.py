"""Messages that a machine must not act on, made from those of a real match."""
import random
import struct

import App
import machine

END_MARK = 200  # an opcode that nobody uses
HOST_ONLY = (0, 1, 6, 20, 22, 23, 24, 29, 31, 32, 34, 35, 37, 40, 41)
# These consist of their opcode, or may end after any pair of bytes.
ANY_LENGTH = (App.SELF_DESTRUCT_REQUEST_MESSAGE, App.SHIP_UPDATE_MESSAGE)


def Event(opcode, event_type, destination, event_class=App.CT_RKEVENT, rest=b'', source=0):
    return struct.pack('<Biiii', opcode, event_class, event_type, source, destination) + rest


def Warp(ship, module, duration=1):
    return Event(App.START_WARP_MESSAGE, App.ET_START_WARP_NOTIFY, ship, App.CT_WARP_EVENT,
                 bytes([len(module)]) + module + struct.pack('<4f', 0, 0, 0, duration))


def SetBeamLevel(description):
    beams = next(part for part, name in description[3] if name == 'Beam System')
    return Event(App.SET_PHASER_LEVEL_MESSAGE, App.ET_SET_PHASER_LEVEL, beams, App.CT_RK_CHAR_EVENT, b'\0')


def Explosion(opcode, ship):
    return Event(opcode, App.ET_OBJECT_EXPLODING, ship, App.CT_OBJECT_EXPLODING_EVENT, struct.pack('<if', 2, 1))


def Launch(weapon, player):
    return struct.pack('<BibB3b', App.CREATE_TORP_MESSAGE, weapon, player, 4, 0, 127, 0)


def Move(ship):
    return struct.pack('<BifB3fB', App.SHIP_UPDATE_MESSAGE, ship, 1e6, 1, 500, 500, 500, 0x20)


def Collision(ship, force=100.0, other=0):
    return Event(App.CLIENT_COLLISION_MESSAGE, App.ET_OBJECT_COLLISION, ship, App.CT_COLLISION_EVENT,
                 struct.pack('<B4bf', 1, 0, 127, 0, 100, force), other)


def Creation(sample, number, owner, new_id):
    return bytes([sample[0], number, owner]) + sample[3:7] + struct.pack('<i', new_id) + sample[11:]


def InNoRegion(creation):
    """Its name follows that of the object."""
    region = 49 + creation[47]
    return creation[:region] + b'?' + creation[region + 1:]


def Object(sample, number, new_id, class_type=App.CT_SHIP):
    """Like the player's ship of the sample, but nobody's."""
    return struct.pack('<Bbii', App.CREATE_OBJECT_MESSAGE, number, class_type, new_id) + sample[11:]


def GetNumbers(description):
    """Of a player's ship, as DescribeShips gives it: its ID, his net ID, his slot, and the ID of a tube."""
    ship, _, player, parts = description
    return ship, player, (ship - 0x3FFFFFFF) // 0x40000, next(part for part, name in parts if 'Tube' in name)


def Allowed(samples, own):
    """The well-formed messages from which the harmful ones are made. They prove that those fail for the right reason."""
    ship, player, slot, tube = GetNumbers(own)
    return {'a launch': Launch(tube, player), 'a move': Move(ship), 'a collision': Collision(ship),
            'an order': SetBeamLevel(own), 'a warp': Warp(ship, b'Systems.Oriswell.Oriswell1'),
            'a new ship': Creation(samples[App.CREATE_PLAYER_OBJECT_MESSAGE], slot, player, ship + 5000),
            'a new object': Object(samples[App.CREATE_PLAYER_OBJECT_MESSAGE], slot, ship + 7000)}


def Harmful(samples, own, other):
    """What the player of the ship `own` may not send, or nobody may."""
    own_ship, own_player, own_slot, own_tube = GetNumbers(own)
    other_ship, other_player, other_slot, other_tube = GetNumbers(other)
    ship = samples[App.CREATE_PLAYER_OBJECT_MESSAGE]
    new_ship = Allowed(samples, own)['a new ship']
    return [samples[opcode] for opcode in HOST_ONLY if opcode in samples] + [
        Explosion(App.HOST_EVENT_MESSAGE, other_ship),
        *(Explosion(opcode, other_ship) for opcode in (12, 13, 17, 18)),
        Event(App.CLIENT_EVENT_MESSAGE, App.ET_DELETE_OBJECT_PUBLIC, other_ship),
        struct.pack('<Bi', App.DELETE_OBJECT_FROM_GAME_MESSAGE, other_ship),
        *(Warp(own_ship, module) for module in (b'', b'os', b'MissionLib', b'Systems.Nowhere.Nowhere1',
                                                b'Systems.Oriswell.Oriswell1_S')),
        Warp(own_ship, b'Systems.Oriswell.Oriswell1', 1e30),
        Warp(other_ship, b'Systems.Oriswell.Oriswell1'), SetBeamLevel(other),
        Event(App.REPAIR_LIST_PRIORITY_MESSAGE, App.ET_REPAIR_INCREASE_PRIORITY, own_ship),
        Launch(other_tube, own_player), Launch(other_tube, other_player), Launch(own_tube, other_player),
        Move(other_ship),
        *(Move(own_ship).replace(struct.pack('<f', 500), struct.pack('<f', place)) for place in (float('nan'), 1e30)),
        struct.pack('<BifB', App.SHIP_UPDATE_MESSAGE, own_ship, 1e5, 0x20) + bytes(30),     # his own conditions
        Collision(other_ship), Collision(own_ship, -100.0), Collision(own_ship, other=other_ship),  # which is far away
        Creation(ship, other_slot, own_player, other_ship + 5000),
        Creation(ship, own_slot, own_player, other_ship + 5000),
        Creation(ship, own_slot, other_player, own_ship + 5000),
        Creation(ship, own_slot, own_player, own_ship),
        Object(ship, other_slot, other_ship + 7000), Object(ship, own_slot, other_ship + 7000),
        Object(ship, own_slot, other_ship), Object(ship, own_slot, own_ship), Object(ship, own_slot, own_ship + 7000, App.CT_TORPEDO),
        new_ship[:11] + b'\x7f' + new_ship[12:],    # an unknown net type
        *(new_ship[:12] + struct.pack('<f', place) + new_ship[16:] for place in (float('nan'), 1e30)),
    ]


def Unchecked(samples, ship, net_id):
    """For a player who has not passed the script check: all that others may send, and the ways round the check."""
    finished = Event(App.CLIENT_EVENT_MESSAGE, App.ET_CHECKSUM_COMPLETE, 0, App.CT_PLAYER_EVENT, struct.pack('<i', net_id))
    others = [sample for opcode, sample in samples.items() if opcode != App.FILE_RECEIVED_ACK_MESSAGE]
    return [finished, bytes([App.CLIENT_READY_MESSAGE, 0x20]), Warp(ship, b'Systems.Oriswell.Oriswell1')] + others


def Cuts(messages):
    return [message[:length] for message in messages for length in range(1, len(message))]


def CutSamples(samples):
    return Cuts(sample for opcode, sample in samples.items() if opcode < App.MAX_MESSAGE_TYPES and opcode not in ANY_LENGTH
                and len(sample) < 200)


def Noise(opcodes):
    draw = random.Random(1)
    return [bytes([opcode]) + draw.randbytes(draw.randrange(40)) for opcode in opcodes for i in range(8)]


def Mutations(samples):
    """With one byte changed. Some are valid, so these may change the world."""
    draw = random.Random(2)
    for sample in samples:
        for i in range(30 if len(sample) > 1 else 0):
            at = draw.randrange(len(sample) - 1) + 1
            yield sample[:at] + draw.randbytes(1) + sample[at + 1:]


# -- On the machines ------------------------------------------------------------------------------------------------------------

def Send(stage, messages, net_id=1):
    for data in messages + [bytes([END_MARK])]:
        message = App.RKMessage_Create()
        message.SetData(data, len(data))
        message.SetGuaranteed(1)
        machine.Network().SendRKMessage(net_id, message)


def SendSlowly(stage, messages):
    """Of some kinds the host reads only so many from each player."""
    for message in messages:
        Send(stage, [message])
        yield 2.0


def AwaitEnd(stage):
    yield lambda: machine.heard.pop(END_MARK, None), 120.0
    yield 1.0


def GetNetID(stage):
    return machine.Network().GetLocalID()


def DumpWorld(stage):
    ships = {ship.GetName(): (ship.IsDying(), ship.GetWarpEngineSubsystem() and ship.GetWarpEngineSubsystem().GetWarpState(),
                              ship.GetPhaserSystem() and ship.GetPhaserSystem().GetPowerLevel(),
                              [round(number) for number in machine.Numbers(ship.GetWorldLocation())],
                              [part.GetCondition() for part in machine.Subsystems(ship)]) for ship in machine.Ships()}
    return machine.DescribeShips(stage), ships, len(machine.torpedoes), machine.GetScores(stage)
