#pragma once

#include "world/objects/ObjectClass.h"

#include <cstdint>
#include <vector>

class DamageableObject;

// The broad phase of a set: sweep and prune over swept bounding boxes. It also finds the objects near a point or along
// a line.
//
// Each object has an axis-aligned box, extended to where it was before its last update. The endpoints of all boxes are
// kept in one sorted list per axis, and a count for each two objects says on how many axes they overlap. Objects that
// overlap on all three, and whose collision groups match, are a pair; each update runs the narrow phase on every pair.
//
// Sets have at most one; scripts can make others. Objects are not owned, and leave by themselves when they die.
class ProximityManager {
public:
    static constexpr ClassRecord ms_RTTI{{"ProximityManager", nullptr}};

    explicit ProximityManager(SetClass* owner = nullptr);
    virtual ~ProximityManager();
    ProximityManager(const ProximityManager&) = delete;
    ProximityManager& operator=(const ProximityManager&) = delete;

    SetClass* GetSet() const { return set; } // null for one that a script has made
    bool IsOwned() const { return set; }     // scripts cannot delete that of a set

    // Objects whose flags keep them out, and those that are in here already, change nothing.
    void AddObject(ObjectClass& object);
    void RemoveObject(ObjectClass& object); // the checks that hang under it go too, and die
    static void Forget(ObjectClass& dying); // by all managers

    void Update();                          // once in each update of the set, behind all objects
    void UpdateObject(ObjectClass& object); // follows that one alone and tests nothing

    // In between nothing moves, and the queries for lines read each object's bound only once.
    void SetAtRest(bool on);

    // -- Queries; they never return proximity checks ------------------------------------------------------------------
    // All replace what stood in `found`. Nearness counts from the sphere around an object, with `withAtmosphere` from
    // the end of a planet's atmosphere.
    void GetNearObjects(const NiPoint3& center, float radius, std::vector<ObjectClass*>& found,
                        bool withAtmosphere = false) const; // by rising ID
    void GetLineIntersectObjects(const NiPoint3& start, const NiPoint3& end, float radius,
                                 std::vector<ObjectClass*>& found, bool withAtmosphere = false) const;

    // -- Collisions of the player's ship ------------------------------------------------------------------------------
    static void SetPlayerCollisionsEnabled(bool on) { playerCollisions = on; } // without effect in a match
    static bool GetPlayerCollisionsEnabled() { return playerCollisions; }
    static void SetMultiplayerPlayerCollisionsEnabled(bool on); // by the host of a match
    static void StoreMultiplayerPlayerCollisions(bool on) { multiplayerPlayerCollisions = on; } // as the host said
    static bool ArePlayerCollisionsOn(); // whichever of the two counts now

    // -- Saved games: the checks that belong to no set ----------------------------------------------------------------
    virtual bool SaveProximityChecks(RKFileStream& stream);
    bool LoadProximityChecks(RKFileStream& stream);

private:
    struct Slot {
        ObjectClass* object = nullptr; // null: free
        bool isCheck = false;
        float low[3], high[3];      // its box, as it stands in the lists
        mutable NiBound bound = {}; // while the objects are at rest, once a line has asked for it
        mutable bool hasBound = false;
    };
    struct Endpoint {
        float coordinate;
        std::uint32_t code; // twice the slot, and 1 more for the upper end
        int GetSlot() const { return static_cast<int>(code / 2); }
        bool IsEnd() const { return code % 2; }
    };
    struct Pair { // the one with the lower ID first
        int first, second;
        ObjectClass *firstObject, *secondObject;
    };

    int FindSlot(const ObjectClass& object) const; // -1: not in here
    int TakeFreeSlot();
    void Leave(int slot, bool isDying);
    void Refresh(Slot& slot);
    void SortAll();
    void Sort(int axis);
    void Cross(Endpoint lower, Endpoint upper);
    std::uint8_t& OverlapOf(int a, int b);
    void AddPair(int a, int b);
    static void Dispatch(ObjectClass& first, ObjectClass& second);
    static void TestDamageablePair(DamageableObject& first, DamageableObject& second); // _Contacts

    SetClass* set;
    std::vector<Slot> slots;
    bool areAtRest = false;
    std::vector<Endpoint> axes[3];
    std::vector<std::uint8_t> overlaps;  // of each two slots: on how many axes
    std::vector<Pair> pairs, dispatched; // the latter keeps its memory for the next update

    static std::vector<ProximityManager*> managers; // all that live
    static inline bool playerCollisions = true, multiplayerPlayerCollisions = true;
};
