// Linked into every program of the sanitizers' build.

#include <sanitizer/lsan_interface.h>

// Libraries stay loaded, or a leak's stack could not name the functions in them.
extern "C" int dlclose(void*) { return 0; }

// What drivers and system libraries keep until the process ends, and what the sound libraries lose over a cut file.
// Never the interpreter's library: that would hide each leak of our own inside a call from a script.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:_dri.so\nleak:libEGL\nleak:libGLX\nleak:libX11\nleak:libdbus\nleak:libSDL2\nleak:libvorbis\n";
}

// GCC 12 takes a library's thread-local variables that lie 16 bytes into a page for those of an old C library. The leak
// check then crashes on a wild address, in one of 256 cases.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

extern "C" const char* __ubsan_default_options() { return "print_stacktrace=1:halt_on_error=1"; }
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }
