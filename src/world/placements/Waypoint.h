#pragma once

#include "framework/math/BezierCurve.h"
#include "world/placements/PlacementObject.h"

#include <memory>

class WaypointPathLine;

// A placement that is linked into a path. Ships fly along paths, and cameras ride on them.
//
// The path from a waypoint to the next is a cubic Bezier curve that leaves and arrives along the two waypoints' forward
// directions. It is computed when the link is made and in `Update`. While the waypoint is a visible member of a set,
// the curve is drawn as a line.
class Waypoint : public PlacementObject {
    RK_CLASS(Waypoint, PlacementObject, CT_WAYPOINT, Creatable{}, OwnHandlers{}, ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit Waypoint(std::int32_t id);
    Waypoint(const char* name, const char* setName, const char* modelFile);
    ~Waypoint() override; // joins its two neighbours

    void Update(float time) override;
    void SetContainingSet(SetClass* set) override;

    // Units per second. The higher it is, the wider the curve swings out at this waypoint.
    float GetSpeed() const { return speed; }
    void SetSpeed(float newSpeed);

    // -- Links --------------------------------------------------------------------------------------------------------
    Waypoint* GetNext() const { return next; }
    Waypoint* GetPrev() const { return previous; }
    // These put `other` into the path directly after or before this waypoint. Its former neighbours keep their links
    // to it. Null and the waypoint itself are ignored.
    void InsertAfterObj(Waypoint* other);
    void InsertBeforeObj(Waypoint* other);
    void InsertBeforeByName(const char* setName, const char* otherName);
    void InsertBeforeByID(const char* setName, std::int32_t otherID);

    // -- The curve to the next waypoint -------------------------------------------------------------------------------
    NiPoint3 GetPathPoint(float t) const; // t from 0 to 1; the waypoint's own position if it never had a next one
    void RebuildPath();

    bool SaveObjectSecondPass(ScriptWriter& script) const override;
    void Fields(Record& record) override;
    void FixupPtrs() override;
    static ClassHandlers Handlers();

protected:
    void WritePlacementBody(ScriptWriter& script) const override;

private:
    void SetLinks(Waypoint* newNext, Waypoint* newPrevious);
    void HandleSetSpeed(RKEvent* event);

    float speed = 25;
    ObjRef<Waypoint> next, previous;
    BezierCurve curve;
    std::unique_ptr<WaypointPathLine> pathLine;
};
