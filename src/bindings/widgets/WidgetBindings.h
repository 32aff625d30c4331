/*
 * Declares AddWidgetScripts in the global namespace, without arguments or result.
 */
#pragma once

void AddWidgetScripts();
