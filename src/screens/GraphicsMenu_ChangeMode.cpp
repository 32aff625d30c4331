/*
 * Replaces the running renderer with one for another display mode and then moves the interface
 * over to it. ChangeDisplayMode chooses the mode, notes the running one in GraphicsMenuInfo as the
 * way back, and gives up the old renderer before it asks for a new one. Only when a renderer
 * exists does it rewrite the current mode and call AdoptNewRenderer, which compares nothing but
 * simply unloads the old mode's script module and sets up the new one's. If every attempt fails it
 * calls itself once, with m_bWeAreUndoing set.
 */
#include "screens/GraphicsMenu.h"
#include "app/VeldanApp.h"
#include "app/settings/GraphicsMenuInfo.h"
#include "framework/EventTypes.h"
#include "framework/RKModule.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "platform/Window.h"
#include "screens/InterfaceModule.h"
#include "screens/TopWindow.h"
#include "script/PyEmbed_Import.h"

static bool TryRenderer(const GraphicsModeInfo& mode, bool fullScreen, int colorDepth)
{
    return VeldanApp::GetApp()->CreateRenderer(fullScreen, mode.width, mode.height, colorDepth, *mode.description);
}

// Brings the interface from the old mode's icons and layout to the current mode's.
static void AdoptNewRenderer(const GraphicsModeInfo& oldMode)
{
    NiRenderer* renderer = VeldanApp::GetApp()->GetRenderer();
    const std::string deviceName = renderer->GetDeviceDescription().name;
    RKModule::AfterMovieModeAll(renderer);
    PyEmbed_UnloadModule(oldMode.GetVexilModule());
    PyEmbed_CallFunction(GraphicsModeInfo::GetCurrentMode()->GetVexilModule(), "Switch");
    PyEmbed_CallFunction("MainMenu.CardSpecificSetup", "ResChanged", deviceName.c_str());
    InterfaceModule::AnnounceNewScreen(oldMode.GetResolutionIndex());
    PyEmbed_CallFunction("MainMenu.mainmenu", "SetupMenuFont");
}

bool GraphicsMenu::ChangeDisplayMode()
{
    GraphicsMenuInfo& info = GraphicsMenuInfo::Get();
    GraphicsModeInfo* current = GraphicsModeInfo::GetCurrentMode();
    VeldanApp* app = VeldanApp::GetApp();
    if (!current || !app || !Window::Current())
        return false;
    // Undoing goes before canceling, and both go before the current mode. This must be a copy,
    // because m_kUndoMode is overwritten below and the current mode has to stay as it is until a
    // renderer runs.
    GraphicsModeInfo wanted = info.m_bWeAreUndoing     ? info.m_kUndoMode
                              : info.m_bWeAreCanceling ? info.m_kOldMode
                                                       : *current;
    if (!wanted.description)
        return false;
    if (wanted.windowed)
        FitToDesktop(wanted.width, wanted.height);

    // In the nested call for undoing no renderer is left, so this is skipped and m_kUndoMode still
    // holds the mode to return to.
    if (const NiRenderer* running = app->GetRenderer()) {
        info.m_kUndoMode = GraphicsModeInfo::Describe(*running);
        RKModule::BeforeMovieModeAll();
        app->SetRenderer(nullptr);
    }
    info.m_bModeWasChanged = info.m_bDetect = true;
    const bool isAsAsked = TryRenderer(wanted, !wanted.windowed, wanted.colorDepth);
    // Cleared at once so that the next change is an ordinary one. The old value ends the
    // recursion: an undo that fails quits the program instead of trying again.
    const bool wasUndoing = std::exchange(info.m_bWeAreUndoing, false);
    if (!isAsAsked && wasUndoing) { // nothing can be shown any more
        const TopWindow* top = TopWindow::GetTopWindow();
        g_kEventManager.AddEvent(
            NewEvent<RKIntEvent>(ET_QUIT, nullptr, top ? top->FindMainWindow(MWT_OPTIONS) : nullptr, 1));
        return false;
    }
    // The attempts stop at the first success. A window with 32 bits that fails is tried as full
    // screen with 32 bits, then as full screen with 16.
    if (!isAsAsked && !TryRenderer(wanted, true, wanted.colorDepth) && !TryRenderer(wanted, true, 16)) {
        info.m_bWeAreUndoing = true;
        ChangeDisplayMode();
        return false;
    }

    *current = GraphicsModeInfo::Describe(*app->GetRenderer());
    // Points into the current mode's own description, so it has to be set again after the
    // assignment above.
    current->device = current->description->name.c_str();
    // The mode that now works becomes the one to go back to, while its predecessor is handed on as
    // the old mode.
    AdoptNewRenderer(std::exchange(info.m_kUndoMode, *current));
    return isAsAsked;
}
