#pragma once

#include <csignal>
#include <sys/resource.h>

// While it lives, no file grows beyond so many bytes: writing fails as it does on a disk that is full.
class FullDisk {
public:
    explicit FullDisk(rlim_t bytes) : oldHandler(std::signal(SIGXFSZ, SIG_IGN))
    {
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit small{bytes, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
    }
    ~FullDisk()
    {
        setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, oldHandler);
    }
    FullDisk(const FullDisk&) = delete;

private:
    void (*oldHandler)(int);
    rlimit before;
};
