/*
 * Draws two black effects over the screen: bars that slide in and out for a cutscene, and a
 * full-screen fade. The start and end methods set a state or target and a duration, and the update
 * methods then carry the effect on step by step. Bars count timeLeft down by each step, while a
 * fade aims at fadeEnd, a moment of game time. Neither is drawn while the options menu is visible:
 * the bars are deleted and rebuilt later, the fade quad is just hidden.
 */
#include "screens/TopWindow.h"
#include "app/settings/GraphicsModeInfo.h"
#include "framework/GameClock.h"
#include "screens/InterfaceModule.h"
#include "screens/TacticalWindow.h"
#include "screens/dialogs/HXMissionLog.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "script/PyEmbed.h"
#include "ui/controls/RKIcon.h"

#include <algorithm>

// An untextured quad behind all views, so that subtitles stay readable on black.
RKIcon* TopWindow::AddBlackIcon(const NiColorA& color)
{
    constexpr int plain = 200;
    const GraphicsModeInfo* mode = GraphicsModeInfo::GetCurrentMode();
    auto* icon = new RKIcon(mode ? mode->GetVexilString() : nullptr, plain, &color);
    AddChild(icon, 0, 0, false);
    return icon;
}

// -- Cutscenes --------------------------------------------------------------------------------------------------------

bool TopWindow::StartCutscene(float time, float height, bool updateReticles)
{
    // Runs even if the call is then refused because a cutscene is already on.
    PyEmbed_CallFunction("TacticalInterfaceHandlers", "StopShip");
    if (cutscene == SLIDING_IN || cutscene == BARS_SHOWN)
        return false;
    // Bars that still slide out turn round where they are.
    const float shown = topBar && height > 0 ? std::min(topBar->GetHeight() / height, 1.0f) : 0;
    cutscene = SLIDING_IN;
    transitionTime = time;
    // With bars at 0.1 of a height of 0.2, shown is 0.5, so a time of 2 leaves 1. UpdateCutscene
    // then computes 1 - 1/2 and goes on from the same 0.1 without a jump.
    timeLeft = time * (1 - shown);
    barHeight = height;
    PlaceBars(height * shown);
    // Both hold the game, and nobody could close them any more.
    if (HXMissionLog* const log = HXMissionLog::GetMissionLog())
        log->CloseLog();
    if (MainWindow* const console = FindMainWindow(MWT_CONSOLE))
        console->SetNotVisible(false);
    // Input stays locked during the slide out as well; FinishCutscene gives it back.
    AllowKeyboardInput(false);
    AllowMouseInput(false);
    if (updateReticles)
        ReticleManagerWindow::UpdateVisibility();
    InterfaceModule::DoTheRightThing();
    return true;
}

// Begins the slide out and no more. Bars and input lock go when UpdateCutscene has used up
// timeLeft and calls FinishCutscene.
bool TopWindow::EndCutscene(float time)
{
    if (cutscene == NO_CUTSCENE || cutscene == SLIDING_OUT)
        return false;
    cutscene = SLIDING_OUT;
    transitionTime = timeLeft = time;
    InterfaceModule::DoTheRightThing();
    return true;
}

void TopWindow::FinishCutscene()
{
    // AbortCutscene can arrive here with no cutscene on, and then the tactical view must not be
    // told to take control.
    const bool wasRunning = std::exchange(cutscene, NO_CUTSCENE) != NO_CUTSCENE;
    AllowKeyboardInput();
    AllowMouseInput();
    RemoveBars();
    ReticleManagerWindow::UpdateVisibility();
    if (auto* view = Cast<TacticalWindow>(GetFocus()); view && wasRunning)
        view->TakeControlWindow(true);
}

void TopWindow::AbortCutscene()
{
    FinishCutscene();
    InterfaceModule::DoTheRightThing();
}

// Waits, without its bars, while the menu is open.
void TopWindow::UpdateCutscene(float step)
{
    // Returning before the countdown makes the slide stand still behind the menu.
    if (IsWindowVisible(MWT_OPTIONS))
        return RemoveBars();
    timeLeft -= step;
    if (timeLeft <= 0 && cutscene == SLIDING_OUT)
        return FinishCutscene();
    if (timeLeft <= 0 && cutscene == SLIDING_IN)
        cutscene = BARS_SHOWN;
    // A duration of zero counts as finished and avoids the division. With 0.5 of 2 left, left is
    // 0.25: bars sliding in stand at 0.75 of barHeight, bars sliding out at 0.25.
    const float left = transitionTime > 0 ? timeLeft / transitionTime : 0;
    PlaceBars(barHeight * (cutscene == SLIDING_IN ? 1 - left : cutscene == SLIDING_OUT ? left : 1));
}

// The height is a fraction of the screen: at 0.1 the lower bar starts at 0.9. Missing bars are
// created here, so this also restores them after the menu closes.
void TopWindow::PlaceBars(float height)
{
    for (ObjRef<RKIcon>* bar : {&topBar, &bottomBar}) {
        if (!*bar)
            *bar = AddBlackIcon(NiColorA::BLACK);
        (*bar)->Resize(1, height);
        (*bar)->SetPosition(0, bar == &topBar ? 0 : 1 - height);
    }
}

void TopWindow::RemoveBars()
{
    // The members are not reset by hand; PlaceBars relies on a reference turning empty when its
    // object is deleted.
    for (const ObjRef<RKIcon>& bar : {topBar, bottomBar})
        if (bar)
            DeleteChild(bar);
}

// -- Fades ------------------------------------------------------------------------------------------------------------

bool TopWindow::FadeOut(float time)
{
    constexpr float overTheEdges = 1.01f;
    fadeTarget = NiColorA::BLACK;
    if (fadeIcon) {
        // A fade that is partly done takes only its share of the time: from alpha 0.75, a time of
        // 4 leaves 1. On full black, fadeEnd stays as it was.
        if (const float way = 1 - fadeIcon->GetColor().a; way > 0)
            fadeEnd = gameClock.gameTime + time * way;
        return true;
    }
    fadeEnd = gameClock.gameTime + time;
    fadeIcon = AddBlackIcon({0, 0, 0, 0});
    fadeIcon->Resize(overTheEdges, overTheEdges);
    if (IsWindowVisible(MWT_OPTIONS))
        fadeIcon->SetNotVisible(false);
    return true;
}

bool TopWindow::FadeIn(float time)
{
    // Without a quad the screen is already clear, so setting the target starts nothing.
    fadeTarget = {0, 0, 0, 0};
    if (fadeIcon && fadeIcon->GetColor().a > 0)
        fadeEnd = gameClock.gameTime + time * fadeIcon->GetColor().a;
    return true;
}

// Also true while the screen rests on full black, since the quad is deleted only after a fade in
// or by AbortFade.
bool TopWindow::IsFading() const { return fadeIcon; }

void TopWindow::AbortFade()
{
    if (fadeIcon)
        DeleteChild(fadeIcon);
}

void TopWindow::UpdateFade(float step)
{
    // The quad must exist here, so callers ask IsFading first.
    if (IsWindowVisible(MWT_OPTIONS))
        return fadeIcon->SetNotVisible(false);
    if (!fadeIcon->IsVisible())
        fadeIcon->SetVisible();
    const float left = fadeEnd - gameClock.gameTime;
    if (left <= 0 && fadeTarget.a == 0)
        return AbortFade();
    // Once time is up the target is taken exactly, so no rounding error remains.
    NiColorA color = left > 0 ? fadeIcon->GetColor() : fadeTarget;
    // Dividing by left + step, the time that remained before this step, keeps the fade linear.
    // From 0 to 1 with steps of 0.25 and 0.75 left, alpha becomes 0.25; at the next step 0.25 +
    // 0.75 * 0.25 / 0.75 gives 0.5.
    if (left > 0 && step > 0)
        color.a += (fadeTarget.a - color.a) * step / (left + step);
    fadeIcon->SetColor(&color);
}
