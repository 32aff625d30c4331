// Linked into every program of the sanitizers' build.

#include <sanitizer/lsan_interface.h>

// Libraries stay loaded, or a leak's stack could not name the functions in them.
extern "C" int dlclose(void*) { return 0; }

// What drivers and system libraries keep until the process ends, and what the sound libraries lose over a cut file. Never
// the interpreter's library: that would hide each leak of our own inside a call from a script.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:_dri.so\nleak:libEGL\nleak:libGLX\nleak:libX11\nleak:libdbus\nleak:libSDL2\nleak:libvorbis\n";
}

extern "C" const char* __ubsan_default_options() { return "print_stacktrace=1:halt_on_error=1"; }
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }
