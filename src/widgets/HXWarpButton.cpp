/*
 * Holds where the player's ship is to go and turns a press into a warp. SetDestination,
 * HandleShipMoved and ExitedWarpHandler compare the destination with the ship's location and
 * switch the button accordingly. A press runs HandleWarpEvent, which refreshes the destination
 * from its menu entry, has scripts build the sets, prepares the sequence with its loading and
 * queued actions, and gives it to an AI that a script creates. Script calls on the way can change
 * the button's own fields, so these are checked again after them.
 */
#include "widgets/HXWarpButton.h"

#include "ai/ArtificialIntelligence.h"
#include "app/campaign/Episode.h"
#include "app/campaign/Game.h"
#include "app/campaign/LoadScriptObjectAction.h"
#include "app/campaign/Mission.h"
#include "framework/EventTypes.h"
#include "framework/objects/Record.h"
#include "script/PyEmbed.h"
#include "script/callbacks/RKScriptAction.h"
#include "ships/ShipClass.h"
#include "ships/warp/WarpSequence.h"
#include "world/sets/SetClass.h"

HXWarpButton::HXWarpButton(const RKString& name) : HXButton(name)
{
    SetActivationEvent(NewEvent(ET_WARP_BUTTON_PRESSED, this, this));
    SetDisabled(false);
}

// -- The destination --------------------------------------------------------------------------------------------------

void HXWarpButton::SetShip(ObjectClass* object) { ship = object; }
bool HXWarpButton::IsWarping() const { return sequence && sequence->IsPlaying(); }

bool HXWarpButton::IsAtLocation(const char* region) const
{
    // The location is a set's name while a region is a script module, so the module's set name is
    // compared as well as the region itself. A null on either side means not there.
    return region && location && (location == region || location == WarpSequence::GetSetNameOf(region));
}

void HXWarpButton::ForgetDestination()
{
    destination = mission = episode = nullptr;
    destinationEntry = nullptr;
    SetDisabled();
}

void HXWarpButton::SetDestination(const char* region, const char* missionName, const char* placementName,
                                  const char* episodeName, std::int32_t entryID)
{
    if (!region || IsAtLocation(region))
        return ForgetDestination();
    destination = region;
    mission = missionName;
    episode = episodeName;
    placement = placementName;
    // Without a course menu the entry is not kept, and the button stays disabled although the
    // destination is stored.
    destinationEntry = courseMenu ? GetObjectByID<RKObject>(entryID) : nullptr;
    courseMenu && !IsWarping() ? SetEnabled() : SetDisabled();
}

void HXWarpButton::HandleShipMoved(const char* setName)
{
    location = setName;
    // During a warp the ship changes sets on its way, so the check is left to ExitedWarpHandler.
    if (!IsWarping() && IsAtLocation(GetDestination()))
        ForgetDestination();
}

// A warp that the ship refuses ends with this event too, and the destination then stays.
void HXWarpButton::ExitedWarpHandler(RKEvent*)
{
    const ObjectClass* player = Game::GetCurrentPlayer();
    // A ship given by SetShip counts before the player's, but without a player there is no
    // location and the button is not enabled again.
    const SetClass* set = player ? (ship ? ship.Get() : player)->GetContainingSet() : nullptr;
    location = set ? set->GetName() : nullptr;
    if (IsAtLocation(GetDestination()))
        ForgetDestination();
    else if (player && destination)
        SetEnabled();
}

// -- Queued actions ---------------------------------------------------------------------------------------------------

void HXWarpButton::AddAction(ActionList list, RKAction* action, float delay)
{
    if (!actionLists[list])
        actionLists[list] = new RKSequence;
    actionLists[list]->AddAction(action, nullptr, delay);
}

void HXWarpButton::ClearBDASequences()
{
    // Each slot is emptied before Abort runs, so whatever that sets off finds no list here.
    for (ObjRef<RKSequence>& list : actionLists)
        if (RKSequence* actions = std::exchange(list, {}))
            actions->Abort();
}

void HXWarpButton::AddLoadActions()
{
    constexpr float loadDelay = 0.1f; // seconds, so that the text is drawn first
    // The flag is used up even when there is nothing to load, so it does not carry over to a later
    // warp.
    const bool useScreen = std::exchange(useLargeLoadingScreen, false);
    if (!episode && !mission)
        return;
    const auto addScriptAction = [this](const char* function) {
        AddAction(DURING, new RKScriptAction("MissionLib", function));
    };
    const ScriptObject* present = episode ? static_cast<ScriptObject*>(Episode::GetCurrent()) : Mission::GetCurrent();
    if (useScreen)
        addScriptAction("ShowLargeLoadingScreen");
    // The text is left out when the script to load is the one already running.
    if (!present || !present->IsScript((episode ? episode : mission).Get()))
        addScriptAction("ShowLoadingText");
    if (episode)
        AddAction(DURING, LoadEpisodeAction::Create(episode.Get()), loadDelay);
    else
        AddAction(DURING, LoadMissionAction::Create(mission.Get()), loadDelay);
    if (useScreen)
        addScriptAction("HideLargeLoadingScreen");
}

void HXWarpButton::HandOverActions()
{
    for (std::size_t list = 0; list < ACTION_LISTS; ++list) {
        // Emptying the slot leaves the list to the sequence, so a later ClearBDASequences does not
        // abort it. The three middle lists all become actions during the warp, added in enum
        // order.
        RKSequence* actions = std::exchange(actionLists[list], {});
        if (!actions)
            continue;
        if (list == BEFORE)
            sequence->AddActionBeforeWarp(actions);
        else if (list == AFTER)
            sequence->AddActionAfterWarp(actions);
        else
            sequence->AddActionDuringWarp(actions);
    }
}

// -- A press ----------------------------------------------------------------------------------------------------------

void HXWarpButton::BuildSets() const
{
    WarpSequence::GetWarpSet();
    // A copy, because the scripts called below may change the destination. Initialize runs only
    // when GetSet fails or returns nothing, so a set that exists is not built twice.
    const std::string region = *destination;
    if (!PyEmbed_CallFunction<SetClass*>(region, "GetSet").value_or(nullptr))
        PyEmbed_CallFunction(region, "Initialize");
}

// A sequence that never began is kept for the same journey, because it holds the actions that scripts had queued.
void HXWarpButton::PrepareSequence(ShipClass& player)
{
    // With an episode the mission is not loaded, so a changed mission name alone does not make the
    // kept sequence unfit.
    const OptionalText missionToLoad = episode ? OptionalText() : mission;
    const auto differs = [](const char* old, const OptionalText& wanted) {
        return old ? wanted != old : wanted.has_value();
    };
    if (sequence && (sequence->GetShip() != &player || differs(sequence->GetDestination(), destination) ||
                     differs(sequence->GetDestinationEpisode(), episode) ||
                     differs(sequence->GetDestinationMission(), missionToLoad))) {
        // Detached first, so that events of the aborted sequence no longer come to this button.
        sequence->SetEventDestination(nullptr);
        std::exchange(sequence, {})->Abort();
    }
    if (!sequence) {
        sequence = WarpSequence::Create(player, GetDestination(), warpTime, placement.Get());
        sequence->SetEventDestination(this);
        sequence->SetDestinationEpisode(episode.Get());
        sequence->SetDestinationMission(missionToLoad.Get());
        // Only a new sequence gets the loading actions; a kept one has them from the press that
        // created it.
        AddLoadActions();
    } else if (placement) {
        sequence->SetPlacement(placement.Get());
    }
    HandOverActions();
}

void HXWarpButton::HandleWarpEvent(RKEvent* event)
{
    if (IsWarping())
        return;
    if (auto* entry = dynamic_cast<WarpDestination*>(destinationEntry.Get()))
        entry->SetWarpToHere();
    if (!destination || !Game::GetCurrentPlayer())
        return;
    BuildSets();
    ShipClass* player = Game::GetCurrentPlayer();
    if (!destination || !player) // Scripts may have done anything.
        return;
    PrepareSequence(*player);
    const ScriptRef ai = PyEmbed_CallFunction<ScriptRef>("AI.Player.PlayerWarp", "CreateAI", player, sequence.Get());
    // Without a valid AI the helm is left alone and the prepared sequence waits for another press.
    if (ScriptCalls::Result<ArtificialIntelligence*>(ai).value_or(nullptr))
        PyEmbed_CallFunction("MissionLib", "SetPlayerAI", "Helm", ai);
    CallNextHandler(event);
}

// -- Handlers and saved games -----------------------------------------------------------------------------------------

void HXWarpButton::Fields(Record& record)
{
    // The fields go through the record one after another, so their order here is part of the saved
    // game's layout.
    HXButton::Fields(record);
    for (OptionalText* text : {&mission, &location, &destination, &episode, &placement})
        record.TextOrNull(*text);
    record.Values(useLargeLoadingScreen);
    record.Ref(destinationEntry);
    record.Ref(sequence);
    record.Ref(courseMenu);
    record.Ref(ship);
    record.Values(warpTime);
    for (ObjRef<RKSequence>& list : actionLists)
        record.Ref(list);
}

ClassHandlers HXWarpButton::Handlers()
{
    return {
        On<&HXWarpButton::HandleWarpEvent>(ET_WARP_BUTTON_PRESSED, "HXWarpButton::HandleWarpEvent"),
        On<&HXWarpButton::ExitedWarpHandler>(ET_EXITED_WARP, "HXWarpButton::ExitedWarpHandler"),
    };
}
