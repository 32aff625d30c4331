#pragma once

#include "framework/math/RKMatrix3.h"
#include "ships/subsystems/PoweredSubsystem.h"

class ArtificialIntelligence;
class PlacementObject;
class WarpEngineProperty;
class WarpSequence;

// The warp engine system, whose children are the single engines. It flies the visible part of a warp: the stretch, the
// leap, the arrival and the shrink. A WarpSequence sets the states in turn and moves the ship between the sets.
//
// Outside WES_NOT_WARPING the ship is invincible, and an AI that it is given waits for the arrival.
class WarpEngineSubsystem : public PoweredSubsystem {
    RK_CLASS(WarpEngineSubsystem, PoweredSubsystem, CT_WARP_ENGINE_SUBSYSTEM, Creatable{}, OwnHandlers{})

    enum WarpState : std::int32_t {
        WES_NOT_WARPING,
        WES_WARP_INITIATED,   // Goes on to the next state by itself.
        WES_WARP_BEGINNING,   // Stretches over six updates, then goes on by itself.
        WES_WARP_ENDING,      // Leaps forward at warp speed.
        WES_WARPING,          // In the warp set.
        WES_DEWARP_INITIATED, // At the exit location. Goes on by itself.
        WES_DEWARP_BEGINNING, // Arrives, fully stretched.
        WES_DEWARP_ENDING,    // Arrives and shrinks.
    };

    explicit WarpEngineSubsystem(std::int32_t id = 0) : PoweredSubsystem(id) {}
    ~WarpEngineSubsystem() override;

    WarpEngineProperty* GetProperty() const;
    void Update(float dt) override;
    bool NeedsUpdateEveryFrame() const override { return IsWarping(); }

    // -- State. Numbers that are no state are ignored -----------------------------------------------------------------
    WarpState GetWarpState() const { return state; }
    bool IsWarping() const { return state != WES_NOT_WARPING; }
    void TransitionToState(std::int32_t newState);
    void SetWarpState(std::int32_t newState);  // Without the state's entry step.
    bool Warp() const { return IsDisabled(); } // Starts nothing. True means that a warp would be refused.
    WarpSequence* GetWarpSequence() const;     // The one that is playing, or null.
    void SetInvincibleAfterWarp(bool on) { savedInvincibility = on; }

    // -- Arrival: at the placement in single player, at the exit point in a multiplayer game --------------------------
    PlacementObject* GetPlacement() const;
    void SetPlacement(PlacementObject* arrival);
    void SetExitPoint(const NiPoint3& point) { exitPoint = point; }
    RKPoint3 GetWarpExitLocation() const; // Where the ship appears: 700 units short of there, by default.
    RKMatrix3 GetWarpExitRotation() const;

    // -- The AI that waits for the arrival (_AI) ----------------------------------------------------------------------
    // Takes the arguments of the ship's `SetAI` and returns its result. An AI that waited before is deleted.
    std::int32_t SetPendingAI(ArtificialIntelligence& ai, bool keepOld, bool notify);
    // Forgets the waiting AI, and with `remove` deletes it. If an AI is given, only if it is that one.
    void ClearPendingAI(bool remove, const ArtificialIntelligence* ai = nullptr);

    // -- For all ships ------------------------------------------------------------------------------------------------
    static float GetWarpEffectTime() { return warpEffectTime; } // The length of the arrival, in seconds.
    static void SetWarpEffectTime(float seconds) { warpEffectTime = seconds; }
    static float GetWarpSpeed() { return warpSpeed; } // Units a second.
    static void SetWarpSpeed(float speed) { warpSpeed = speed; }

    void Fields(Record& record) override;
    void RestoreStretch(); // After a load.

    static ClassHandlers Handlers();

private:
    static constexpr std::int32_t FULL_STRETCH = 6; // steps

    struct Stage {
        void (WarpEngineSubsystem::*enter)(ShipClass& ship);
        void (WarpEngineSubsystem::*update)(ShipClass& ship, float dt);
    };
    static const Stage STAGES[WES_DEWARP_ENDING + 1];
    static bool IsState(std::int32_t number) { return number >= WES_NOT_WARPING && number <= WES_DEWARP_ENDING; }

    void FinishWarp(ShipClass& ship);
    void MakeInvincible(ShipClass& ship);
    void BeginStretch(ShipClass& ship);
    void StopAndUnstretch(ShipClass& ship);
    void PlaceAtExit(ShipClass& ship);
    void BeginArrival(ShipClass& ship);
    void Stop(ShipClass& ship);

    void GoToNextState(ShipClass& ship, float dt);
    void Stretch(ShipClass& ship, float dt);
    void Leap(ShipClass& ship, float dt);
    void Arrive(ShipClass& ship, float dt);
    void ArriveAndShrink(ShipClass& ship, float dt);

    void StepStretch(ShipClass& ship, int direction);
    void StartPendingAI(ShipClass& ship);
    void SetWarpSequence(RKEvent* event);

    WarpState state = WES_NOT_WARPING;
    bool savedInvincibility = false;
    float remainingTime = 0; // Of the arrival, in seconds.
    std::int32_t stretchCount = 0;
    ObjRef<WarpSequence> sequence;
    ObjRef<PlacementObject> placement;
    NiPoint3 exitPoint;
    struct PendingAI {
        std::int32_t id = 0;
        bool keepOld = false, notify = false;
    } pendingAI;

    static inline float warpEffectTime = 2, warpSpeed = 700;
};
