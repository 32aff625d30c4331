#pragma once

// What scripts may call of the interface toolkit.
void AddUIScripts();
