#pragma once

#include <string>
#include <sys/types.h>
#include <utility>
#include <vector>

// A child process. It is killed when this process ends, at the latest.
class Process {
public:
    using Environment = std::vector<std::pair<std::string, std::string>>;
    struct Command {
        std::vector<std::string> words; // the program first; without a slash it is searched for
        std::string folder = ".";       // where it runs
        std::string output = "";        // the file that takes what it writes to stdout and stderr; "" = our own
        Environment environment = {};   // what differs from ours
        int inherited = -1;             // a file descriptor that it gets too
    };

    explicit Process(const Command& command);
    ~Process();
    Process(const Process&) = delete;
    Process& operator=(const Process&) = delete;

    void Signal(int signal);
    bool HasEnded(); // does not wait
    void Wait();
    void WriteStacks(const std::string& file) const; // where each of its threads is, as gdb tells it

    // What is known of its end: one of both, the other one is -1. A program that cannot be started ends with code 127.
    int GetExitCode() const { return exitCode; }
    int GetSignal() const { return signal; }

private:
    void Take(int status);

    pid_t id = 0; // 0 once it has ended
    int exitCode = -1, signal = -1;
};
