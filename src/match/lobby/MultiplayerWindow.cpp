/*
 * Holds the lobby window's general part: its panes, its visibility, the status line and the
 * mission menu. Initialize has the scripts build the menus and then registers for the network's
 * events. Showing and hiding pass through the options menu while that is open, so other code
 * should use the overrides here and not those of MainWindow. The mission menu marks the button of
 * the current mission, and a click arrives as an event whose source is that button.
 */
#include "match/lobby/MultiplayerWindow.h"

#include "framework/EventTypes.h"
#include "framework/RKDirectoryNode.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "match/lobby/MatchSettings.h"
#include "screens/OptionsWindow.h"
#include "screens/TopWindow.h"
#include "script/PyEmbed.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXButton.h"

// MainWindow's own version is called on purpose: the override here would look for an open options
// menu and might leave this window as it is.
MultiplayerWindow::MultiplayerWindow() : MainWindow(MWT_MULTIPLAYER, 1, 1) { MainWindow::SetNotVisible(); }

MultiplayerWindow* MultiplayerWindow::Find()
{
    const TopWindow* top = TopWindow::GetTopWindow();
    return top ? Cast<MultiplayerWindow>(top->FindMainWindow(MWT_MULTIPLAYER)) : nullptr;
}

std::optional<RKString> MultiplayerWindow::FindText(const char* key)
{
    // A missing file and a missing key look the same to the caller, who decides what to do:
    // ShowStatus keeps the old text, and the list of players takes an empty name.
    const RKLocalizationDatabase* texts = g_kLocalizationManager.Load("data/RKL/Multiplayer.rkl", false);
    if (!texts || !texts->HasString(key))
        return std::nullopt;
    return texts->GetString(key);
}

void MultiplayerWindow::Initialize()
{
    const ObjectInUse inUse(this);
    // When the menus cannot be built, the window stays without its interface script and without
    // handlers for the network's events.
    if (!PyEmbed_CallFunction("Multiplayer.MultiplayerMenus", "BuildMultiplayerMenus"))
        return;
    PyEmbed_CallFunction("MultiplayerInterfaceHandlers", "Initialize", this);
    // These three have no event type in Handlers(), so they receive nothing until they are
    // registered here as broadcast handlers.
    g_kEventManager.AddBroadcastHandler(ET_NETWORK_MESSAGE_EVENT, this,
                                        HandlerName<&MultiplayerWindow::ReceiveMessageHandler>());
    g_kEventManager.AddBroadcastHandler(ET_NETWORK_CONNECT_EVENT, this,
                                        HandlerName<&MultiplayerWindow::ConnectHandler>());
    g_kEventManager.AddBroadcastHandler(ET_NETWORK_DISCONNECT_EVENT, this,
                                        HandlerName<&MultiplayerWindow::DisconnectHandler>());
}

// -- Visibility -------------------------------------------------------------------------------------------------------

static OptionsWindow* FindOpenMenu()
{
    const TopWindow* top = TopWindow::GetTopWindow();
    auto* menu = top ? Cast<OptionsWindow>(top->FindMainWindow(MWT_OPTIONS)) : nullptr;
    // A hidden options window counts as no menu, so changes of visibility then take effect at
    // once.
    return menu && menu->IsVisible() ? menu : nullptr;
}

// Behind the open menu, a change takes effect when that closes.
void MultiplayerWindow::SetVisible(bool update)
{
    if (OptionsWindow* menu = FindOpenMenu())
        menu->AddToPreviouslyVisible(this);
    else
        MainWindow::SetVisible(update);
}

void MultiplayerWindow::SetNotVisible(bool update)
{
    // Taking the window off the menu's list keeps it from being shown again when the menu closes.
    if (OptionsWindow* menu = FindOpenMenu())
        menu->RemoveFromPreviouslyVisible(this);
    else
        MainWindow::SetNotVisible(update);
}

void MultiplayerWindow::GotFocus(bool update)
{
    MainWindow::GotFocus(update);
    SetVisible(update);
}

void MultiplayerWindow::LostFocus(bool update)
{
    MainWindow::LostFocus(update);
    // Any loss of focus hides the lobby. Code that wants it to stay in view behind another window
    // has to call SetVisible afterwards, as ToggleChatWindow does.
    SetNotVisible(update);
}

void MultiplayerWindow::HideAllChildren()
{
    // The loop runs over a snapshot and tests each entry, so it does not depend on the list of
    // children staying the same while they are being hidden.
    const Snapshot all(*this);
    for (std::size_t i = 0; i < all.GetSize(); ++i)
        if (RKUIObject* child = all[i])
            child->SetNotVisible();
}

bool MultiplayerWindow::IsAnyChildVisible() const
{
    for (std::int32_t i = 0; i < GetTrueNumChildren(); ++i)
        if (GetTrueNthChild(i)->IsVisible())
            return true;
    return false;
}

// -- The status text --------------------------------------------------------------------------------------------------

void MultiplayerWindow::SetStatusMessage(const RKString& text)
{
    const MultiplayerWindow* lobby = Find();
    const auto* window = lobby ? Cast<RKPane>(lobby->GetPane(STATUS_WINDOW)) : nullptr;
    const auto* inside = window ? Cast<RKPane>(window->GetFirstChild()) : nullptr;
    // The text lies two levels below the status pane. If the window, the pane or a level is
    // missing, the call does nothing, so callers need not check for a lobby first.
    if (auto* status = inside ? Cast<RKParagraph>(inside->GetFirstChild()) : nullptr) {
        status->SetString(text);
        status->Layout();
    }
}

void MultiplayerWindow::ShowStatus(const char* key, const RKString& detail)
{
    if (const std::optional<RKString> text = FindText(key))
        SetStatusMessage(*text + detail);
}

// -- Missions ---------------------------------------------------------------------------------------------------------

static std::int32_t FindPositionByName(const RKPane& menu, const std::string& name)
{
    std::int32_t position = 0;
    // The new button goes before the first one with a greater name: Beta between Alpha and Delta
    // gets position 1. Equal names keep the order in which they came, children that are not
    // buttons are passed over, and without a greater name the position is the end. The comparison
    // is by character codes, so capitals come before small letters.
    for (; position < menu.GetNumChildren(); ++position)
        if (const auto* button = Cast<HXButton>(menu.GetNthChild(position));
            button && button->GetName().GetCString() > name)
            break;
    return position;
}

void MultiplayerWindow::BuildMissionMenu(RKPane& menu)
{
    // The buttons about to be made replace the earlier choice. It stays null if no folder matches
    // the current mission.
    chosenMission = nullptr;
    RKDirectoryNode episode;
    episode.ReadFolder("Scripts/Multiplayer/Episode", "", true);
    for (const RKDirectoryNode& folder : episode.GetFolders()) {
        const std::string module = MatchSettings::GetMissionModule(folder.GetName());
        // A mission whose script gives no name is still offered, under the name of its folder.
        const RKString name =
            PyEmbed_CallFunction<RKString>(module + "Name", "GetMissionName").value_or(folder.GetName());
        // The event carries the folder's name, not the one shown. Button and event need each
        // other, so the event is made without a source and gets it once the button exists;
        // SetMissionNameHandler finds the button through it.
        auto* event = NewEvent<RKStringEvent>(ET_SET_MISSION_NAME, nullptr, this, RKString(folder.GetName()));
        auto* button = new HXButton(name, event, HXBSF_SIZE_TO_PARENT);
        event->SetSource(button);
        if (module == MatchSettings::GetMission())
            ChooseMissionButton(button);
        menu.InsertChild(FindPositionByName(menu, name.GetCString()), button);
    }
}

void MultiplayerWindow::ChooseMissionButton(HXButton* button)
{
    // The former button is released first, so at most one is marked. Null just clears the choice.
    if (chosenMission)
        chosenMission->SetChosen(false);
    chosenMission = button;
    if (button)
        button->SetChosen(true);
}

// The scripts record the mission.
void MultiplayerWindow::SetMissionNameHandler(RKEvent* event)
{
    ChooseMissionButton(Cast<HXButton>(event->GetSource()));
    // Without this call the event would end here, and the choice would show in the menu without
    // being recorded.
    CallNextHandler(event);
}

// -- Handlers and saved games -----------------------------------------------------------------------------------------

ClassHandlers MultiplayerWindow::Handlers()
{
    using Self = MultiplayerWindow;
    return {
        On<&Self::SetMissionNameHandler>(ET_SET_MISSION_NAME, "MultiplayerWindow::SetMissionNameHandler"),
        On<&Self::StartGameHandler>(ET_START, "MultiplayerWindow::StartGameHandler"),
        On<&Self::RefreshServerListHandler>(ET_REFRESH_SERVER_LIST, "MultiplayerWindow::RefreshServerListHandler"),
        On<&Self::SelectServerHandler>(ET_SELECT_SERVER_ENTRY, "MultiplayerWindow::SelectServerHandler"),
        On<&Self::SortServerListHandler>(ET_SORT_SERVER_LIST, "MultiplayerWindow::SortServerListHandler"),
        On<&Self::BootPlayerHandler>(ET_PLAYER_BOOT_EVENT, "MultiplayerWindow::BootPlayerHandler"),
        OnScript(ET_MOUSE, "MultiplayerInterfaceHandlers.HandleMouse"),
        OnScript(ET_KEYBOARD, "MultiplayerInterfaceHandlers.HandleKeyboard"),
        Unbound<&Self::ReceiveMessageHandler>("MultiplayerWindow::ReceiveMessageHandler"),
        Unbound<&Self::ConnectHandler>("MultiplayerWindow::ConnectHandler"),
        Unbound<&Self::DisconnectHandler>("MultiplayerWindow::DisconnectHandler"),
    };
}

void MultiplayerWindow::Fields(Record& record)
{
    MainWindow::Fields(record);
    // The panes are saved in the order of the enum Pane, so moving an entry there changes the
    // layout of a saved game. The names, the password and the selected server are not part of it.
    for (ObjRef<RKUIObject>& pane : panes)
        record.NeededRef(pane);
    record.Ref(chosenMission);
    record.Values(isConnected, isGameOver, isDirectJoin);
}
