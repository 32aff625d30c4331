#pragma once

#include <string>

// Holds back what is written to stderr, for C libraries that cannot be quietened in any other way. Put it around a
// single call: other threads write to stderr too.
class StderrCapture {
public:
    StderrCapture();
    ~StderrCapture(); // prints what was held back, unless `Take` was called
    StderrCapture(const StderrCapture&) = delete;
    StderrCapture& operator=(const StderrCapture&) = delete;

    std::string Take(); // ends the capture

private:
    int realStderr, heldBack; // file descriptors
};
