/*
 * Declares the same function as SoundBindings.h; C++ allows the repetition.
 */
#pragma once

void AddSoundScripts();
