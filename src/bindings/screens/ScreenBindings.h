#pragma once

// What scripts may call of the game's screens.
void AddScreenScripts();
