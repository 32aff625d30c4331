#pragma once

#include "ai/ContainerAI.h"

// Runs its children one after another. When a child is done, the next one starts in the same update.
//
// An update steps each child at most once. If all of them end within one update, the sequence is done even if it has
// loops left, unless it is endless; `SetDoubleCheckAllDone` grants it a second pass.
class SequenceAI final : public ContainerAI {
    NI_CLASS(SequenceAI, ArtificialIntelligence)
    using ContainerAI::ContainerAI;
    AIType GetAIType() const override { return AIType::SEQUENCE; }

    static constexpr std::int32_t LOOP_INFINITE = -1;

    void AddAI(ArtificialIntelligence* child);
    // Removing the current child counts as its end: the next one is selected.
    void RemoveAIByIndex(std::int32_t index) { RemoveAI(GetChild(index)); }

    void SetLoopCount(std::int32_t count) { loopCount = loopsLeft = count; }
    std::int32_t GetLoopCount() const { return loopsLeft; }
    void SetResetIfInterrupted(bool on) { resetIfInterrupted = on; } // starts over after being deactivated
    void SetDoubleCheckAllDone(bool on) { doubleCheckAllDone = on; }
    void SetSkipDormant(bool on) { skipDormant = on; } // passes over a dormant child instead of waiting for it

    UpdateStatus Update(double deadline) override;
    void Reset() override;
    bool IsDormant() const override;

private:
    void SetActive() override;
    void SetInactive() override;
    void GotFocus() override;
    void LostFocus() override;
    void ReleaseChild(ArtificialIntelligence& child) override;
    void Fields(Record& record) override;

    UpdateStatus RunPass(double deadline, bool doubleCheck);
    void Select(std::int32_t index);
    void ContinueAt(std::int32_t index);

    std::int32_t loopsLeft = 1;
    std::int32_t loopCount = 1;
    bool resetIfInterrupted = false;
    bool doubleCheckAllDone = false;
    bool skipDormant = false;
};
