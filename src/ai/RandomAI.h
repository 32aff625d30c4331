#pragma once

#include "ai/ContainerAI.h"

// Runs one child, drawn at random, and ends when that child ends. A child that is dormant or ends in its very first
// update does not count: another one is drawn in the same update. Every activation starts a new draw.
class RandomAI final : public ContainerAI {
    NI_CLASS(RandomAI, ArtificialIntelligence)
    using ContainerAI::ContainerAI;
    AIType GetAIType() const override { return AIType::RANDOM; }

    void AddAI(ArtificialIntelligence* child);

    UpdateStatus Update(double deadline) override;
    void Reset() override;
    bool IsDormant() const override;

private:
    void SetActive() override;
    void SetInactive() override;
    void GotFocus() override;
    void LostFocus() override;
    void Fields(Record& record) override;

    void MakeAllAvailable();
    void Choose(std::int32_t index);
    ArtificialIntelligence* ChooseNext();

    bool hasChosenChildRun = false;
    bool hasDormantChild = false; // since all children were last made available
};
