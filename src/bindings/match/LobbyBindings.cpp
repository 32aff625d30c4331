/*
 * Opens the multiplayer window to scripts. The window keeps its child panes behind one getter and
 * one setter that take a Pane value, but scripts see a separately named pair for each pane; two
 * small templates bridge the gap by fixing the Pane at compile time. The rest of the table binds
 * members directly, and AddLobbyBindings registers the window along with GameSpy.
 */
#include "match/lobby/GameSpy.h"
#include "match/lobby/MultiplayerWindow.h"
#include "script/binding/Bindings.h"

namespace Bindings {

// Each instantiation is a function of its own with the pane built in, so a script passes no pane
// number. GetHostMenu, for example, runs GetLobbyPane<HOST_MENU>, which calls
// lobby.GetPane(HOST_MENU). The window comes first because method<> binds the first parameter to
// the script's object.
template <MultiplayerWindow::Pane PANE> static RKUIObject* GetLobbyPane(const MultiplayerWindow& lobby)
{
    return lobby.GetPane(PANE);
}
// The object goes to SetPane as it comes, null included; nothing is checked here, so any rule
// about clearing or replacing a pane has to live in SetPane.
template <MultiplayerWindow::Pane PANE> static void SetLobbyPane(MultiplayerWindow& lobby, RKUIObject* object)
{
    lobby.SetPane(PANE, object);
}

// Getter and setter of a pair must name the same Pane as their script names do: a mismatch still
// compiles, and scripts would then read one pane and write another. SetStatusMessage calls a
// static function, so its window parameter is there only to let scripts call it as a method, and
// whichever window they use makes no difference.
constexpr ScriptFunction multiplayerWindowFunctions[] = {
    method<&GetLobbyPane<MultiplayerWindow::MULTIPLAYER_MENU>>("GetMultiplayerMenu"),
    method<&SetLobbyPane<MultiplayerWindow::MULTIPLAYER_MENU>>("SetMultiplayerMenu"),
    method<&GetLobbyPane<MultiplayerWindow::HOST_MENU>>("GetHostMenu"),
    method<&SetLobbyPane<MultiplayerWindow::HOST_MENU>>("SetHostMenu"),
    method<&GetLobbyPane<MultiplayerWindow::DEDICATED_SERVER_MENU>>("GetDedicatedServerMenu"),
    method<&SetLobbyPane<MultiplayerWindow::DEDICATED_SERVER_MENU>>("SetDedicatedServerMenu"),
    method<&GetLobbyPane<MultiplayerWindow::JOIN_MENU>>("GetJoinMenu"),
    method<&SetLobbyPane<MultiplayerWindow::JOIN_MENU>>("SetJoinMenu"),
    method<&GetLobbyPane<MultiplayerWindow::DIRECT_JOIN_MENU>>("GetDirectJoinMenu"),
    method<&SetLobbyPane<MultiplayerWindow::DIRECT_JOIN_MENU>>("SetDirectJoinMenu"),
    method<&GetLobbyPane<MultiplayerWindow::MISSION_PANE>>("GetMissionPane"),
    method<&SetLobbyPane<MultiplayerWindow::MISSION_PANE>>("SetMissionPane"),
    method<&GetLobbyPane<MultiplayerWindow::STATUS_WINDOW>>("GetStatusWindow"),
    method<&SetLobbyPane<MultiplayerWindow::STATUS_WINDOW>>("SetStatusWindow"),
    method<&GetLobbyPane<MultiplayerWindow::END_WINDOW>>("GetEndWindow"),
    method<&SetLobbyPane<MultiplayerWindow::END_WINDOW>>("SetEndWindow"),
    method<&GetLobbyPane<MultiplayerWindow::CHAT_WINDOW>>("GetChatWindow"),
    method<&SetLobbyPane<MultiplayerWindow::CHAT_WINDOW>>("SetChatWindow"),
    method<&GetLobbyPane<MultiplayerWindow::PLAYER_LIST_WINDOW>>("GetPlayerListWindow"),
    method<&SetLobbyPane<MultiplayerWindow::PLAYER_LIST_WINDOW>>("SetPlayerListWindow"),
    method<&MultiplayerWindow::GetGameName>("GetGameName"),
    method<&MultiplayerWindow::SetGameName>("SetGameName"),
    method<&MultiplayerWindow::GetPlayerName>("GetPlayerName"),
    method<&MultiplayerWindow::SetPlayerName>("SetPlayerName"),
    method<&MultiplayerWindow::GetPassword>("GetPassword"),
    method<&MultiplayerWindow::SetPassword>("SetPassword"),
    method<&MultiplayerWindow::IsGameOver>("IsGameOver"),
    method<&MultiplayerWindow::SetGameOver>("SetGameOver"),
    method<&MultiplayerWindow::IsDirectJoin>("IsDirectJoin"),
    method<&MultiplayerWindow::SetDirectJoin>("SetDirectJoin"),
    method<&MultiplayerWindow::IsTeamChat>("IsTeamChat"),
    method<&MultiplayerWindow::SetTeamChat>("SetTeamChat"),
    method<&MultiplayerWindow::IsHostUsingModem>("IsHostUsingModem"),
    method<&MultiplayerWindow::SetHostUsingModem>("SetHostUsingModem"),
    method<&MultiplayerWindow::IsServerSelected>("IsServerSelected"),
    method<&MultiplayerWindow::ClearCurrentServer>("ClearCurrentServer"),
    method<&MultiplayerWindow::BuildMissionMenu>("BuildMissionMenu"),
    method<&MultiplayerWindow::HideAllChildren>("HideAllChildren"),
    method<&MultiplayerWindow::IsAnyChildVisible>("IsAnyChildVisible"),
    method<&MultiplayerWindow::IsChatWindowActive>("IsChatWindowActive"),
    method<&MultiplayerWindow::ToggleChatWindow>("ToggleChatWindow", false),
    method<+[](const MultiplayerWindow&, const RKString& text) { MultiplayerWindow::SetStatusMessage(text); }>(
        "SetStatusMessage"),
};

void AddLobbyBindings()
{
    AddClass(scriptClass<MultiplayerWindow>(multiplayerWindowFunctions, NOT_MADE_BY_ID));
    // The empty table gives scripts the GameSpy type without any functions of its own, enough to
    // name it.
    AddClass(scriptClass<GameSpy>({}));
}

} // namespace Bindings
