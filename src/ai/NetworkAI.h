#pragma once

#include "ai/ArtificialIntelligence.h"

struct NetMotion;

// Moves the local copy of an object that another machine flies, by dead reckoning. State updates overwrite the object's
// reckoned motion (see ReceivedMotion). In every frame this AI advances it, and pulls the copy toward it: by a share of
// what is missing, so that a correction does not show as a jump. Only after a silence the copy is placed at once.
class NetworkAI : public ArtificialIntelligence {
public:
    explicit NetworkAI(PhysicsObjectClass& object, const char* name = "Network");

    AIType GetAIType() const override { return AIType::NETWORK; }
    UpdateStatus Update(double deadline) override;

private:
    static void MoveToward(PhysicsObjectClass& object, const NetMotion& motion, float share);
    static void FaceToward(PhysicsObjectClass& object, const NetMotion& motion, float share);

    float lastStepTime; // seconds of game time
};
