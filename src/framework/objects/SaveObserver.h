#pragma once

#include <cstdint>

class RKObject;

// Is told what a save writes, so that a test can check that it all fits together. The game itself installs none.
class SaveObserver {
public:
    virtual ~SaveObserver() = default;

    virtual void BeginSection(const char* name, std::int32_t position) = 0; // bytes from the start of the file
    // Records nest: that of an owned object lies inside its owner's.
    virtual void BeginRecord(const RKObject& object) = 0;
    virtual void EndRecord() = 0;
    // The record or script variable being written refers to this object and expects to find it after a load.
    virtual void NoteReference(const RKObject& target) = 0;

    static inline SaveObserver* current = nullptr;
};
