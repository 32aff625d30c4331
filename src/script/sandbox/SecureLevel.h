#pragma once

#include <utility>

// The script sandbox. While the level is above 0, scripts cannot open files, change the disk, start processes, import
// native libraries or use the network. Script modules are still found, and `nt` works inside the `Custom` folders.
// Every call into a script holds a `SecureScope`, which restores the level on every way out. Each thread has a level of
// its own. Scripts alone start others than the game thread, so these are guarded from the beginning.
//
// A guard inside the interpreter stops accidents, not a determined author: scripts are programs with the player's
// rights.
namespace SecureLevel {

inline constinit thread_local int level = 1;                      // `Guard` lowers that of the game thread
inline int Adjust(bool raise) { return level += raise ? 1 : -1; } // the new level
inline bool IsSecure() { return level > 0; }

// Installs the sandbox's audit hook. Call it on the game thread, before Python starts.
void Guard();
// Completes the guard right after Python has started, before any script has run. False when that fails.
bool Seal();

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
