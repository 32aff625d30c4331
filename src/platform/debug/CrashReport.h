#pragma once

// Writes down why the program crashed: while this object lives, SIGSEGV, SIGBUS, SIGFPE, SIGILL and SIGABRT append a
// report to a file beside the executable ("helmsreach.RPT"; "game.exe" would write "game.RPT"). It holds the time, the
// signal, where it happened, the registers and the stack with function names and lines. Then the signal takes its usual
// course, core dump included.
//
// Make it early in main(), since what crashes before it leaves no report. A program has one.
//
// A forked copy of the crashed process writes the report while the process itself waits. A corrupt heap or a held lock
// then only costs the report some names or line numbers.
class CrashReport {
public:
    CrashReport();
    ~CrashReport(); // the handlers that were there before come back
    CrashReport(const CrashReport&) = delete;
    CrashReport& operator=(const CrashReport&) = delete;

    // For the operating system.
    static const char* FileName();
};
