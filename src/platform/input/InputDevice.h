#pragma once

#include <cstddef>
#include <vector>

// Base of keyboard and mouse: a buffer of what happened since the last read, at most 512 records. Further ones are
// dropped, but the device still tracks what is down.
//
// When the focus goes, everything that is down gets its release at once, and what was recorded can still be read. Then
// Read() fails until the reader has called Acquire(), which fails until the focus is back.
template <class Record> class InputDevice {
public:
    static constexpr std::size_t MAX_RECORDS = 512;

    // Moves the waiting records to `into`, in order. False = lost: acquire, look at what is down, read again.
    bool Read(std::vector<Record>& into)
    {
        into.clear();
        into.swap(records);
        return !into.empty() || !lost;
    }
    bool Acquire()
    {
        lost = lost && !focus;
        return focus;
    }
    void DropRecords() { records.clear(); }

protected:
    void Keep(const Record& record)
    {
        if (records.size() < MAX_RECORDS)
            records.push_back(record);
    }

    bool focus = true;
    bool lost = false;

private:
    std::vector<Record> records;
};
