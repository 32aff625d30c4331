#pragma once

#include "ships/subsystems/PoweredSubsystem.h"

class ObjectClass;
class RKSequence;
class RKTimer;
class SensorProperty;

// The sensors decide what a ship can see. Their range grows with the power that they receive and shrinks with damage;
// probes that the ship has launched lend it their own sensors.
//
// The player's sensors use the results of the PlayerSensorTracker, which scans once a second and identifies what comes
// near. So for up to a second after the player's ship is set or changes its set, it sees only what it already knows,
// and drops any other target.
//
// A null object is neither visible, near, far nor known.
class SensorSubsystem : public PoweredSubsystem {
    RK_CLASS(SensorSubsystem, PoweredSubsystem, CT_SENSOR_SUBSYSTEM, Creatable{}, OwnHandlers{})

    static constexpr float IDENTIFICATION_TIME = 4; // seconds
    static constexpr float SCAN_INTERVAL = 1;       // seconds

    explicit SensorSubsystem(std::int32_t id = 0) : PoweredSubsystem(id) {}
    ~SensorSubsystem() override;

    SensorProperty* GetProperty() const;
    void SetProperty(SubsystemProperty* newProperty) override; // Also restocks the probes.
    void Update(float dt) override; // For the player: sends ET_SENSORS_RANGE_CHANGED, and drops a target that is lost.
    void TurnOff() override;

    // -- Range and visibility -----------------------------------------------------------------------------------------
    float GetSensorRange() const; // 0 while off or disabled.
    float GetBaseSensorRange() const;

    // Uncloaked objects of the ship's set are visible within the range or to a probe. Unless the object or the ship is
    // in a nebula, they are also visible when they are known, or when the sensors get more than 1.2 times their normal
    // power.
    bool IsObjectVisible(const ObjectClass* object) const;
    // Near is within half the range, far within the whole range, cloaked or not. `force` measures now, where the
    // player's sensors would use the last scan.
    bool IsObjectNear(const ObjectClass* object, bool force = false) const
    {
        return GetProximity(object, force) == Proximity::NEAR;
    }
    bool IsObjectFar(const ObjectClass* object, bool force = false) const
    {
        return GetProximity(object, force) != Proximity::OUT_OF_RANGE;
    }

    enum class Proximity : std::uint8_t { OUT_OF_RANGE, FAR, NEAR };
    // For scans, which look up the range once.
    Proximity MeasureProximity(const ObjectClass& object, float range) const;

    // -- Identification: only the player's sensors know objects -------------------------------------------------------
    bool IsObjectKnown(const ObjectClass* object) const;
    void IdentifyObject(ObjectClass* object); // Takes IDENTIFICATION_TIME, at any distance.
    void ForceObjectIdentified(ObjectClass* object);
    // A sequence, not yet playing, that boosts the sensors and identifies the set's unknown objects one by one. Null
    // for a ship that is in no set.
    RKSequence* ScanAllObjects() const;

    // -- Probes -------------------------------------------------------------------------------------------------------
    void AddProbe(std::int32_t shipID);
    std::int32_t GetNumProbes() const { return numProbes; } // Those in stock; scripts count them down.
    void SetNumProbes(std::int32_t count) { numProbes = count; }

    void Fields(Record& record) override;

    static ClassHandlers Handlers();
    // Makes the sensors of each new player's ship the player's sensors. Call it at start-up and before each load.
    static void FollowPlayer();

private:
    bool BelongsToPlayer() const;
    Proximity GetProximity(const ObjectClass* object, bool force) const;
    template <class Question> bool AskProbes(Question question) const;

    // _Player
    static void ForEachTrackingHandler(auto visit);
    void StartTracking();
    void StopTracking();
    void ArmScanTimer();
    static void HandleSetPlayer(RKObject* receiver, RKEvent* event);
    void HandlePeriodicScanEvent(RKEvent* event);
    void HandleEnterSet(RKEvent* event);
    void HandleExitSet(RKEvent* event);
    void HandleShipIdentified(RKEvent* event);
    void HandleShipDecloaked(RKEvent* event);

    float lastRange = 0;
    mutable std::vector<ObjRef<ShipClass>> probes; // Those that have died are dropped when the probes are next asked.
    mutable bool isAskingProbes = false;
    ObjRef<RKTimer> scanTimer;
    std::int32_t numProbes = 0;
};
