/*
 * Starts and stops the input manager; `RKApplication::Tick` has already polled the devices when
 * `Update` advances the glide by the frame's game step, which is 0 during a pause.
 */
#include "app/InputModule.h"

#include "framework/GameClock.h"
#include "framework/input/RKInputManager.h"
#include "script/PyEmbed.h"

InputModule& InputModule::Get()
{
    static InputModule module;
    return module;
}

void InputModule::Initialize()
{
    g_kInputManager.Init(RKInputManager::RK_KEYBOARD | RKInputManager::RK_MOUSE | RKInputManager::RK_GAMEPAD);
    PyEmbed_CallFunction("KeyConfig", "MapScancodes");
}

void InputModule::Update() { g_kInputManager.UpdateGlide(gameClock.gameStep); }
void InputModule::Terminate() { g_kInputManager.Shutdown(); }
