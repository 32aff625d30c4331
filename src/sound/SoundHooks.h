#pragma once

// Lets the sounds of actions, sets and the pause reach the sound manager, or leaves them silent.
void SetSoundHooks(bool on);
