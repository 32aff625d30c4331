#pragma once

#include "world/objects/ObjectClass.h"

class NiLinesData;

// A ground grid in the object's xy plane, which the editor puts placements down on. Every region has one, hidden.
//
// The grid seems endless because it is laid out again around the active camera in each update.
class GridClass : public ObjectClass {
    RK_CLASS(GridClass, ObjectClass, CT_GRID, Creatable{}, OwnHandlers{}, ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit GridClass(std::int32_t id = 0); // has no lines
    static GridClass* Create();

    void Update(float time) override;
    void UpdatePosition(const NiPoint3& center); // lays the lines out around this point

    // World units. Changes show when the lines are next laid out.
    std::int32_t GetLineLength() const { return lineLength; }
    void SetLineLength(std::int32_t length) { lineLength = length; }
    std::int32_t GetStep() const { return step; }
    void SetStep(std::int32_t newStep) { step = newStep; }

    // Where a line meets the grid's plane. For a parallel line that is very far away.
    RKPoint3 GetIntersectionPoint(const NiPoint3& origin, const NiPoint3& direction) const;

    void Fields(Record& record) override;

private:
    static constexpr std::int32_t LINES_PER_AXIS = 125;

    void BuildLines();
    void LayOutLines(NiLinesData& lines, float startX, float startY) const;

    std::int32_t lineLength = 1250, step = 5;
};
