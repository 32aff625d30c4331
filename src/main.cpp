#include "app/Modules.h"

int main()
{
    if (!StartModules())
        return 1;
    StopModules();
    return 0;
}
