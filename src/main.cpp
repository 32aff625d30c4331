#include "app/VeldanApp.h"
#include "framework/texts/RKConfigMapping.h"
#include "platform/EndSignals.h"
#include "platform/HeapReserve.h"
#include "platform/debug/CrashReport.h"
#include "platform/files/FolderLock.h"
#include "script/PyEmbed_Console.h"

#include <cstdio>
#include <fcntl.h>
#include <unistd.h>

// Some launchers close the standard streams. Then the first files and connections of the program would take their
// place, and get what is written to stderr.
static void OpenStandardStreams()
{
    int file = 0;
    while (file >= 0 && file <= STDERR_FILENO)
        file = open("/dev/null", O_RDWR);
    close(file);
}

int main(int count, char** words)
{
    OpenStandardStreams();
    HeapReserve::Start();
    const CrashReport crashReport;
    const FolderLock lock;
    if (!lock.IsHeld()) {
        std::fputs("The game is already running in this folder.\n", stderr);
        return 1;
    }
    const EndSignals endSignals(PyEmbed_Interrupt);
    g_kConfigMapping.LoadConfigFile("Options.cfg");
    return VeldanApp(StartOptions::Read(g_kConfigMapping, StartOptions::FindWords(count, words))).Run();
}
