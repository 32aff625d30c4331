/*
 * Runs the ten areas' script functions one after another, from framework to network, and holds no
 * state itself. An area takes part only if its header and its call both stand here.
 */
#include "bindings/AllScripts.h"

#include "bindings/app/AppScripts.h"
#include "bindings/framework/FrameworkScripts.h"
#include "bindings/models/ModelScripts.h"
#include "bindings/network/NetworkScripts.h"
#include "bindings/screens/ScreenScripts.h"
#include "bindings/ships/ShipScripts.h"
#include "bindings/sound/SoundScripts.h"
#include "bindings/ui/UIScripts.h"
#include "bindings/widgets/WidgetScripts.h"
#include "bindings/world/WorldScripts.h"

void AddAllScripts()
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
