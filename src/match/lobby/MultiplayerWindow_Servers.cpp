/*
 * Handles the server browser's events: starting or stopping a search, sorting the list and
 * selecting a server. The handlers pass the work to GameSpy and look up the script's widgets by
 * name at each use, so no widget pointer is kept between events. Refreshing and sorting clear the
 * current server and blank its details; a selection stores the server in selectedServer and fills
 * them. The list columns are only emptied here, and later events fill them.
 */
#include "match/lobby/MultiplayerWindow.h"

#include "app/VeldanModule.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "match/GameMessages.h"
#include "match/lobby/GameSpy.h"
#include "network/listing/ServerListEvent.h"
#include "network/listing/SortServerListEvent.h"
#include "script/PyEmbed.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXStylizedWindow.h"

// The widgets of the server browser are globals of the lobby's script. One that is missing or None is skipped.
namespace server_browser {

template <class T> static T* FindWidget(const char* global)
{
    // A missing global becomes null here and a widget of another type fails the cast, so callers
    // need to test only one pointer.
    return Cast<T>(PyEmbed_GetModuleValue<RKUIObject*>("Multiplayer.MultiplayerMenus", global).value_or(nullptr));
}

static void Enable(const char* global, bool on)
{
    if (auto* button = FindWidget<RKUIObject>(global))
        on ? button->SetEnabled() : button->SetDisabled();
}

static void Empty(const char* global)
{
    if (auto* menu = FindWidget<RKPane>(global))
        menu->KillChildren();
}

static void EmptyServerColumns()
{
    // A row of the list is spread over four separate menus, so they are emptied together to keep
    // the rows in line.
    for (const char* column :
         {"g_pClientGamesNameMenu", "g_pClientGamesTypeMenu", "g_pClientGamesPingMenu", "g_pClientGamesPlayersMenu"})
        Empty(column);
}

static void Refit(const char* global)
{
    const ObjRef<HXStylizedWindow> window = FindWidget<HXStylizedWindow>(global);
    // Scrolling follows the layout, so that it applies to the refitted content. The window is
    // tested again in between, in case the layout did away with it.
    if (window)
        window->RefitAndLayout();
    if (window)
        window->ScrollToTop();
}

// Shows the description, and an empty list of players.
static void ShowDetails(const RKString& description, bool canStart)
{
    Enable("g_pClientStartButton", canStart);
    Empty("g_pClientPlayersMenu");
    Refit("g_pClientPlayersWindow");
    if (auto* paragraph = FindWidget<RKParagraph>("g_pClientGameInfoPara"))
        paragraph->SetString(description);
    // Refitted after the paragraph has its new text, which can change the height of the content.
    Refit("g_pClientGameInfoWindow");
}

static RKString Describe(const GameSpy::ServerSettings& settings)
{
    const auto text = [](const char* key) { return MultiplayerWindow::FindText(key).value_or(""); };
    // A negative limit means there is none: 20 gives "20", -1 gives the localized word for none.
    const auto line = [&](const char* key, std::int32_t limit) {
        return text(key) + (limit < 0 ? text("None") : RKString(std::to_string(limit))) + "\n";
    };
    // fragLimit serves both kinds of game. NO_SCORE_LIMIT or a value of at least SCORE_UNIT
    // selects the score label, a smaller one the frag label.
    const bool isScore = settings.fragLimit == GameSpy::NO_SCORE_LIMIT || settings.fragLimit >= GameSpy::SCORE_UNIT;
    const RKLocalizationDatabase* systems = g_kLocalizationManager.Load("data/RKL/systems.rkl", false);
    // A system without an entry in the database, or a database that did not load, leaves the name
    // as the server gave it.
    const RKString system =
        systems && systems->HasString(settings.system) ? systems->GetString(settings.system) : settings.system;

    RKString description = line("GameInfo Time Limit:", settings.timeLimit) +
                           line(isScore ? "GameInfo Score Limit:" : "GameInfo Frag Limit:", settings.fragLimit) +
                           text("GameInfo System:") + system + "\n";
    // The mission becomes part of the name of a script module, so it has to pass as a mission name
    // first. A call that fails adds no text.
    if (GameMessages::IsMissionName(settings.mission))
        description.Append(
            PyEmbed_CallFunction<RKString>(settings.mission + "Name", "GetMissionDescription").value_or(""));
    return description;
}

} // namespace server_browser

void MultiplayerWindow::ClearCurrentServer()
{
    ForgetServer();
    server_browser::ShowDetails("", false);
}

// The value true stops the search.
void MultiplayerWindow::RefreshServerListHandler(RKEvent* event)
{
    using server_browser::Enable;
    // An event that is not an RKBoolEvent starts a search, just as the value false does.
    if (const auto* stop = Cast<RKBoolEvent>(event); stop && stop->GetValue()) {
        if (GameSpy* listing = g_kVeldanModule.GetGameSpy())
            listing->ClearServerList();
        ClearCurrentServer();
        // This branch leaves the search buttons as they are and only queues the news that the
        // search is over.
        g_kEventManager.AddEvent(NewEvent(ET_REFRESH_SERVER_LIST_DONE, nullptr, this));
        CallNextHandler(event);
        return;
    }

    g_kEventManager.AddEvent(NewEvent<RKIntEvent>(ET_SERVER_LIST_PERCENTAGE, nullptr, this, 0));
    server_browser::EmptyServerColumns();
    // While a search runs, these buttons cannot start a second one; only the stop button is left
    // on.
    for (const char* button : {"g_pClientInternetButton", "g_pClientLanButton", "g_pClientStartQueryButton"})
        Enable(button, false);
    Enable("g_pClientStopQueryButton", true);
    ClearCurrentServer();
    // The GameSpy object is made at the first search and used again by later ones.
    if (!g_kVeldanModule.GetGameSpy())
        g_kVeldanModule.CreateGameSpy();
    g_kVeldanModule.GetGameSpy()->RefreshServerList(GameSpy::IsLanOnly());
    CallNextHandler(event);
}

void MultiplayerWindow::SortServerListHandler(RKEvent* event)
{
    const auto* order = Cast<SortServerListEvent>(event);
    if (!order || !g_kVeldanModule.GetGameSpy())
        return;
    g_kVeldanModule.GetGameSpy()->SortServerList(order->GetSortBy() ? order->GetSortBy() : "", order->IsStringField());
    server_browser::EmptyServerColumns(); // the events that fill them again wait in the queue
    ClearCurrentServer();
    CallNextHandler(event);
}

void MultiplayerWindow::SelectServerHandler(RKEvent* event)
{
    const auto* entry = Cast<ServerListEvent>(event);
    // Selecting the same server again changes nothing, which spares the player list from being
    // emptied and requested anew. The NiPointer holds the record while the details are built.
    if (const NiPointer<ServerRecord> server = entry ? entry->GetServer() : nullptr;
        server && server != selectedServer) {
        selectedServer = server;
        server_browser::ShowDetails(server_browser::Describe(GameSpy::GetServerSettings(*server)), true);
        // Has to come after ShowDetails, which empties the list of players.
        GameSpy::ShowServerPlayers(*server);
    }
    CallNextHandler(event);
}
