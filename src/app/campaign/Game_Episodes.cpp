/*
 * Joins the game to its episode and releases the events that wait for loading. Requests for an
 * episode go to the slot, whose event is sent when a mission reports through MissionReady. Events
 * that wait for models are collected in a list instead, which the game works off in its idle time.
 */
#include "app/campaign/Game.h"
#include "app/VeldanModule.h"
#include "app/campaign/Episode.h"
#include "app/campaign/ScriptObjectSlot.h"
#include "framework/LocalMachine.h"
#include "screens/OptionsWindow.h"
#include "screens/TopWindow.h"
#include "script/PyEmbed.h"

Episode* Game::GetCurrentEpisode() const { return episode->Get(); }

void Game::LoadEpisode(const char* name, RKEvent* done) { episode->Load(name, done); }

void Game::LoadEpisodeHandler(RKEvent* event) { episode->Load(event); }

void Game::AddPersistentModule(const char* name)
{
    ScriptObject::AddPersistentModule(name);
    if (Episode* present = GetCurrentEpisode())
        present->AddPersistentModule(name);
}

void Game::AfterPreLoad(RKEvent* event)
{
    // Without a game no idle time would ever empty the list, so the event goes straight to the
    // queue.
    if (current)
        current->SetPreLoadDoneEvent(event);
    else
        g_kEventManager.AddEvent(event);
}

void Game::SetPreLoadDoneEvent(RKEvent* event)
{
    if (event)
        preLoadDoneEvents.emplace_back(event);
}

void Game::MissionReady()
{
    // Only for the first mission; later ones just release the event below. The flag is saved, so a
    // loaded game does not repeat this.
    if (!isStarted) {
        isStarted = true;
        // If the player opened the menu during loading, the bridge waits behind it and the game is paused.
        TopWindow* top = TopWindow::GetTopWindow();
        auto* menu = top ? Cast<OptionsWindow>(top->FindMainWindow(MWT_OPTIONS)) : nullptr;
        const bool isMenuOpen = menu && menu->IsVisible();
        if (isMenuOpen)
            menu->ShowAfterwards(top->FindMainWindow(MWT_BRIDGE));
        else if (top && !localMachine.IsMultiplayer())
            top->ForceBridgeVisible();
        PyEmbed_CallFunction("loadsplash", "RemoveSplashScreen");
        // Must come before Pause, or it would undo the pause that the open menu needs.
        g_kVeldanModule.ForceUnpause();
        if (isMenuOpen)
            g_kVeldanModule.Pause(true);
    }
    episode->SendDone();
}
