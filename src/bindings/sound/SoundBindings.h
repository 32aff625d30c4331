/*
 * Declares AddSoundScripts, which takes no arguments and returns nothing.
 */
#pragma once

void AddSoundScripts();
