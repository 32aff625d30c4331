/*
 * Defines the fallback game, which is current until another is installed.
 */
#include "world/sets/CurrentGame.h"

CurrentGame CurrentGame::none;
CurrentGame* CurrentGame::current = &none;
