/*
 * Takes an exclusive flock on the folder itself, without waiting if another holds it; closing the
 * descriptor gives it up.
 */
#include "platform/files/FolderLock.h"

#include "platform/files/Path.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

FolderLock::FolderLock(std::string_view name)
    : folder(open(ResolvePath(name).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)),
      held(folder >= 0 && flock(folder, LOCK_EX | LOCK_NB) == 0)
{}

FolderLock::~FolderLock()
{
    if (folder >= 0)
        close(folder);
}
