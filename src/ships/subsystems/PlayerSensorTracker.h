#pragma once

#include "ships/subsystems/SensorSubsystem.h"

#include <unordered_map>

// What the player's sensors have found: which objects are near, which are far, and which are known. Changes are
// reported by queued events:
//
//   ET_SENSORS_SHIP_NEAR_PROXIMITY, ..._FAR_PROXIMITY   from the object to the player's ship; false when it leaves
//   ET_SENSORS_SHIP_IDENTIFIED                          to the object, four seconds after it came near
//
// An object becomes near at half the sensor range, and stays near until it leaves the whole range or the set. It stays
// known until the mission ends or the player changes ships. An object that dies is forgotten without an event.
class PlayerSensorTracker {
public:
    using Proximity = SensorSubsystem::Proximity;

    static PlayerSensorTracker& Get();

    // -- The player's sensors -----------------------------------------------------------------------------------------
    SensorSubsystem* GetPlayerSensors() const { return playerSensors; }
    void SetPlayerSensors(SensorSubsystem* sensors); // Forgets everything.

    // -- Near and far -------------------------------------------------------------------------------------------------
    Proximity GetProximity(const ObjectClass& object) const;
    // Measures every physics object of the player's set. When the sensors lose their power, one scan is skipped, so
    // that a brief shortage does not empty the displays.
    void PeriodicScan();
    void UpdateObject(ObjectClass& object); // Measures one object.
    void ClearProximities();                // Without events.

    // -- Identification. An object has at most one under way ----------------------------------------------------------
    bool IsKnown(const ObjectClass& object) const;
    void StartIdentification(ObjectClass& object);
    void ForceIdentification(ObjectClass& object);
    void CompleteIdentification(const ObjectClass& object);
    void CancelIdentification(const ObjectClass& object);
    void CancelAllIdentifications();
    void ClearIdentifiedObjects();
    void ObjectTargetableChanged(ShipClass& ship);

    // -- Saved games --------------------------------------------------------------------------------------------------
    bool SaveToStream(RKFileStream& stream);
    bool LoadFromStream(RKFileStream& stream);
    void FixupComplete(); // Drops the objects that did not come back.
    void Clear();

private:
    struct Contact {
        ObjRef<ObjectClass> object;
        ObjRef<RKTimer> identification;
        Proximity proximity = Proximity::OUT_OF_RANGE;
        bool isKnown = false;
    };

    const Contact* Find(const ObjectClass& object) const;
    Contact* Find(const ObjectClass& object);
    Contact& FindOrAdd(const ObjectClass& object);
    SensorSubsystem* GetSensorsInSet() const;
    void Track(ObjectClass& object, Proximity measured);
    void Move(Contact& contact, Proximity proximity) const;
    void DropDeadContacts();
    void ReportDepartures(const ShipClass& player);
    template <class Test> std::vector<std::int32_t> SortedIDs(Test test) const;

    std::unordered_map<std::int32_t, Contact> contacts; // By object ID. Use `SortedIDs` wherever the order would show.
    ObjRef<SensorSubsystem> playerSensors;
    bool skippedScan = true; // The scan that a loss of power may skip has been skipped.
};
