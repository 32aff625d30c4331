#pragma once

#include "framework/streams/RKBufferStream.h"
#include "tests/ships/ShipProgram.h"
#include "world/sets/SetManager.h"

// A fixture for several ships with sensors and shields in one set. There is no player.
class FleetProgram : public ShipProgram {
protected:
    FleetProgram() { g_kSetManager.AddSet(&set, "Lane"); }
    ~FleetProgram() override
    {
        g_kSetManager.DeleteAllSets();
        g_kEventManager.ProcessEvents();
    }

    ShipClass& AddShip(const char* name, float y = 0) { return TestShips::AddEquipped(set, name, {0, y, 0}); }

    // Write to `stream`; each `Rewind` returns a stream that reads it all from the start.
    struct Buffer {
        Buffer() { stream.SetBuffer(bytes, sizeof bytes); }
        RKBufferStream& Rewind() { return reader.emplace(bytes, stream.GetPos()); }

        char bytes[4096] = {};
        RKBufferStream stream;
        std::optional<RKBufferStream> reader;
    };

    SetClass& set = *new SetClass;
};
