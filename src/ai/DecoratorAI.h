#pragma once

#include "ai/ChildAI.h"

// The base of the nodes that decide whether a single contained AI may run: PreprocessingAI and ConditionalAI.
class DecoratorAI : public ArtificialIntelligence {
public:
    using ArtificialIntelligence::ArtificialIntelligence;

    // Destroys the previous contained AI. Null leaves the node empty.
    void SetContainedAI(ArtificialIntelligence* node);
    ArtificialIntelligence* GetContainedAI() const { return contained.Get(); }

    void Reset() override;

protected:
    // True while the contained AI must run whatever this node would decide.
    bool IsContainedAIHoldingOn() const { return contained && contained->IsActive() && !contained->IsInterruptable(); }
    UpdateStatus RunContainedAI(double deadline); // US_ACTIVE without one

    void Fields(Record& record) override;

    ChildAI contained;

private:
    ArtificialIntelligence* GetChild(std::int32_t index) const final { return index == 0 ? contained.Get() : nullptr; }
    ArtificialIntelligence* GetCurrentChild() const final { return contained.Get(); }
    void ReleaseChild(ArtificialIntelligence& child) final;
};

inline DecoratorAI::UpdateStatus DecoratorAI::RunContainedAI(double deadline)
{
    ArtificialIntelligence* const node = contained.Get();
    const UpdateStatus status = node ? node->Run(deadline) : US_ACTIVE;
    return node == contained.Get() ? status : US_ACTIVE; // the status of a node that was replaced meanwhile is ignored
}
