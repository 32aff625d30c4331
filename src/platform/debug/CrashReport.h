#pragma once

// Writes down why the program crashed: while this object lives, SIGSEGV, SIGBUS, SIGFPE, SIGILL and SIGABRT append a
// report to a file beside the executable ("helmsreach.RPT"; "game.exe" would write "game.RPT"). It holds the time, the
// signal, where it happened, the registers and the stack with function names and lines. Then the signal takes its usual
// course, core dump included.
//
// Make it first in main(). A program has one.
//
// A copy of the crashed process writes the report, while the process itself only waits: a heap or a lock that is broken
// or held at that moment then costs names or lines of the report, and nothing else.
class CrashReport {
public:
    CrashReport();
    ~CrashReport(); // the handlers that were there before come back
    CrashReport(const CrashReport&) = delete;
    CrashReport& operator=(const CrashReport&) = delete;

    // For the operating system.
    static const char* FileName();
};
