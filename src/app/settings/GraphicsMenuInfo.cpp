/*
 * Creates the menu's state at the first call and returns that same object from then on.
 */
#include "app/settings/GraphicsMenuInfo.h"

GraphicsMenuInfo& GraphicsMenuInfo::Get()
{
    static GraphicsMenuInfo info;
    return info;
}
