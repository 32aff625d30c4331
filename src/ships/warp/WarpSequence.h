#pragma once

#include "framework/actions/RKSequence.h"
#include "framework/math/RKPoint3.h"
#include "framework/texts/OptionalText.h"

#include <array>

class RKEventHandlerObject;
class SetClass;
class ShipClass;
class WarpEvent;
class WarpSet;

// Takes a ship out of its set, through the warp set and into a region. It provides twelve pieces; when it is played,
// the script function WarpSequence.SetupSequence links them and so decides the timing.
//
//   auto* warp = WarpSequence::Create(ship, "Systems.Quenchwater.Quenchwater1", 4);
//   warp->AddActionAfterWarp(greeting);
//   warp->Play();
//
// A ship that is gone, dying or has disabled warp engines stays where it is, and the sequence ends at once. Skipping
// the sequence once the warp has begun deletes the ship.
class WarpSequence : public RKSequence {
    RK_CLASS(WarpSequence, RKSequence, CT_WARP_SEQUENCE, Creatable{})

    enum Piece : std::int32_t {
        // Lists that the caller fills.
        PRE_WARP_SEQUENCE,
        DURING_WARP_SEQUENCE,
        POST_DURING_WARP_SEQUENCE,
        POST_WARP_SEQUENCE,
        // Script actions that set a state of the warp engine.
        WARP_BEGIN_ACTION,
        WARP_END_ACTION,
        DEWARP_BEGIN_ACTION,
        DEWARP_END_ACTION,
        WARP_ENTER_ACTION,
        DEWARP_FINISH_ACTION,
        // Script actions that move the ship: into the warp set, and into the destination.
        MOVE_ACTION_1,
        MOVE_ACTION_2,
        NUM_PIECES,
    };

    explicit WarpSequence(std::int32_t id) : RKSequence(id) {} // For loading.
    // The destination is the region's script module, or null. The placement defaults to "Player Start".
    static WarpSequence* Create(ShipClass& ship, const char* destination, float timeToWarp,
                                const char* placement = nullptr);
    ~WarpSequence() override;

    void Play() override;
    void Skip() override;
    void Completed() override;

    // Each action starts `delay` seconds after the one before it in its list.
    void AddActionBeforeWarp(RKAction* action, float delay = 0) { AppendTo(PRE_WARP_SEQUENCE, action, delay); }
    void AddActionDuringWarp(RKAction* action, float delay = 0) { AppendTo(DURING_WARP_SEQUENCE, action, delay); }
    void AddActionPostDuringWarp(RKAction* action, float delay = 0)
    {
        AppendTo(POST_DURING_WARP_SEQUENCE, action, delay);
    }
    void AddActionAfterWarp(RKAction* action, float delay = 0) { AppendTo(POST_WARP_SEQUENCE, action, delay); }
    RKAction* GetWarpSequencePiece(std::int32_t index) const; // Null when out of range, or when the piece has ended.

    ShipClass* GetShip() const;
    SetClass* GetOrigin() const; // Null once `Play` has returned.
    const char* GetDestination() const { return destination.Get(); }
    SetClass* GetDestinationSet() const;                 // Null while the region is not built.
    static const char* GetSetNameOf(const char* module); // A region's set is named like the last part of its module.
    const char* GetPlacementName() const { return placement.Get(); }
    void SetPlacement(const char* name) { placement = name; }
    RKPoint3 GetExitPoint() const { return exitPoint; } // Stands for the placement in a multiplayer game.
    void SetExitPoint(const NiPoint3& point) { exitPoint = point; }
    float GetTimeToWarp() const { return timeToWarp; } // Seconds in the warp set.

    // What to load on arrival; null for nothing.
    const char* GetDestinationEpisode() const { return destinationEpisode.Get(); }
    void SetDestinationEpisode(const char* name) { destinationEpisode = name; }
    const char* GetDestinationMission() const { return destinationMission.Get(); }
    void SetDestinationMission(const char* name) { destinationMission = name; }

    void SetEventDestination(RKEventHandlerObject* receiver); // It gets ET_EXITED_WARP when the sequence ends.

    // The set "warp", which is made on first use. Null if a script has given that name to a set of another class.
    static WarpSet* GetWarpSet();

    void Fields(Record& record) override;

private:
    WarpSequence(ShipClass& ship, const char* destination, float timeToWarp, const char* placement);

    RKAction* NewPiece(Piece piece) const;
    void AppendTo(Piece list, RKAction* action, float delay);
    bool CanShipWarp() const;
    WarpEvent* NewStartNotice() const;

    ObjRef<ShipClass> ship;
    ObjRef<SetClass> origin;
    OptionalText destination, placement, destinationEpisode, destinationMission;
    float timeToWarp = 0;
    std::array<ObjRef<RKAction>, NUM_PIECES> pieces;
    ObjRef<RKEventHandlerObject> eventDestination;
    NiPoint3 exitPoint;
};
