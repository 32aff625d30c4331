/*
 * Registers the menu colour scheme as a singleton class without functions, then links global
 * colours and indents to script names.
 */
#include "script/binding/Bindings.h"
#include "widgets/Palette.h"

namespace Bindings {

void AddWidgetBindings()
{
    AddClass(scriptClass<HXMenuColorScheme>({}, SINGLETON)); // only to be handed on
// PALETTE applies this macro to its colours, and the comma at its end separates the list entries.
#define PALETTE_COLOR(name) linked(name, #name),
    AddLinkedGlobals({PALETTE(PALETTE_COLOR)});
#undef PALETTE_COLOR
    // For the three arrays, the first element is what gets linked.
    AddLinkedGlobals({
        linkedReadOnly(g_kHXButtonColors[0].normal, "g_kHXButtonColors"),
        linkedReadOnly(g_kHXMenuColors[0], "g_kHXMenuColors"),
        linkedReadOnly(g_pConditionColors[0], "g_pConditionColors"),
        linked(DEFAULT_HX_INDENT_HORIZ, "DEFAULT_HX_INDENT_HORIZ"),
        linked(DEFAULT_HX_INDENT_VERT, "DEFAULT_HX_INDENT_VERT"),
        linked(MARKER_INDENT_HORIZ, "MARKER_INDENT_HORIZ"),
        linked(TAC_WEAPONS_CTRL_INDENT_HORIZ, "TAC_WEAPONS_CTRL_INDENT_HORIZ"),
    });
}

} // namespace Bindings
