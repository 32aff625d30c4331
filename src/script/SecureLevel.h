#pragma once

// While the level is above 0, scripts open no files, start no processes and reach no network. Whatever the program starts
// runs so: every call into a script holds a `SecureScope`, and the level falls back on every way out.
namespace SecureLevel {

int Adjust(bool raise); // the new level
bool IsSecure();

} // namespace SecureLevel

class SecureScope {
public:
    SecureScope() { SecureLevel::Adjust(true); }
    ~SecureScope() { SecureLevel::Adjust(false); }
    SecureScope(const SecureScope&) = delete;
    SecureScope& operator=(const SecureScope&) = delete;
};
