#pragma once

#include <string_view>

// Two programs in one folder would overwrite each other's saved games. The first one to hold the lock of a folder keeps
// it until this object or the process ends, however that happens; no file is left behind.
class FolderLock {
public:
    explicit FolderLock(std::string_view folder = "");
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    bool IsHeld() const { return held; }

private:
    int folder;
    bool held;
};
