#pragma once

#include "platform/Format.h"

#include <cstdint>
#include <string>

// A debugging aid that shows what each AI decided. While the log is open, every AI operation opens a named scope, so a
// scheduler turn forms a tree of scopes. A tree is written to the file, and passed to `AILogging.Log` if there is such
// a module, whenever it differs from the previous tree of the same object.
class AITreeLog {
public:
    // Closes the log and, unless `fileName` is null, opens it again; returns whether it is open. No existing file is
    // overwritten except "AITree.txt". With `withTimings`, a tree is written a second time when it is superseded, with
    // the frame number and the milliseconds of every repetition.
    static bool Open(const char* fileName, bool withTimings = false);
    static bool IsOpen() { return isOpen; }

private:
    friend class AILogScope;

    // Begin returns a number that identifies this opening of the log. End ignores scopes of an earlier opening.
    static std::int32_t Begin(std::string text);
    static void End(std::int32_t session);

    static inline bool isOpen = false;
};

// A scope of the AI tree log. The text is formatted only while the log is open.
class AILogScope {
public:
    template <class... Values> explicit AILogScope(const char* format, Values... values)
    {
        if (AITreeLog::IsOpen()) [[unlikely]]
            session = AITreeLog::Begin(Format(format, values...));
    }
    ~AILogScope()
    {
        if (session) [[unlikely]]
            AITreeLog::End(session);
    }
    AILogScope(const AILogScope&) = delete;
    AILogScope& operator=(const AILogScope&) = delete;

private:
    std::int32_t session = 0;
};
