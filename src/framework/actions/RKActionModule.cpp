/*
 * Advances the phoneme sequences by the game step at each update, and has the action manager
 * delete all live actions on purge and termination.
 */
#include "framework/actions/RKActionModule.h"

#include "framework/GameClock.h"
#include "framework/actions/RKActionManager.h"
#include "framework/faces/RKPhonemeSequence.h"

RKActionModule& RKActionModule::Get()
{
    static RKActionModule module;
    return module;
}

void RKActionModule::Update() { RKPhonemeSequence::UpdateAll(gameClock.gameStep); }
void RKActionModule::Purge() { g_kRKActionManager.Shutdown(); }
void RKActionModule::Terminate() { Purge(); }
