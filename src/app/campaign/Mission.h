#pragma once

#include "app/campaign/ScriptObject.h"
#include "framework/objects/Ownership.h"

#include <memory>

class ObjectGroup;
class ShipClass;

// One mission: its script builds sets and ships and assigns them to sides. When it ends, all sets are deleted except
// the bridge, the warp tunnel and the player's, which the next mission takes over.
class Mission : public ScriptObject {
    RK_CLASS(Mission, ScriptObject, CT_MISSION, Creatable{}, OwnHandlers{})

    explicit Mission(std::int32_t id = 0);
    explicit Mission(const char* script);
    ~Mission() override;

    static Mission* GetCurrent();           // null without one
    static std::int32_t GetNextEventType(); // of the present one; 0 without one

    void Initialize(RKEvent* done) override;
    void Terminate(RKEvent* done) override;

    ObjectGroup* GetFriendlyGroup() const { return GetGroup(FRIENDLY); }
    ObjectGroup* GetEnemyGroup() const { return GetGroup(ENEMY); }
    ObjectGroup* GetNeutralGroup() const { return GetGroup(NEUTRAL); }
    ObjectGroup* GetTractorGroup() const { return GetGroup(TRACTOR); }

    // -- Ships that are built before the mission starts, so that they can appear without a hitch ----------------------
    bool AddPrecreatedShip(const char* shipClass, std::int32_t count); // false without a name
    ShipClass* GetPrecreatedShip(const char* shipClass); // each one once, oldest first; null when there is none left

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    void ClearWorld() override;

private:
    struct PrecreatedShip {
        std::string shipClass;
        ObjRef<ShipClass> ship; // none until the mission starts
    };
    void CreateShips();
    void EndScene();
    void DeleteOtherSets();

    void FollowPlayer();
    void PlayerChanged(RKEvent* event);
    void PlayerEnteredSet(RKEvent* event);
    void PlayerExitedSet(RKEvent* event);
    void PlayerDied(RKEvent* event);

    enum Group { FRIENDLY, ENEMY, NEUTRAL, TRACTOR, GROUPS };
    ObjectGroup* GetGroup(Group group) const;

    Owned<ObjectGroup> groups[GROUPS];
    std::vector<PrecreatedShip> precreatedShips;
    std::vector<ObjRef<RKObject>> followedShips; // that the player has flown: each is listened to once
};
