#pragma once

#include <cstdint>
#include <cstdio>
#include <optional>
#include <string>
#include <string_view>

// File access by the names that content uses (see Path.h).
//
// Writes are atomic: a replacement is written beside the target, checked, closed and renamed over it. On any failure
// (full disk, no rights) the old file stays as it was and the caller is told. A link to a file is replaced itself: it
// may have come with somebody else's saved games, and lead to any file of the player's.

// All bytes of a file; nothing when it cannot be read (a folder cannot, nor a file of 2 GB and more).
std::optional<std::string> ReadFile(std::string_view name);
// The same for a path that ResolvePath has returned. Any thread may call it.
std::optional<std::string> ReadResolvedFile(const std::string& path);
// The same without "\r".
std::optional<std::string> ReadTextFile(std::string_view name);
// Writes the whole file, or changes nothing and returns false.
bool ReplaceFile(std::string_view name, std::string_view contents);

bool FileExists(std::string_view name);
bool DeleteFile(std::string_view name);
// Replaces a file that has the new name.
bool RenameFile(std::string_view from, std::string_view to);
// An existing target is replaced only when asked; without that its presence is a failure.
bool CopyFile(std::string_view from, std::string_view to, bool replace = true);
// Mode 0444 or writable for the owner again.
bool SetFileReadOnly(std::string_view name, bool readOnly);

// For a copy of the process that ends unseen: whoever writes, renames or deletes a file from now on is told that it has
// worked, and on the disk nothing changes.
void KeepFilesUnchanged();
bool AreFilesKeptUnchanged();
// What is written there instead: an open file in memory, at its start.
int OpenFileInMemory(std::string_view contents);

// A file read or written piece by piece, buffered.
class File {
public:
    enum class Mode {
        READ,
        REPLACE, // the new contents appear only when Close() succeeds
        APPEND   // logs and lists that grow: written in place
    };
    enum class From { START, HERE, END };

    File() = default;
    File(std::string_view name, Mode mode) { Open(name, mode); }
    ~File(); // a replacement that was not closed is dropped
    File(File&& other) noexcept;
    File& operator=(File&& other) noexcept;

    bool Open(std::string_view name, Mode mode);
    bool IsOpen() const { return stream; }
    // False when anything could not be read or written since Open, or when the new file cannot take its place.
    bool Close();
    // Gives a replacement up; the old file stays.
    void Drop();

    // How many bytes came: fewer than asked at the end of the file.
    std::size_t Read(void* to, std::size_t size);
    // True when all bytes went into the buffer; a disk that is full may show only in Close().
    bool Write(const void* from, std::size_t size);
    bool Write(std::string_view text) { return Write(text.data(), text.size()); }
    // The next line without its end ("\n" or "\r\n"); false at the end of the file.
    bool ReadLine(std::string& line);

    bool Seek(std::int64_t offset, From from);
    std::int64_t Length() const;

private:
    std::FILE* stream = nullptr;
    bool failed = false;
    std::string target;    // resolved; only while replacing
    std::string temporary; // resolved; beside the target
};
