#pragma once

#include "ai/PreprocessingAI.h"

class PowerSubsystem;

// The built-in form of the script preprocessor "ManagePower". Every three seconds it sets the wanted power of all of
// the ship's consumers except the cloaking device, according to the charge of the main battery (see PowerShares). The
// contained AI always runs.
//
// A subsystem that is switched off is set to 0 percent, and a plain `TurnOn` leaves it there until the next step.
class ManagePower final : public PreprocessingAI {
public:
    using PreprocessingAI::PreprocessingAI;
    AIType GetAIType() const override { return AIType::MANAGE_POWER; }

private:
    void ReadSettings(const ScriptRef& instance) override;
    PreprocessStatus Preprocess(double deadline) override;
    void Fields(Record& record) override;

    void DistributePower(const PowerSubsystem& plant) const;

    bool conservePower = false;
};
