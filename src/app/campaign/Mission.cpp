/*
 * Runs a mission from its script's start to the clearing of the world it built. `Initialize`
 * builds the ships ordered in advance, runs the script, then follows the player's ship through
 * handlers for sound, death and changes of ship. `Terminate` runs the script's end and then
 * `ClearWorld`, which the base class calls once more when the object is deleted, so each step
 * there must bear being repeated. Scripts run in the middle of many methods and can change the
 * player or the lists, so these are read again after such calls.
 */
#include "app/campaign/Mission.h"

#include "app/campaign/Episode.h"
#include "bridge/BridgeSet.h"
#include "bridge/ViewScreenObject.h"
#include "effects/scenery/LensFlare.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "models/ImageManagerClass.h"
#include "movies/RKMovieManager.h"
#include "screens/CinematicWindow.h"
#include "screens/TopWindow.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/PlayerSensorTracker.h"
#include "world/lod/LODModelManager.h"
#include "world/objects/ObjectGroup.h"
#include "world/sets/SetManager.h"
#include "world/sets/SetSounds.h"

#include <algorithm>

Mission::Mission(std::int32_t id) : ScriptObject(id) {}

// The sides are made only here. A mission constructed by ID has null groups until `Fields` reads
// them.
Mission::Mission(const char* script) : ScriptObject(script, ET_FIRST_MISSION_SCRIPT_EVENT)
{
    for (Owned<ObjectGroup>& group : groups) {
        group = std::make_unique<ObjectGroup>();
        group->SetEventFlag(ObjectGroup::GROUP_CHANGED); // the panels colour ships by their group
    }
    ReticleManagerWindow::UpdateVisibility();
}

Mission::~Mission() = default;

ObjectGroup* Mission::GetGroup(Group group) const { return groups[group].get(); }

Mission* Mission::GetCurrent()
{
    const Episode* episode = Episode::GetCurrent();
    return episode ? episode->GetCurrentMission() : nullptr;
}

std::int32_t Mission::GetNextEventType()
{
    Mission* mission = GetCurrent();
    return mission ? mission->GetInstanceNextEventType() : 0;
}

// -- Begin and end ----------------------------------------------------------------------------------------------------

static ViewScreenObject* FindViewScreen()
{
    const BridgeSet* bridge = BridgeSet::FindBridge();
    return bridge ? bridge->GetViewScreen() : nullptr;
}

void Mission::Initialize(RKEvent* done)
{
    // Keeps the object alive to the end of the method, even if the script ends the mission
    // meanwhile.
    const ObjectInUse inUse(this);
    // Before the script's `Initialize`, which can then fetch the finished ships with
    // `GetPrecreatedShip`.
    CreateShips();
    g_kMovieManager.PlayForcedMovie();
    ScriptObject::Initialize(done);
    g_kMovieManager.PlayForcedMovie();

    // A remote camera that is already set, for instance by the script just run, is left in place.
    if (ViewScreenObject* screen = FindViewScreen(); screen && !localMachine.IsMultiplayer() && !screen->GetRemoteCam())
        screen->LookTowardsSpace();
    if (Game* game = Game::GetCurrentGame()) {
        // The script may have set the player already, before the handler below exists, so that
        // ship is followed by a direct call. The handler covers later changes.
        FollowPlayer();
        g_kEventManager.AddBroadcastHandler(ET_SET_PLAYER, this, HandlerName<&Mission::PlayerChanged>(),
                                            RKHandler::PROGRAM, game);
        game->MissionReady();
    }
    g_kMovieManager.PlayForcedMovie();
    g_kLODModelManager.Purge();
    if (ShipClass* player = Game::GetCurrentPlayer(); player && !localMachine.IsMultiplayer())
        PyEmbed_CallFunction("loadspacehelper", "AdjustShipForDifficulty", player, Game::GetPlayerHardpointFileName());
    g_kMovieManager.PlayForcedMovie();
}

void Mission::Terminate(RKEvent* done)
{
    const ObjectInUse inUse(this);
    // Tested before the base class sets the flag. A second call only leaves its event and does not
    // clear the world again.
    if (IsTerminating())
        return SendWhenGone(done);
    ScriptObject::Terminate(done);
    // After the script's `Terminate`, which can therefore still use the sets and ships of the
    // mission.
    ClearWorld();
}

void Mission::ClearWorld()
{
    EndScene();
    if (ViewScreenObject* screen = FindViewScreen()) {
        screen->ToggleRemoteCam(true); // it would stay off if the next mission found the player's camera in use
        screen->SetRemoteCam(nullptr);
    }
    DeleteOtherSets();
    // Ships that nobody fetched are in no set, so deleting the sets does not reach them. An entry
    // can also be without a ship, if its creation failed or the ship is gone.
    for (const PrecreatedShip& entry : precreatedShips)
        if (ShipClass* ship = entry.ship)
            g_kEventManager.AddEvent(NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, ship));
    precreatedShips.clear();
    LensFlare::DeleteAll();
    g_kImageManager.FreeAll();
    PyEmbed_CallFunction("MissionLib", "DeleteAllMissionTimers");
    PlayerSensorTracker::Get().ClearIdentifiedObjects();
    Game::ResetDifficultyMultipliers();
}

// Or the next mission would begin in the dark, without controls, or in the view of the last scene. In a warp, the
// darkness is the loading screen.
void Mission::EndScene()
{
    TopWindow* top = TopWindow::GetTopWindow();
    const ObjectInUse topInUse(top);
    if (top && top->IsCutsceneMode()) {
        top->AbortCutscene();
        // The call toggles, so without this test it would open a window that is closed.
        if (top->IsWindowActive(MWT_CINEMATIC))
            top->ToggleCinematicWindow();
    }
    const Game* game = Game::GetCurrentGame();
    const SetClass* playerSet = game ? game->GetPlayerSet() : nullptr;
    // Without a player's set the fade is aborted too; only the warp set keeps it.
    if (top && !(playerSet && playerSet->GetName() == std::string_view("warp")))
        top->AbortFade();
}

void Mission::DeleteOtherSets()
{
    using namespace std::string_view_literals;
    const Game* game = Game::GetCurrentGame();
    const SetClass* playerSet = game ? game->GetPlayerSet() : nullptr;
    // The names are copied first, because deleting a set changes the list that is being walked.
    // With the sets bridge, warp, A and B and the player in A, only B is collected.
    std::vector<std::string> others;
    for (const auto& set : g_kSetManager.GetSets())
        if (const char* name = set->GetName(); name && set.get() != playerSet && name != "bridge"sv && name != "warp"sv)
            others.emplace_back(name);
    while (!others.empty()) {
        g_kSetManager.DeleteSet(others.back().c_str());
        others.pop_back();
    }
    // The warp set itself stays for the next mission, but of the ships in it only the player's
    // does.
    if (SetClass* warp = g_kSetManager.GetSet("warp"))
        for (MembersOf<ShipClass>::Walk walk(warp->GetClassObjects<ShipClass>()); const ShipClass* ship = walk.Next();)
            if (ship != Game::GetCurrentPlayer())
                warp->DeleteObjectByID(ship->GetObjID());
    if (!g_kSetManager.GetSet("bridge"))
        g_kSetManager.ClearRenderedSet();
    else if (!g_kSetManager.GetRenderedSet()) // else the player goes on seeing it until the next mission has its own
        g_kSetManager.MakeRenderedSet("bridge");
}

// -- Ships made in advance --------------------------------------------------------------------------------------------

bool Mission::AddPrecreatedShip(const char* shipClass, std::int32_t count)
{
    // A count of 1000 is accepted and 1001 refused. Zero or a negative count returns true and adds
    // nothing.
    constexpr std::int32_t maxCount = 1000;
    if (!shipClass || count > maxCount)
        return false;
    // Clamped before the cast, since -1 would turn into a huge unsigned number.
    precreatedShips.insert(precreatedShips.end(), static_cast<std::size_t>(std::max(count, 0)), {shipClass, {}});
    return true;
}

void Mission::CreateShips()
{
    constexpr const char* none = nullptr;
    // Goes by index and reads the size each time, because the script called below may add or take
    // entries, which would invalidate iterators.
    for (std::size_t i = 0; i < precreatedShips.size(); ++i) {
        if (!precreatedShips[i].ship.IsNone())
            continue;
        // A copy, as the entry may move or vanish during the call.
        const std::string shipClass = precreatedShips[i].shipClass;
        ShipClass* ship =
            PyEmbed_CallFunction<ShipClass*>("loadspacehelper", "CreateShip", shipClass, none, none, none, 0, 0)
                .value_or(nullptr);
        // The list may have shrunk during the call, and then this index no longer exists.
        if (i < precreatedShips.size())
            precreatedShips[i].ship = ship;
    }
}

// Entries without a living ship are passed over. The entry is erased, so `ClearWorld` no longer
// deletes the ship: from here on it is the caller's concern. With entries X, Y, X, asking for X
// three times gives the first, then the third, then null.
ShipClass* Mission::GetPrecreatedShip(const char* shipClass)
{
    if (!shipClass)
        return nullptr;
    const auto found = std::ranges::find_if(precreatedShips, [shipClass](const PrecreatedShip& entry) {
        return entry.shipClass == shipClass && entry.ship;
    });
    if (found == precreatedShips.end())
        return nullptr;
    ShipClass* ship = found->ship;
    precreatedShips.erase(found);
    return ship;
}

// -- The player -------------------------------------------------------------------------------------------------------

void Mission::FollowPlayer()
{
    ObjectClass* player = Game::GetCurrentPlayer();
    // A player who goes from ship A to B and back to A adds handlers twice, not three times; a
    // second set on A would run each handler twice per event.
    if (!player || std::ranges::find(followedShips, ObjRef<RKObject>(player)) != followedShips.end())
        return;
    followedShips.emplace_back(player);
    const auto listen = [&](std::int32_t type, const char* handler) {
        g_kEventManager.AddBroadcastHandler(type, this, handler, RKHandler::PROGRAM, player);
    };
    if (!localMachine.IsMultiplayer())
        listen(ET_OBJECT_EXPLODING, HandlerName<&Mission::PlayerDied>());
    listen(ET_ENTERED_SET, HandlerName<&Mission::PlayerEnteredSet>());
    listen(ET_EXITED_SET, HandlerName<&Mission::PlayerExitedSet>());
}

void Mission::PlayerChanged(RKEvent*) { FollowPlayer(); }

// From the bridge, what happens outside is heard through the hull.
void Mission::PlayerEnteredSet(RKEvent* event)
{
    const auto* ship = Cast<ObjectClass>(event->GetDestination());
    const SetClass* set = ship ? ship->GetContainingSet() : nullptr;
    if (!set)
        return;
    const SetClass* rendered = g_kSetManager.GetRenderedSet();
    const bool isOnBridge = rendered && rendered->GetName() == std::string_view("bridge");
    // The filter belongs to the set the ship is now in, and depends on whether the bridge is the
    // rendered set at this moment.
    SetSounds::SetFilter(set->GetName(), isOnBridge ? RKSoundRegion::FT_MUFFLE : RKSoundRegion::FT_NONE);
}

void Mission::PlayerExitedSet(RKEvent* event)
{
    const auto* left = Cast<RKStringEvent>(event);
    const SetClass* rendered = g_kSetManager.GetRenderedSet();
    // The event carries the name of the set that was left. If that set is still being rendered it
    // stays audible; with no rendered set it is muted.
    if (!left || (rendered && left->GetValue() == RKString(rendered->GetName())))
        return;
    SetSounds::SetFilter(left->GetValue().GetCString().c_str(), RKSoundRegion::FT_MUTE);
}

void Mission::PlayerDied(RKEvent* event)
{
    ObjectClass* player = Game::GetCurrentPlayer();
    TopWindow* top = TopWindow::GetTopWindow();
    // Handlers stay on ships the player has flown before, so the explosion of one of those must be
    // ignored here.
    if (!player || event->GetDestination() != player || !top)
        return;
    const ObjectInUse topInUse(top);
    if (auto* cinematic = Cast<CinematicWindow>(top->FindMainWindow(MWT_CINEMATIC))) {
        cinematic->SetInteractive(false);
        // Toggled only when closed, or the window would disappear just when it is needed.
        if (!cinematic->IsWindowActive())
            top->ToggleCinematicWindow();
    }
    // Asked for again, in case opening the window has changed the player.
    if ((player = Game::GetCurrentPlayer()))
        PyEmbed_CallFunction("Camera", "DropAndWatch", player->GetName());
    if (MainWindow* subtitles = top->FindMainWindow(MWT_SUBTITLE))
        subtitles->SetNotVisible();
    SetSounds::SetFilter("bridge", RKSoundRegion::FT_MUTE);
}

// -- Handlers and saved games -----------------------------------------------------------------------------------------

ClassHandlers Mission::Handlers()
{
    // Only the names are registered here. `Initialize` and `FollowPlayer` tie them to event types
    // and to the objects they listen to.
    return {
        Unbound<&Mission::PlayerChanged>("Mission::PlayerChanged"),
        Unbound<&Mission::PlayerEnteredSet>("Mission::PlayerEnteredSet"),
        Unbound<&Mission::PlayerExitedSet>("Mission::PlayerExitedSet"),
        Unbound<&Mission::PlayerDied>("Mission::PlayerDied"),
    };
}

void Mission::Fields(Record& record)
{
    ScriptObject::Fields(record);
    for (Owned<ObjectGroup>& group : groups)
        record.Owned(group);
    record.List(followedShips, [&record](ObjRef<RKObject>& ship) { record.Ref(ship); }, sizeof(std::int32_t));
    record.List(precreatedShips, [&record](PrecreatedShip& entry) {
        record.Text(entry.shipClass);
        record.Ref(entry.ship);
        // Nobody else saves a ship that is in no set.
        if (!record.Flag(entry.ship != nullptr))
            return;
        if (record.IsSaving() && !entry.ship->Serialize(record.GetStream()))
            record.Fail();
        if (record.IsLoading() && !RKObject::LoadObject<ShipClass>(record.GetStream()))
            record.Fail();
    });
}
