/*
 * Builds the widgets of the graphics options and carries out what the player chooses in them. The
 * widgets send events; the handlers write the choice into the current GraphicsModeInfo and apply
 * it with ApplyChosenMode. A new resolution goes through stages linked by events to the top
 * window: a question, a trial in ChangeResolution, then the choice in AskToKeepResolution to keep
 * it or go back. The registered menu, its toggles and its texts are shared through
 * GraphicsMenuInfo, where they are looked up again after a change of mode.
 */
#include "screens/GraphicsMenu.h"

#include "app/VeldanApp.h"
#include "app/settings/GraphicsMenuInfo.h"
#include "framework/EventTypes.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "platform/Format.h"
#include "platform/Window.h"
#include "screens/OptionTexts.h"
#include "screens/TopWindow.h"
#include "screens/dialogs/ModalDialogWindow.h"
#include "script/PyEmbed.h"
#include "widgets/HXMenu.h"
#include "widgets/HXToggle.h"

#include <algorithm>
#include <utility>

namespace graphics_menu {

// Stands for the old mode in an event that brings it back, when it is none that can be selected: one from Options.cfg.
constexpr std::int32_t UNLISTED_MODE = -1;

enum Toggle : std::int32_t { SIZE_TOGGLE, DEPTH_TOGGLE }; // the value of ET_GRAPHICS_BUTTON_CLICKED

// Null unless there is also a current mode.
static NiRenderer* GetRunningRenderer()
{
    return VeldanApp::GetApp() && GraphicsModeInfo::GetCurrentMode() ? VeldanApp::GetApp()->GetRenderer() : nullptr;
}

static bool CanRenderer(std::uint32_t capability)
{
    return GetRunningRenderer() && (GetRunningRenderer()->GetDeviceDescription().flags & capability);
}

// The device lists only the sizes that the interface has layouts for.
static std::vector<NiDisplayMode> GetSelectableModes(const NiRenderer& renderer)
{
    // This is a copy, so the renderer's own list stays whole. Since the filter uses the current
    // colour depth, an index into the result means something else once the depth changes.
    std::vector<NiDisplayMode> modes = renderer.GetDeviceDescription().modes;
    std::erase_if(
        modes, [](const NiDisplayMode& mode) { return mode.bits != GraphicsModeInfo::GetCurrentMode()->colorDepth; });
    return modes;
}

static std::string GetDisplayName(std::string name)
{
    // Each filler is removed once, in this order: "Direct3D HAL on Card" becomes "HAL on Card" and
    // then "Card".
    for (const std::string_view filler : {"Direct3D ", "HAL on "})
        if (const std::size_t found = name.find(filler); found != name.npos)
            name.erase(found, filler.size());
    return name;
}

// The item for the setting in use gets the focus. It is disabled when choosing it would change nothing.
static HXButton* AddChoice(HXMenu& menu, const RKString& caption, RKEvent* event, bool isCurrent)
{
    auto* button = new HXButton(caption, event);
    menu.AddChild(button);
    if (isCurrent)
        menu.SetFocus(button);
    if (isCurrent && GraphicsMenuInfo::Get().m_bDetect)
        button->SetDisabled();
    return button;
}

static HXMenu* DisableIfEmpty(HXMenu* menu)
{
    if (menu->GetNumChildren() == 0)
        menu->SetDisabled();
    return menu;
}

static HXToggle* NewFixedToggle(const char* captionKey, const char* valueKey)
{
    // The toggle has a single state without an event and is disabled, so it merely displays a
    // setting that the device cannot change.
    auto* toggle = new HXToggle(GetOptionText(captionKey), 0, {{{GetOptionText(valueKey), {}}}});
    toggle->SetDisabled();
    return toggle;
}

static bool ApplyChosenMode()
{
    // While this flag is set, the functions that build the menus copy the renderer's device and
    // size into the current mode. A menu rebuilt during the change would overwrite the choice that
    // is about to be applied.
    GraphicsMenuInfo::Get().m_bDetect = false;
    return GraphicsMenu::ChangeDisplayMode();
}

} // namespace graphics_menu

ClassHandlers GraphicsMenu::Handlers()
{
    return {
        On<&GraphicsMenu::HandleButtons>(ET_GRAPHICS_BUTTON_CLICKED, "GraphicsMenu::HandleButtons"),
        On<&GraphicsMenu::DeviceChangeHandler>(ET_GRAPHICS_DEVICE_CHANGE, "GraphicsMenu::DeviceChangeHandler"),
        On<&GraphicsMenu::ResolutionChangePreHandler>(ET_GRAPHICS_RESOLUTION_CHANGE,
                                                      "GraphicsMenu::ResolutionChangePreHandler"),
    };
}

GraphicsMenu::GraphicsMenu() { Register(); }

GraphicsMenu::~GraphicsMenu()
{
    // Only the registered menu unloads the texts. If a newer menu has taken its place, that one
    // still needs them.
    if (GetGraphicsMenu() == this)
        g_kLocalizationManager.Unload(std::exchange(GraphicsMenuInfo::Get().ms_pDatabase, nullptr));
}

void GraphicsMenu::Register()
{
    GraphicsMenuInfo& info = GraphicsMenuInfo::Get();
    // The texts are loaded for the first menu only. One that registers while another is still
    // known takes over the loaded database.
    if (!info.ms_pGraphicsMenu)
        info.ms_pDatabase = g_kLocalizationManager.Load(OPTION_TEXTS);
    info.ms_pGraphicsMenu = this;
}

GraphicsMenu* GraphicsMenu::GetGraphicsMenu() { return Cast<GraphicsMenu>(GraphicsMenuInfo::Get().ms_pGraphicsMenu); }

// -- The widgets ------------------------------------------------------------------------------------------------------

HXMenu* GraphicsMenu::GetDevicesMenu()
{
    using namespace graphics_menu;
    const NiRenderer* renderer = GetRunningRenderer();
    if (!renderer)
        return nullptr;
    GraphicsModeInfo& mode = *GraphicsModeInfo::GetCurrentMode();
    const std::string& runningName = renderer->GetDeviceDescription().name;
    // The name of the running device replaces the stored one, so the caption tells what is really
    // in use.
    if (GraphicsMenuInfo::Get().m_bDetect)
        mode.device = runningName.c_str();

    auto* menu = new HXMenu(GetOptionText("Display Device") + (" [" + GetDisplayName(mode.device.value_or("")) + "]"));
    for (const NiDeviceDescription& device : NiRenderer::GetDevices())
        if (device.flags & NiDeviceDescription::USABLE)
            AddChoice(*menu, GetDisplayName(device.name),
                      NewEvent<RKIntEvent>(ET_GRAPHICS_DEVICE_CHANGE, this, this, menu->GetNumChildren()),
                      device.name == runningName);
    return DisableIfEmpty(menu);
}

HXMenu* GraphicsMenu::GetResolutionMenu()
{
    using namespace graphics_menu;
    if (!GetRunningRenderer())
        return nullptr;
    GraphicsModeInfo& mode = *GraphicsModeInfo::GetCurrentMode();
    // The script called below may delete this menu. `self` is then null, and the function leaves
    // before it uses `this` in an event.
    const ObjRef<GraphicsMenu> self = this;
    // 0 means no limit, and it is also the result when the script gives no answer.
    const std::int32_t widest =
        PyEmbed_CallFunction<std::int32_t>("MainMenu.CardSpecificSetup", "GetMaxRez", mode.device.Get()).value_or(0);
    // Fetched only after the script has run, which may have changed the renderer.
    const NiRenderer* renderer = GetRunningRenderer();
    if (!self || !renderer)
        return nullptr;
    // The size really on the screen replaces the stored one, so the caption and the focused item
    // agree with it.
    if (GraphicsMenuInfo::Get().m_bDetect)
        mode.width = renderer->GetScreenWidth(), mode.height = renderer->GetScreenHeight();

    const WorkArea desktop = GetWorkArea();
    auto* menu = new HXMenu(GetOptionText("Resolution") + Format(" [%d x %d]", mode.width, mode.height));
    for (const NiDisplayMode& size : GetSelectableModes(*renderer)) {
        if (widest != 0 && size.width > widest)
            continue;
        HXButton* button =
            AddChoice(*menu, Format("%d x %d", size.width, size.height),
                      NewEvent<RKIntEvent>(ET_GRAPHICS_RESOLUTION_CHANGE, this, this, menu->GetNumChildren()),
                      size.width == mode.width && size.height == mode.height);
        // A window must be smaller than the work area in both directions. With 1920 x 1040
        // available, 1920 x 1080 and 1280 x 1040 are disabled while 1280 x 720 can be chosen.
        if (mode.windowed && (size.width >= desktop.width || size.height >= desktop.height))
            button->SetDisabled();
    }
    return DisableIfEmpty(menu);
}

HXToggle* GraphicsMenu::NewToggle(const char* captionKey, std::int32_t button, bool isOn, const char* offKey,
                                  const char* onKey)
{
    // Both states send the same event. Its value says which toggle was clicked, and HandleButtons
    // reads the new state from the toggle itself.
    const EventRef event = NewEvent<RKIntEvent>(ET_GRAPHICS_BUTTON_CLICKED, this, this, button);
    return new HXToggle(GetOptionText(captionKey), isOn,
                        {{{GetOptionText(offKey), event}, {GetOptionText(onKey), event}}});
}

HXToggle* GraphicsMenu::GetColorDepthToggle()
{
    using namespace graphics_menu;
    GraphicsMenuInfo& info = GraphicsMenuInfo::Get();
    HXToggle* toggle = nullptr;
    if (CanRenderer(NiDeviceDescription::CAN_SWITCH_DEPTH)) {
        // During detection the renderer's flag counts, otherwise the stored mode, where everything
        // but 16 bits is shown as high.
        const bool isDeep = info.m_bDetect ? GetRunningRenderer()->GetFlags() & NiRenderer::TRUE_COLOR
                                           : GraphicsModeInfo::GetCurrentMode()->colorDepth != 16;
        toggle = NewToggle("Color depth:", DEPTH_TOGGLE, isDeep, "[LOW] HIGH", "LOW [HIGH]");
    } else {
        toggle = NewFixedToggle("Color depth:", "LOW");
    }
    // HandleButtons and ResetToggles reach the toggle only through this pointer, so the fixed one
    // is stored as well.
    info.m_pColorDepthToggle = toggle;
    return toggle;
}

HXToggle* GraphicsMenu::GetSizeToggle()
{
    using namespace graphics_menu;
    HXToggle* toggle = CanRenderer(NiDeviceDescription::CAN_RUN_WINDOWED)
                           ? NewToggle("Size:", SIZE_TOGGLE, GraphicsModeInfo::GetCurrentMode()->windowed,
                                       "[FULL-SCREEN] WINDOWED", "FULL-SCREEN [WINDOWED]")
                           : NewFixedToggle("Size:", "FULL SCREEN");
    GraphicsMenuInfo::Get().m_pSizeToggle = toggle;
    return toggle;
}

// Sets both toggles from the current mode. This is needed after a click, because a toggle flips
// before it is known whether the change works.
void GraphicsMenu::ResetToggles()
{
    using graphics_menu::CanRenderer;
    const GraphicsMenuInfo& info = GraphicsMenuInfo::Get();
    const GraphicsModeInfo* mode = GraphicsModeInfo::GetCurrentMode();
    if (!GetGraphicsMenu() || !mode)
        return;
    const bool isWindowed = CanRenderer(NiDeviceDescription::CAN_RUN_WINDOWED) && mode->windowed;
    const bool canSwitchDepth = CanRenderer(NiDeviceDescription::CAN_SWITCH_DEPTH);
    if (auto* size = Cast<HXToggle>(info.m_pSizeToggle))
        size->SetState(isWindowed);
    if (auto* depth = Cast<HXToggle>(info.m_pColorDepthToggle)) {
        // The depth can be switched in full screen only. In a window the toggle is disabled but
        // still shows the depth of the mode.
        canSwitchDepth && !isWindowed ? depth->SetEnabled() : depth->SetDisabled();
        if (canSwitchDepth)
            depth->SetState(mode->colorDepth != 16);
    }
}

// -- Event handlers. A change of mode runs scripts, which may delete this menu. ---------------------------------------

void GraphicsMenu::HandleButtons(RKEvent* event)
{
    using namespace graphics_menu;
    const GraphicsMenuInfo& info = GraphicsMenuInfo::Get();
    const auto* click = Cast<RKIntEvent>(event);
    if (!click || !GetRunningRenderer())
        return;
    GraphicsModeInfo& mode = *GraphicsModeInfo::GetCurrentMode();
    const char* failure = nullptr;
    if (const auto* depth = Cast<HXToggle>(info.m_pColorDepthToggle); depth && click->GetValue() == DEPTH_TOGGLE) {
        // State 1 is the high depth, as in the order of the captions in GetColorDepthToggle.
        mode.colorDepth = depth->GetState() == 1 ? 32 : 16;
        failure = ApplyChosenMode() ? nullptr : "Color Depth Failed";
    } else if (const auto* size = Cast<HXToggle>(info.m_pSizeToggle); size && click->GetValue() == SIZE_TOGGLE) {
        // The first change switches the window; the second sets the size that fits its new kind.
        mode.windowed = size->GetState() != 0;
        // If the scripts of the first change deleted the menu, the second change is left out and
        // the whole counts as a success. If the first one fails, the second is not tried.
        const bool hasChanged = ApplyChosenMode() && (!GetGraphicsMenu() || ApplyChosenMode());
        failure = hasChanged ? nullptr : "Change Resolution Failed";
    }
    // From here on no member of this menu is used, since it may be gone. ResetToggles checks for a
    // registered menu itself.
    ResetToggles();
    if (failure)
        ModalDialogWindow::Tell(failure);
}

void GraphicsMenu::DeviceChangeHandler(RKEvent* event)
{
    const auto* choice = Cast<RKIntEvent>(event);
    if (!choice || !graphics_menu::GetRunningRenderer())
        return;
    GraphicsModeInfo& mode = *GraphicsModeInfo::GetCurrentMode();
    using Device = NiDeviceDescription;
    const std::uint32_t needed = Device::USABLE | (mode.windowed ? Device::CAN_RUN_WINDOWED : 0u) |
                                 (mode.colorDepth == 32 ? Device::CAN_SWITCH_DEPTH : 0u);
    std::int32_t index = 0;
    for (const Device& device : NiRenderer::GetDevices()) {
        if ((device.flags & needed) != needed || index++ != choice->GetValue())
            continue;
        mode.description = device;
        mode.device = device.name.c_str();
        graphics_menu::ApplyChosenMode();
        return;
    }
}

void GraphicsMenu::ResolutionChangePreHandler(RKEvent* event)
{
    if (const auto* choice = Cast<RKIntEvent>(event)) {
        // Nothing changes yet: only the OK button carries the event that starts the trial. It goes
        // to the top window, not to this menu.
        RKEvent* tryIt = NewEvent<RKIntEvent>(ET_GRAPHICS_RESOLUTION_CHANGE_STAGE2, this, TopWindow::GetTopWindow(),
                                              choice->GetValue());
        ModalDialogWindow::Ask("Change Res Help", {"OK", tryIt}, {"Cancel"});
    }
    CallNextHandler(event);
}

// A trial tells the top window how it went, so that the player can be asked. With `isTrial` false,
// as for going back, the mode is changed without any further question.
void GraphicsMenu::ChangeResolution(std::int32_t modeIndex, bool isTrial)
{
    using namespace graphics_menu;
    const std::vector<NiDisplayMode> modes =
        GetRunningRenderer() ? GetSelectableModes(*GetRunningRenderer()) : std::vector<NiDisplayMode>();
    // With 5 modes a trial accepts 0 to 4. Going back also accepts UNLISTED_MODE, which is -1.
    if (modes.empty() || modeIndex < (isTrial ? 0 : UNLISTED_MODE) || modeIndex >= std::ssize(modes))
        return;
    GraphicsModeInfo& mode = *GraphicsModeInfo::GetCurrentMode();
    const auto old = std::ranges::find(modes, NiDisplayMode{mode.width, mode.height, mode.colorDepth});
    const auto oldIndex = old == modes.end() ? UNLISTED_MODE : static_cast<std::int32_t>(old - modes.begin());

    // Stores the current mode as the old one and takes out the one stored before. Suppose the game
    // runs at an unlisted 1000 x 700 and 1280 x 720 is tried: the trial stores 1000 x 700 and
    // passes on -1. The call with -1 then takes 1000 x 700 out again and restores it.
    const GraphicsModeInfo unlisted = std::exchange(GraphicsMenuInfo::Get().m_kOldMode, mode);
    if (modeIndex == UNLISTED_MODE) {
        mode.width = unlisted.width, mode.height = unlisted.height;
    } else {
        const NiDisplayMode& wanted = modes[static_cast<std::size_t>(modeIndex)];
        mode.width = wanted.width, mode.height = wanted.height;
    }
    // Stage 4 follows a mode that was set, stage 3 one that failed.
    const std::int32_t nextStage =
        ApplyChosenMode() ? ET_GRAPHICS_RESOLUTION_CHANGE_STAGE4 : ET_GRAPHICS_RESOLUTION_CHANGE_STAGE3;
    // An event after going back would open the question again. The source is null because the
    // change may have deleted this menu.
    if (isTrial)
        g_kEventManager.AddEvent(NewEvent<RKIntEvent>(nextStage, nullptr, TopWindow::GetTopWindow(), oldIndex));
}

// After a failure the only button goes back to the old mode. After a success "Keep" carries no
// event, so the new mode simply stays.
void GraphicsMenu::AskToKeepResolution(std::int32_t oldModeIndex, bool hasChanged)
{
    const EventRef revert =
        NewEvent<RKIntEvent>(ET_GRAPHICS_RESOLUTION_REVERT, nullptr, TopWindow::GetTopWindow(), oldModeIndex);
    if (!hasChanged)
        ModalDialogWindow::Ask("Change Resolution Failed", {"OK", revert}, {});
    else if (ModalDialogWindow* dialog = ModalDialogWindow::Ask("Keep Resolution", {"Keep"}, {"Revert", revert}))
        dialog->FocusCancelButton(); // a player who sees nothing presses Enter
}

void GraphicsMenu::Fields(Record& record)
{
    RKPane::Fields(record);
    GraphicsMenuInfo& info = GraphicsMenuInfo::Get();
    // The toggles in use are known to GraphicsMenuInfo, not to the menu, so they are copied into
    // members that the record can save.
    if (record.IsSaving())
        savedSizeToggle = info.m_pSizeToggle, savedDepthToggle = info.m_pColorDepthToggle;
    record.Ref(savedSizeToggle);
    record.Ref(savedDepthToggle);
    // The shared pointers are set in this last step, when the saved references have been turned
    // into objects again. Register makes this the current menu and loads the texts if no other
    // menu is known.
    if (record.IsFixingUp()) {
        Register();
        info.m_pSizeToggle = savedSizeToggle, info.m_pColorDepthToggle = savedDepthToggle;
    }
}
