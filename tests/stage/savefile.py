"""Compares two saved games, section by section."""
import collections
import struct
import zlib

SavedGame = collections.namedtuple('SavedGame', 'sections highestID')
TRAILER = struct.Struct('<iI64s')   # the highest ID, the checksum and the seal
CHECKS = 4 + 64     # of these bytes, the last two; stage.SealGame adds them


def WithoutChecks(data):
    """What stands before the checksum, whether a seal follows that or not."""
    body = data[:-CHECKS]
    return body if struct.pack('<I', zlib.crc32(body)) == data[len(body):len(body) + 4] else data[:-4]


def Read(stage, name):
    """The game that the stage has saved last."""
    with open('../' + name, 'rb') as file:
        return Split(file.read(), stage.GetSavedSections())


def Split(data, sections):
    names, starts = zip(*sections)
    ends = (*starts[1:], -TRAILER.size)
    return SavedGame({name: data[start:end] for name, start, end in zip(names, starts, ends)},
                     TRAILER.unpack(data[-TRAILER.size:])[0])


def FindDifferences(before, after):
    """The names of the sections that differ by more than the IDs of objects that a load makes anew: the timers with which
    actions resume, their events, the cursor's icon, and the artwork that the interface builds for the screen's size."""
    def IsNewID(old, new, place):
        starts = range(max(place - 3, 0), min(place, len(old) - 4) + 1)
        numbers = ([struct.unpack_from('<i', data, start)[0] for data in (old, new)] for start in starts)
        return any(0 < a <= before.highestID < b <= after.highestID for a, b in numbers)

    def AreAlike(old, new):
        return len(old) == len(new) and all(a == b or IsNewID(old, new, place) for place, (a, b) in enumerate(zip(old, new)))

    return [name for name, data in before.sections.items() if not AreAlike(data, after.sections[name])]
