#pragma once

#include "framework/events/TimeSliceProcess.h"
#include "widgets/HXTopLevelMenu.h"

class HXSubsystemMenu;
class ObjectClass;
class ShipClass;
class ShipSubsystem;

// The list of the ships that the player can target, each an HXSubsystemMenu. It follows the player's set by events and
// by a check every second.
//
// It also remembers the last target and its subsystem, and gives them back to a player who has no target, as when a
// ship has cloaked for a while. So a script that clears the target must call `ClearPersistentTarget` too.
class HXTargetMenu : public HXTopLevelMenu {
    RK_CLASS(HXTargetMenu, HXTopLevelMenu, CT_HX_TARGET_MENU, Creatable{}, OwnHandlers{})

    explicit HXTargetMenu(std::int32_t id) : HXTopLevelMenu(id) {} // for loads
    explicit HXTargetMenu(const RKString& title);

    static HXTargetMenu* GetTargetMenu(); // the tactical control window's; null without one

    HXSubsystemMenu* GetObjectEntry(const ObjectClass* object) const;
    void UpdateTargetList();
    void ClearTargetList();
    void ClearPersistentTarget();
    void RebuildShipMenu(const ObjectClass* object) const;
    void RebuildShipMenus() const;
    void ResetAffiliationColors() const;

    void SetFocus(RKUIObject* child, bool update = true) override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    class UpdateProcess : public TimeSliceProcess {
    public:
        explicit UpdateProcess(HXTargetMenu& menu_) : menu(menu_) { SetDelay(INTERVAL); }
        void Hurry(); // so that it runs with the frame's next processes
        void Update(double deadline) override;

    private:
        static constexpr double INTERVAL = 1; // second of game time

        HXTargetMenu& menu;
    };

    template <class Action> void ForEachEntry(Action action) const; // `action` may delete any of them
    void AddObject(ShipClass* ship);
    void RemoveEntry(HXSubsystemMenu& entry);
    static void ShowIdentification(HXSubsystemMenu& entry, bool isKnown);
    void RestorePersistentTarget();
    void SelectTarget(ObjectClass* object);
    void ShowAim() const;

    void KeyboardHandler(RKEvent* event);
    void ObjectEnteredSet(RKEvent* event);
    void ObjectExitedSet(RKEvent* event);
    void HandleObjectExploding(RKEvent* event);
    void ObjectChangedGroup(RKEvent* event);
    void TargetChanged(RKEvent* event);
    void ObjectCloaked(RKEvent* event);
    void ObjectDecloaked(RKEvent* event) { ObjectCloaked(event); }
    void ObjectIdentified(RKEvent* event);
    void TargetedSubsystemChanged(RKEvent* event);
    void TargetButtonClicked(RKEvent* event);

    UpdateProcess process{*this};
    bool areColorsDue = false; // with the next run of the process
    ObjRef<ObjectClass> persistentTarget;
    ObjRef<ShipSubsystem> persistentSubsystem;
};
