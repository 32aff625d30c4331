/*
 * Builds the actions of a ship's warp up front and plays them as one sequence. The constructor
 * makes the pieces from a table and adds just the pre-warp list; Play has a script link the
 * others, starts the base sequence and announces the warp. The pieces are held by references that
 * turn null when a piece ends, which is how Skip tells whether the warp has begun. Scripts can
 * delete the sequence during Play, so it tests a reference to itself before touching members
 * again.
 */
#include "ships/warp/WarpSequence.h"

#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "script/PyEmbed.h"
#include "script/callbacks/RKScriptAction.h"
#include "ships/ShipClass.h"
#include "ships/WarpEvent.h"
#include "ships/subsystems/WarpEngineSubsystem.h"
#include "ships/warp/WarpFlash.h"
#include "ships/warp/WarpSet.h"
#include "world/sets/SetManager.h"

#include <cstring>
#include <tuple>

constexpr char WARP_SET_NAME[] = "warp";

namespace {

struct PieceRecipe {
    enum Kind { LIST, SET_STAGE, MOVE_TO_WARP_SET, MOVE_TO_DESTINATION } kind;
    WarpEngineSubsystem::WarpState stage = WarpEngineSubsystem::WES_NOT_WARPING;
};

} // namespace

// In the order of `WarpSequence::Piece`.
constexpr PieceRecipe PIECE_RECIPES[WarpSequence::NUM_PIECES] = {
    {PieceRecipe::LIST},
    {PieceRecipe::LIST},
    {PieceRecipe::LIST},
    {PieceRecipe::LIST},
    {PieceRecipe::SET_STAGE, WarpEngineSubsystem::WES_WARP_INITIATED},
    {PieceRecipe::SET_STAGE, WarpEngineSubsystem::WES_WARP_ENDING},
    {PieceRecipe::SET_STAGE, WarpEngineSubsystem::WES_DEWARP_INITIATED},
    {PieceRecipe::SET_STAGE, WarpEngineSubsystem::WES_DEWARP_ENDING},
    {PieceRecipe::SET_STAGE, WarpEngineSubsystem::WES_WARPING},
    {PieceRecipe::SET_STAGE, WarpEngineSubsystem::WES_NOT_WARPING},
    {PieceRecipe::MOVE_TO_WARP_SET},
    {PieceRecipe::MOVE_TO_DESTINATION},
};

template <class... T> static RKAction* NewScriptAction(const char* module, const char* function, T... arguments)
{
    return new RKScriptAction(module, function, ScriptCalls::ToScript(ScriptCalls::Pack(std::tuple(arguments...))));
}

// Sends no events and tells no sequence.
static void DeleteWithMembers(const ObjRef<RKAction> action)
{
    action->SetSequence(nullptr);
    const ObjRef<RKSequence> list = Cast<RKSequence>(action.Get());
    // Members are deleted before their list. One that has since moved to another sequence is left
    // alone, and the list is tested on every pass because it may be gone after a member's
    // deletion.
    for (std::int32_t i = 0; list && i < list->GetNumActions(); ++i)
        if (RKAction* member = list->GetAction(i); member && member->GetSequence() == list)
            DeleteWithMembers(member);
    if (action)
        action->RequestDestroy();
}

WarpSequence::WarpSequence(ShipClass& ship_, const char* destination_, float timeToWarp_, const char* placement_)
    : ship(&ship_), origin(ship_.GetContainingSet()), destination(destination_),
      placement(placement_ ? placement_ : "Player Start"), timeToWarp(timeToWarp_)
{
    // NewPiece reads the ship and the destination, so both must be set by now. The index is also
    // the row in the recipe table.
    for (std::size_t i = 0; i < pieces.size(); ++i)
        pieces[i] = NewPiece(static_cast<Piece>(i));
    AddAction(pieces[PRE_WARP_SEQUENCE]);
}

// The warp set is there first: making it runs handlers, and one that ended the game would delete all sequences.
WarpSequence* WarpSequence::Create(ShipClass& ship, const char* destination, float timeToWarp, const char* placement)
{
    GetWarpSet();
    return new WarpSequence(ship, destination, timeToWarp, placement);
}

// Nothing else would ever end the pieces that were not linked, or the actions in such a list.
WarpSequence::~WarpSequence()
{
    SetSequence(nullptr); // A script may have put this sequence into one of its own lists.
    for (RKAction* piece : pieces)
        if (piece && !piece->GetSequence())
            DeleteWithMembers(piece);
}

// -- Pieces -----------------------------------------------------------------------------------------------------------

RKAction* WarpSequence::NewPiece(Piece piece) const
{
    const auto [kind, stage] = PIECE_RECIPES[piece];
    if (kind == PieceRecipe::LIST)
        return new RKSequence;
    // The ship goes into the action by ID, not by pointer, so the action can outlive it.
    if (kind == PieceRecipe::SET_STAGE)
        return NewScriptAction("Actions.EffectScriptActions", "SetWarpStage", ship.GetID(), std::int32_t{stage});
    const char* const set = kind == PieceRecipe::MOVE_TO_WARP_SET ? WARP_SET_NAME : GetSetNameOf(GetDestination());
    return NewScriptAction("Actions.ShipScriptActions", "MoveBetweenSetsAction", ship.GetID(), set);
}

RKAction* WarpSequence::GetWarpSequencePiece(std::int32_t index) const
{
    return index >= 0 && index < NUM_PIECES ? pieces[static_cast<std::size_t>(index)].Get() : nullptr;
}

void WarpSequence::AppendTo(Piece list, RKAction* action, float delay)
{
    if (auto* actions = Cast<RKSequence>(GetWarpSequencePiece(list)))
        actions->AppendAction(action, delay);
}

// -- Where from and where to ------------------------------------------------------------------------------------------

const char* WarpSequence::GetSetNameOf(const char* module)
{
    // "Systems.Quenchwater.Quenchwater1" gives "Quenchwater1", and a name without a dot is
    // returned whole. The result points into the argument and is valid just as long.
    const char* const lastDot = module ? std::strrchr(module, '.') : nullptr;
    return lastDot ? lastDot + 1 : module;
}

ShipClass* WarpSequence::GetShip() const { return ship; }
SetClass* WarpSequence::GetOrigin() const { return origin; }
void WarpSequence::SetEventDestination(RKEventHandlerObject* receiver) { eventDestination = receiver; }

SetClass* WarpSequence::GetDestinationSet() const
{
    return destination ? PyEmbed_CallFunction<SetClass*>(GetDestination(), "GetSet").value_or(nullptr) : nullptr;
}

WarpSet* WarpSequence::GetWarpSet()
{
    if (!g_kSetManager.GetSet(WARP_SET_NAME))
        g_kSetManager.AddSet(WarpSet::Create(), WARP_SET_NAME);
    // Looked up again instead of keeping the new pointer, since adding runs handlers and the name
    // may belong to a set of another class.
    return Cast<WarpSet>(g_kSetManager.GetSet(WARP_SET_NAME));
}

// -- Playing ----------------------------------------------------------------------------------------------------------

bool WarpSequence::CanShipWarp() const
{
    if (!ship || ship->IsDeadOrDying())
        return false;
    const WarpEngineSubsystem* const engines = ship->GetWarpEngineSubsystem();
    // A ship without a warp engine subsystem may still warp; just a disabled one holds it back.
    return !engines || !engines->IsDisabled();
}

// The script and the pieces may end this sequence, which deletes it.
void WarpSequence::Play()
{
    if (IsPlaying())
        return;
    if (!CanShipWarp())
        return Skip();
    // The engines learn of this sequence now, and the same event with a null source is kept for
    // its completion.
    if (WarpEngineSubsystem* engines = ship->GetWarpEngineSubsystem()) {
        g_kEventManager.AddEvent(NewEvent(ET_SET_WARP_SEQUENCE, this, engines));
        AddCompletedEvent(NewEvent(ET_SET_WARP_SEQUENCE, nullptr, engines));
    }

    const ObjRef<WarpSequence> self = this;
    // This call and the next are made for their effects, as both results are dropped. Each can run
    // scripts, hence the tests of self.
    WarpFlash::LoadTextures();
    GetWarpSet();
    if (self)
        PyEmbed_CallFunction("WarpSequence", "SetupSequence", this);
    if (!self)
        return;

    // Built before playing, because it reads members that are out of reach if the first actions
    // end the sequence. It is sent after the base class has started.
    WarpEvent* const notice = NewStartNotice();
    RKSequence::Play();
    if (notice)
        g_kEventManager.AddEvent(notice);
    if (self)
        origin = nullptr;
}

// Null for a ship whose warp another machine announces.
WarpEvent* WarpSequence::NewStartNotice() const
{
    if (!ship)
        return nullptr;
    const bool isMultiplayer = localMachine.IsMultiplayer();
    // In a multiplayer game each machine announces its own player's ship, and the host also those
    // that no player flies. So a client gets null for such a ship, and the host gets null for a
    // client's ship.
    if (isMultiplayer && !ship->IsLocalPlayerShip() && (!localMachine.IsHost() || ship->IsPlayerShip()))
        return nullptr;
    auto* const notice = NewEvent<WarpEvent>(ET_START_WARP_NOTIFY, nullptr, ship.Get());
    notice->SetDestinationSetName(GetDestination());
    notice->SetDuration(timeToWarp);
    if (isMultiplayer)
        notice->SetExitPoint(exitPoint);
    else
        notice->SetPlacementName(GetPlacementName());
    return notice;
}

void WarpSequence::Skip()
{
    // An ended pre-warp list leaves a null reference here. When Play turns down a ship before
    // anything has run, the list is still there, so the ship is kept.
    const bool hasWarpBegun = !pieces[PRE_WARP_SEQUENCE];
    if (hasWarpBegun && ship) {
        if (SetClass* set = ship->GetContainingSet())
            set->DeleteObjectByID(ship.GetID());
        else
            g_kEventManager.AddEvent(NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, ship.Get()));
    }
    RKSequence::Skip();
}

void WarpSequence::Completed()
{
    // Added before the base class completes the sequence, which may delete it.
    if (eventDestination)
        AddCompletedEvent(NewEvent(ET_EXITED_WARP, ship.Get(), eventDestination.Get()));
    RKSequence::Completed();
}

void WarpSequence::Fields(Record& record)
{
    RKSequence::Fields(record);
    record.Ref(ship);
    record.Ref(origin);
    record.TextOrNull(destination);
    record.TextOrNull(placement);
    record.Values(timeToWarp);
    // The pieces follow the order of the enumeration and no count is stored, so adding or moving
    // one changes the layout of saved games.
    for (ObjRef<RKAction>& piece : pieces)
        record.Ref(piece);
    record.Ref(eventDestination);
    record.TextOrNull(destinationMission);
    record.TextOrNull(destinationEpisode);
    record.Values(exitPoint);
}
