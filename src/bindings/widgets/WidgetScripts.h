/*
 * Declares the global function AddWidgetScripts, which returns no value.
 */
#pragma once

void AddWidgetScripts();
