/*
 * Points descriptor 2 at a file in memory and later back at the real stderr, so that output is
 * caught whichever way a library writes it.
 */
#include "platform/debug/StderrCapture.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

StderrCapture::StderrCapture()
    : realStderr(fcntl(STDERR_FILENO, F_DUPFD_CLOEXEC, 0)), heldBack(memfd_create("stderr", MFD_CLOEXEC))
{
    if (realStderr >= 0 && heldBack >= 0)
        dup2(heldBack, STDERR_FILENO);
}

StderrCapture::~StderrCapture()
{
    const std::string text = Take();
    std::fwrite(text.data(), 1, text.size(), stderr);
}

std::string StderrCapture::Take()
{
    // The exchange leaves -1 behind, so a second call, such as the destructor's, changes nothing
    // and returns an empty text.
    if (const int fd = std::exchange(realStderr, -1); fd >= 0) {
        dup2(fd, STDERR_FILENO);
        close(fd);
    }
    std::string text;
    if (const int fd = std::exchange(heldBack, -1); fd >= 0) {
        text.resize(static_cast<std::size_t>(lseek(fd, 0, SEEK_END)));
        // A failed read gives -1, which becomes an empty text.
        text.resize(static_cast<std::size_t>(std::max<ssize_t>(pread(fd, text.data(), text.size(), 0), 0)));
        close(fd);
    }
    return text;
}
