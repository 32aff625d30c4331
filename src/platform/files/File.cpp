/*
 * Reads whole files into strings and gives buffered access to single ones, after turning the names
 * into paths on the disk. A replacement goes through a temporary file: Open creates it beside the
 * target, Write fills it and remembers failures, and Close renames it over the target or deletes
 * it. The destructor drops what was not closed, so a replacement needs an explicit Close. One
 * process-wide switch sends writing to files in memory and turns renaming and deleting into a
 * reported success.
 */
#include "platform/files/File.h"

#include "platform/files/Path.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace file_access {

constexpr std::size_t LARGEST_FILE = INT32_MAX; // Streams have positions of 32 bits.

// An unused name beside the target, open for writing with the rights of the file that it shall replace.
static int CreateBeside(const std::string& target, std::string& temporary)
{
    struct stat old;
    const bool exists = stat(target.c_str(), &old) == 0;
    // Renaming needs rights to the folder, not to the file, so without this check a
    // write-protected file would be replaced. Folders and devices are refused too.
    if (exists && (!S_ISREG(old.st_mode) || !(old.st_mode & 0222)))
        return -1;
    for (int number = 0; number < 1000; ++number) {
        temporary = target + ".new" + std::to_string(number);
        // O_EXCL fails on a name that is taken, even by a link. If "a.sav.new0" is left over,
        // "a.sav.new1" is tried; an error other than EEXIST would meet the next name as well and
        // ends the search.
        const int file = open(temporary.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
        // The umask has cut the rights given to open, so the old ones are set explicitly.
        if (file >= 0 && exists)
            fchmod(file, old.st_mode & 0777);
        if (file >= 0 || errno != EEXIST)
            return file;
    }
    return -1;
}

static bool areKeptUnchanged = false;

} // namespace file_access

void KeepFilesUnchanged() { file_access::areKeptUnchanged = true; }

bool AreFilesKeptUnchanged() { return file_access::areKeptUnchanged; }

int OpenFileInMemory(std::string_view contents)
{
    const int file = memfd_create("unchanged", MFD_CLOEXEC);
    const ssize_t written = write(file, contents.data(), contents.size());
    return written >= 0 ? (lseek(file, 0, SEEK_SET), file) : -1;
}

std::optional<std::string> ReadFile(std::string_view name) { return ReadResolvedFile(ResolvePath(name)); }

std::optional<std::string> ReadResolvedFile(const std::string& path)
{
    // Without O_NONBLOCK, opening a named pipe would wait for a writer before the check below can
    // refuse it.
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (file < 0)
        return {};
    struct stat status;
    if (fstat(file, &status) != 0 || !S_ISREG(status.st_mode)) {
        close(file);
        return {};
    }
    // One byte more than it should hold, so that the last read finds the end; some files of the system say 0.
    std::size_t wanted = static_cast<std::size_t>(status.st_size) + 1, length = 0;
    std::string contents;
    ssize_t count = -1;
    // For a file of 100 bytes `wanted` is 101: the first read brings 100, the second 0, which ends
    // the loop. Only a count of 0 means that the end was seen; it stays -1 when the file is too
    // large from the start, and above 0 when the next buffer would pass the limit.
    while (wanted <= file_access::LARGEST_FILE) {
        contents.resize(wanted);
        count = read(file, contents.data() + length, wanted - length);
        if (count <= 0)
            break;
        length += static_cast<std::size_t>(count);
        if (length == wanted)
            wanted = length * 2 + 4096;
    }
    close(file);
    if (count != 0)
        return {};
    contents.resize(length);
    return contents;
}

std::optional<std::string> ReadTextFile(std::string_view name)
{
    auto text = ReadFile(name);
    if (text)
        std::erase(*text, '\r');
    return text;
}

bool ReplaceFile(std::string_view name, std::string_view contents)
{
    File file(name, File::Mode::REPLACE);
    // Failures of opening and writing need no check here, because Close returns false after
    // either.
    file.Write(contents);
    return file.Close();
}

bool FileExists(std::string_view name)
{
    struct stat status;
    return stat(ResolvePath(name).c_str(), &status) == 0 && S_ISREG(status.st_mode);
}

bool DeleteFile(std::string_view name) { return AreFilesKeptUnchanged() || unlink(ResolvePath(name).c_str()) == 0; }

bool RenameFile(std::string_view from, std::string_view to)
{
    return AreFilesKeptUnchanged() || rename(ResolvePath(from).c_str(), ResolvePath(to).c_str()) == 0;
}

bool CopyFile(std::string_view from, std::string_view to, bool replace)
{
    if (!replace && FileExists(to))
        return false;
    File source(from, File::Mode::READ);
    if (!source.IsOpen())
        return false;
    File target(to, File::Mode::REPLACE);
    char piece[65536];
    // A failed read looks like the end of the file here. source.Close() then reports it,
    // target.Close() is skipped, and the destructor of `target` deletes the incomplete copy.
    while (const std::size_t length = source.Read(piece, sizeof piece))
        target.Write(piece, length);
    return source.Close() && target.Close();
}

bool SetFileReadOnly(std::string_view name, bool readOnly)
{
    const std::string path = ResolvePath(name);
    struct stat status;
    if (stat(path.c_str(), &status) != 0)
        return false;
    // Only the owner's bit is added: 0444 becomes 0644.
    return chmod(path.c_str(), readOnly ? 0444 : (status.st_mode | 0200) & 0777) == 0;
}

File::~File() { Drop(); }

File::File(File&& other) noexcept { *this = std::move(other); }

// After the swap `other` holds what this object had open, and drops it when it ends itself. The
// move constructor swaps with empty members.
File& File::operator=(File&& other) noexcept
{
    std::swap(stream, other.stream);
    std::swap(failed, other.failed);
    std::swap(target, other.target);
    std::swap(temporary, other.temporary);
    return *this;
}

bool File::Open(std::string_view name, Mode mode)
{
    Drop();
    // Drop has just set this, even when nothing was open.
    failed = false;
    const std::string path = ResolvePath(name);
    int file;
    if (mode != Mode::READ && AreFilesKeptUnchanged()) {
        // `temporary` stays empty in this case, so Close has nothing to rename.
        file = OpenFileInMemory("");
    } else if (mode == Mode::REPLACE) {
        target = path;
        file = file_access::CreateBeside(target, temporary);
    } else {
        const int flags = mode == Mode::READ ? O_RDONLY | O_NONBLOCK : O_WRONLY | O_CREAT | O_APPEND;
        file = open(path.c_str(), flags | O_CLOEXEC, 0666);
    }
    struct stat status;
    if (file < 0 || fstat(file, &status) != 0 || !S_ISREG(status.st_mode)) {
        close(file);
        // CreateBeside leaves the last name that it tried here even when it fails.
        temporary.clear();
        return false;
    }
    stream = fdopen(file, mode == Mode::READ ? "rb" : mode == Mode::APPEND ? "ab" : "w+b");
    // What is logged before a crash is what one wants to read after it.
    if (mode == Mode::APPEND)
        std::setvbuf(stream, nullptr, _IONBF, 0);
    return true;
}

bool File::Close()
{
    if (!stream)
        return false;
    bool fine = !failed && !std::ferror(stream);
    // fclose stands before `fine` so that it runs after an earlier failure too. Its result counts,
    // because it writes out the last of the buffer. All this must come before the rename, or an
    // incomplete file could take the target's place.
    fine = std::fclose(std::exchange(stream, nullptr)) == 0 && fine;
    const std::string written = std::exchange(temporary, {});
    if (written.empty())
        return fine;
    if (fine && rename(written.c_str(), target.c_str()) == 0)
        return true;
    unlink(written.c_str());
    return false;
}

void File::Drop()
{
    // A failed replacement is deleted by Close instead of renamed.
    failed = true;
    Close();
}

std::size_t File::Read(void* to, std::size_t size)
{
    if (!stream)
        return 0;
    return std::fread(to, 1, size, stream);
}

bool File::Write(const void* from, std::size_t size)
{
    if (!stream || std::fwrite(from, 1, size, stream) != size)
        failed = true;
    return !failed;
}

bool File::ReadLine(std::string& line)
{
    line.clear();
    int character = EOF;
    // getc_unlocked takes no lock for the character, so one File must not be read by two threads
    // at once.
    while (stream && (character = getc_unlocked(stream)) != EOF && character != '\n')
        line += static_cast<char>(character);
    if (!line.empty() && line.back() == '\r')
        line.pop_back();
    // An empty line ends with "\n" and counts as a line; a last line without "\n" ends with EOF
    // but has text.
    return character != EOF || !line.empty();
}

bool File::Seek(std::int64_t offset, From from)
{
    const int origin = from == From::START ? SEEK_SET : from == From::HERE ? SEEK_CUR : SEEK_END;
    return stream && fseeko(stream, offset, origin) == 0;
}

std::int64_t File::Length() const
{
    if (!stream)
        return 0;
    // Bytes that are still in the buffer are missing from the size that the system knows.
    std::fflush(stream);
    struct stat status;
    return fstat(fileno(stream), &status) == 0 ? status.st_size : 0;
}
