#pragma once

#include "ships/subsystems/PoweredSubsystem.h"

class RepairSubsystemProperty;
class RepairView;

// The repair teams. Damaged subsystems join the repair list by themselves, and each update shares the repair points
// among its first entries, one for each team. The points depend on this system's condition, not on its power.
//
// An update never changes the list. It posts ET_REPAIR_COMPLETED or ET_REPAIR_CANNOT_BE_COMPLETED to the ship, and the
// handlers of these remove the entry. ET_REPAIR_INCREASE_PRIORITY moves a waiting subsystem to the head, but one under
// repair to the tail.
//
// In a multiplayer game only the host repairs. He announces each subsystem that comes to the tail of the list, and all
// of them after an order: the player who gave it may not have known of the latest damage.
class RepairSubsystem : public PoweredSubsystem {
    RK_CLASS(RepairSubsystem, PoweredSubsystem, CT_REPAIR_SUBSYSTEM, Creatable{}, OwnHandlers{})

    explicit RepairSubsystem(std::int32_t id = 0) : PoweredSubsystem(id) {}

    RepairSubsystemProperty* GetProperty() const;
    void SetParentShip(ShipClass* ship) override;
    void Update(float dt) override;

    // False if it is listed already. A destroyed subsystem is accepted but not listed.
    bool AddSubsystem(ShipSubsystem* subsystem);
    bool AddToRepairList(ShipSubsystem* subsystem); // The same; the host also tells the clients what is listed.
    bool IsBeingRepaired(const ShipSubsystem* subsystem) const;
    const std::vector<ObjRef<ShipSubsystem>>& GetRepairList() const { return repairList; } // Most urgent first.
    std::int32_t GetNumRepairTeams() const;

    static void FollowPlayer(); // Keeps the RepairView on the player's ship. Call it at the start and for every load.

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    void RefreshView() const; // If this is the player's ship.
    void SpendRepairPoints(float points);
    bool Unlist(const ShipSubsystem* subsystem);
    void Announce(ShipSubsystem* subsystem);

    void HandleHitEvent(RKEvent* event);
    void HandleRepairCompleted(RKEvent* event);
    void HandleRepairCannotBeCompleted(RKEvent* event);
    void HandleSubsystemRebuilt(RKEvent* event);
    void HandleIncreasePriorityEvent(RKEvent* event);
    void HandleAddToRepairList(RKEvent* event);
    static void HandleSetPlayer(RKObject* receiver, RKEvent* event);

    std::vector<ObjRef<ShipSubsystem>> repairList;
    bool isOrderNew = false; // It was changed, and the clients do not know yet.
};
