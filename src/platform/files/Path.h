#pragma once

#include <string>
#include <string_view>

// The path resolver: maps file names as content spells them to files on disk.
//
// In the program a name is Latin-1, with either slash and in any case; on disk it is UTF-8. Everything that opens,
// tests, lists or deletes a file takes the program's form and resolves it by itself: File, Folder and the rest need no
// call to ResolvePath. Call it for what talks to a library that opens files itself, and for keys of file caches: one
// file has one resolved path, however its name was written.
//
//   "\" counts as "/"; double slashes and "./" fold, "part/.." too; a drive letter is dropped and the rest is absolute.
//   Each part: the exact name first, else the first one in byte order that differs in case only. A part may also be
//   spelled as on disk: paths from the command line or the system are, and lead through folders of any alphabet.
//   What does not exist yet keeps its name as given, in the folder found that way.

// The path for the operating system, UTF-8. Relative names stay relative to the working folder; "" is ".".
// A file that has exactly this name costs one test and no search of folders.
std::string ResolvePath(std::string_view name);

// The same without a look at the disk: slashes, folding and drive letter only; still Latin-1.
std::string NormalPath(std::string_view name);

// Equal but for upper and lower case, accented letters included.
bool SameFileName(std::string_view a, std::string_view b);

// Whether a script or another player may name this file for writing: only relative names without "..", "", drive or
// zero byte. Nor a hidden file, whose name begins with a dot.
bool IsInsideGameFolder(std::string_view name);
// Whether the name ends in ".py" or ".pyc", in any case.
bool IsPythonFileName(std::string_view name);
// Whether a data file may be written under a name that a script has chosen: inside the game folder, and over no script.
bool IsWritableByScripts(std::string_view name);
// A single path component: no slash, colon or zero byte, and not "", "." or "..".
bool IsSinglePathPart(std::string_view name);

// "a/b.txt" is the file "b.txt" in the folder "a". A name without a slash lies in "".
std::string_view FileNameOf(std::string_view name);
std::string_view FolderOf(std::string_view name);

// Where the running program lies; UTF-8, for the operating system.
std::string ExecutablePath();
