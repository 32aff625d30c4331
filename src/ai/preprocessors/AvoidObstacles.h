#pragma once

#include "ai/PreprocessingAI.h"
#include "ai/preprocessors/EscapeCourse.h"

class ObjectClass;

// The built-in form of the script preprocessor "AvoidObstacles". While the ship is about to hit something (see
// EscapeCourse), this node steers instead of its contained AI and overpowers the impulse engines, unless the ship is
// the local player's.
//
// Everything inside the node pauses while it steers, so put it innermost, around the flying only. The contained AI does
// not get a new `GotFocus` afterwards: it must order heading and speed in every update.
class AvoidObstacles final : public PreprocessingAI {
public:
    using PreprocessingAI::PreprocessingAI;
    AIType GetAIType() const override { return AIType::AVOID_OBSTACLES; }

private:
    struct Sighting {
        ObjRef<ObjectClass> object;
        float time = 0; // game time at which it last counted as an obstacle
    };

    PreprocessStatus Preprocess(double deadline) override;
    void LostFocus() override;
    void Fields(Record& record) override;

    std::optional<EscapeCourse::Orders> FindAvoidance(const ShipClass& ship);
    void RememberObstacle(const ObjectClass& object);
    void BoostEngines(const ShipClass& ship);
    void RestoreEngines();

    static constexpr float NO_SAVED_POWER = -1;

    std::vector<Sighting> sightings;
    NiPoint3 escapeDirection;                // of the last update, or zero; not saved
    float savedEnginePower = NO_SAVED_POWER; // the engines' wanted percentage before the boost
};
