#pragma once

#include <utility>

// While the level is above 0, scripts open no files, change nothing on the disk, start no processes, load no libraries
// and reach no network. Modules are still found, and `nt` works inside the `Custom` folders. Whatever the program
// starts runs so: every call into a script holds a `SecureScope`, and the level falls back on every way out.
namespace SecureLevel {

inline int level = 0;
inline int Adjust(bool raise) { return level += raise ? 1 : -1; } // the new level
inline bool IsSecure() { return level > 0; }

// Has the interpreter ask before each of these things. Before it starts.
void Guard();

} // namespace SecureLevel

class SecureScope {
public:
    SecureScope() { SecureLevel::Adjust(true); }
    ~SecureScope() { SecureLevel::Adjust(false); }
    SecureScope(const SecureScope&) = delete;
    SecureScope& operator=(const SecureScope&) = delete;
};

// For what the program itself does through the interpreter. No script code may run meanwhile.
class TrustedScope {
public:
    TrustedScope() : before(std::exchange(SecureLevel::level, 0)) {}
    ~TrustedScope() { SecureLevel::level = before; }
    TrustedScope(const TrustedScope&) = delete;
    TrustedScope& operator=(const TrustedScope&) = delete;

private:
    int before;
};

// While the interpreter reports an error it may look into the source, and into nothing else.
class SourceScope {
public:
    SourceScope();
    ~SourceScope();
    SourceScope(const SourceScope&) = delete;
    SourceScope& operator=(const SourceScope&) = delete;

private:
    bool before;
};
