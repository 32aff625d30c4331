#include "app/VeldanApp.h"
#include "framework/texts/RKConfigMapping.h"
#include "platform/HeapReserve.h"
#include "platform/debug/CrashReport.h"
#include "platform/files/FolderLock.h"

#include <cstdio>

int main(int count, char** words)
{
    HeapReserve::Start();
    const CrashReport crashReport;
    const FolderLock lock;
    if (!lock.IsHeld()) {
        std::fputs("The game is already running in this folder.\n", stderr);
        return 1;
    }
    g_kConfigMapping.LoadConfigFile("Options.cfg");
    return VeldanApp(StartOptions::Read(g_kConfigMapping, StartOptions::FindWords(count, words))).Run();
}
