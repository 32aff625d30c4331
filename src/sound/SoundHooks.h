#pragma once

// Connects the sound actions of the framework to the sound manager, or disconnects them.
void SetSoundHooks(bool on);
