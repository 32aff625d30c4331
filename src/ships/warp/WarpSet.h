#pragma once

#include "ships/warp/WarpTrailNode.h"
#include "world/sets/SetClass.h"

// The set in which ships wait while they warp: stars, and trails that stream past while the set is seen. Its ships are
// hidden and lie at the origin. The trails take their look from the globals of the script module "Effects".
class WarpSet : public SetClass {
    RK_CLASS(WarpSet, SetClass, CT_WARP_SET, Creatable{}, OwnHandlers{})

    explicit WarpSet(std::int32_t id = 0) : SetClass(id) {} // For loading: without stars and trails.
    static WarpSet* Create(std::int32_t numTrails = 0);     // 0 stands for the default of 400.

    bool AddObjectToSet(BaseObjectClass* object, const char* objectName) override;
    BaseObjectClass* RemoveObjectByID(std::int32_t id) override;
    void Update(float time) override;

    std::int32_t GetNumTrails() const;
    void SetNumTrails(std::int32_t count, bool spread = false); // Rebuilds them; at most MOST_TRAILS.
    void SetForceUpdate(bool on) { forceUpdate = on; }          // They move in real time, and without a ship.

    void Fields(Record& record) override;

private:
    void AddStarBackdrop();
    bool RunsInRealTime() const;

    NiPointer<WarpTrailNode> trails; // Null for none.
    bool forceUpdate = false;
    float lastRealTime = 0; // seconds
};
