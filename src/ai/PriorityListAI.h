#pragma once

#include "ai/ContainerAI.h"

// Runs the most important child that has something to do; a smaller number is more important. The children in front of
// the running one stay active, so that their conditions keep watching, and those behind it are deactivated.
//
// The list is dormant while all remaining children are, and done when none remains.
class PriorityListAI final : public ContainerAI {
    NI_CLASS(PriorityListAI, ArtificialIntelligence)
    using ContainerAI::ContainerAI;
    AIType GetAIType() const override { return AIType::PRIORITY_LIST; }

    void AddAI(ArtificialIntelligence* child, std::int32_t priority);
    void RemoveAIByPriority(std::int32_t priority); // only the first child with that priority

    UpdateStatus Update(double deadline) override;
    void Reset() override;
    bool IsDormant() const override;

private:
    void SetActive() override;
    void SetInactive() override;
    void GotFocus() override;
    void LostFocus() override;

    UpdateStatus TryChild(ArtificialIntelligence& child, double deadline);
    void DeactivateChildrenFrom(std::int32_t first);
    bool IsBehindCurrent(std::int32_t index) const { return current != NO_CHILD && index > current; }
};
