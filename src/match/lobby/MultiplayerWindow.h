#pragma once

#include "framework/texts/RKString.h"
#include "network/listing/ServerRecord.h"
#include "platform/HostLookup.h"
#include "screens/MainWindow.h"

#include <array>
#include <optional>

class HXButton;
class RKMessage;

// The lobby, and all that a match shows over the world. Multiplayer.MultiplayerMenus builds its panes. This class
// starts the network and creates the game when the host says so (_Connect), drives the server browser (_Servers), and
// opens the chat line (_Chat).
//
//   ET_START -> the network connects -> the host checks the scripts and sends its welcome -> a MultiplayerGame
//
// It is visible while it has the focus, and when it is shown on purpose behind the tactical view.
class MultiplayerWindow : public MainWindow {
    RK_CLASS(MultiplayerWindow, MainWindow, CT_MULTIPLAYER_WINDOW, Creatable{}, OwnHandlers{})

    // The panes that the scripts hand over, in the order in which they are saved.
    enum Pane {
        MULTIPLAYER_MENU,
        HOST_MENU,
        DEDICATED_SERVER_MENU,
        JOIN_MENU,
        DIRECT_JOIN_MENU,
        MISSION_PANE,
        STATUS_WINDOW, // its first child's first child is the status text
        END_WINDOW,
        CHAT_WINDOW, // its first child holds the entry line and, behind that, its label
        PLAYER_LIST_WINDOW,
        PANE_COUNT
    };

    explicit MultiplayerWindow(std::int32_t id) : MainWindow(id) {}
    MultiplayerWindow();

    static MultiplayerWindow* Find(); // the top window's; null without one
    // A text of Multiplayer.rkl; empty when it is missing.
    static std::optional<RKString> FindText(const char* key);

    // -- Panes --------------------------------------------------------------------------------------------------------
    RKUIObject* GetPane(Pane pane) const { return panes[pane]; }
    void SetPane(Pane pane, RKUIObject* object) { panes[pane] = object; }
    void HideAllChildren();
    bool IsAnyChildVisible() const;

    static void SetStatusMessage(const RKString& text);
    // The text of that key, followed by the detail. A missing text leaves the status as it is.
    static void ShowStatus(const char* key, const RKString& detail = {});

    // -- Settings of the connection. ET_START takes the three texts from the options. ---------------------------------
    const RKString& GetGameName() const { return gameName; }
    void SetGameName(const RKString& name) { gameName = name; }
    const RKString& GetPlayerName() const { return playerName; }
    void SetPlayerName(const RKString& name) { playerName = name; }
    const RKString& GetPassword() const { return password; }
    void SetPassword(const RKString& text) { password = text; }
    bool IsDirectJoin() const { return isDirectJoin; } // to the option "Direct Join Address", not the selected server
    void SetDirectJoin(bool on) { isDirectJoin = on; }
    bool IsGameOver() const { return isGameOver; }
    void SetGameOver(bool on) { isGameOver = on; }
    bool IsHostUsingModem() const { return isHostUsingModem; }
    void SetHostUsingModem(bool on) { isHostUsingModem = on; }

    // -- Choosing a server or a mission -------------------------------------------------------------------------------
    bool IsServerSelected() const { return selectedServer != nullptr; }
    void ForgetServer() // also the one that is just being looked up
    {
        selectedServer = nullptr;
        lookup = {};
    }
    void ClearCurrentServer(); // and what the browser shows of it
    // Adds a button for each folder of Scripts/Multiplayer/Episode, sorted by the missions' names.
    void BuildMissionMenu(RKPane& menu);

    // -- Chat ---------------------------------------------------------------------------------------------------------
    // It opens only over the tactical view, unless it is part of a page of the lobby and stays where it is.
    void ToggleChatWindow(bool staysInPlace = false);
    bool IsChatWindowActive() const { return panes[CHAT_WINDOW] && panes[CHAT_WINDOW]->IsVisible(); }
    bool IsTeamChat() const { return isTeamChat; } // only stored, for scripts
    void SetTeamChat(bool on) { isTeamChat = on; }

    void Initialize() override;
    void Update(float time) override;
    void GotFocus(bool update) override;
    void LostFocus(bool update) override;
    void SetVisible(bool update = true) override;
    void SetNotVisible(bool update = true) override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    // MultiplayerWindow_Connect.cpp
    void StartGameHandler(RKEvent* event);
    void ShowStatusAlone();
    void Connect();
    void OpenNetwork(const std::string& address, std::int32_t port);
    void ConnectHandler(RKEvent* event);
    void ReceiveMessageHandler(RKEvent* event);
    void ReadWelcome(const RKMessage& message);
    static void CreateGame();
    void DisconnectHandler(RKEvent* event);
    void EndConnection(std::int32_t reason);
    void BootPlayerHandler(RKEvent* event);

    // MultiplayerWindow_Servers.cpp
    void RefreshServerListHandler(RKEvent* event);
    void SortServerListHandler(RKEvent* event);
    void SelectServerHandler(RKEvent* event);

    void SetMissionNameHandler(RKEvent* event);
    void ChooseMissionButton(HXButton* button);

    std::array<ObjRef<RKUIObject>, PANE_COUNT> panes;
    ObjRef<HXButton> chosenMission;
    NiPointer<ServerRecord> selectedServer;
    HostLookup lookup;                  // of the host whose name was given
    NiPointer<ServerRecord> nextServer; // kept while a running game ends, which clears the selection
    RKString gameName, playerName, password;
    bool isConnected = false; // messages are read only then
    bool isGameOver = true, isDirectJoin = false, isTeamChat = false, isHostUsingModem = true;
};
