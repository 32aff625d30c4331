/*
 * Calls the entry function of each of the ten script areas in turn, the framework first and the
 * network last. It looks at no result. A new area needs both its header and its call here.
 */
#include "bindings/AllBindings.h"

#include "bindings/app/AppBindings.h"
#include "bindings/framework/FrameworkBindings.h"
#include "bindings/models/ModelBindings.h"
#include "bindings/network/NetworkBindings.h"
#include "bindings/screens/ScreenBindings.h"
#include "bindings/ships/ShipBindings.h"
#include "bindings/sound/SoundBindings.h"
#include "bindings/ui/UIBindings.h"
#include "bindings/widgets/WidgetBindings.h"
#include "bindings/world/WorldBindings.h"

void AddAllBindings()
{
    AddFrameworkScripts();
    AddAppScripts();
    AddModelScripts();
    AddShipScripts();
    AddWorldScripts();
    AddUIScripts();
    AddWidgetScripts();
    AddScreenScripts();
    AddSoundScripts();
    AddNetworkScripts();
}
