#pragma once

#include "ai/DecoratorAI.h"
#include "ai/ScriptMethods.h"
#include "framework/GameClock.h"

// Runs a preprocessing step before its contained AI: aiming weapons, picking a target, sharing out power. The result of
// the step decides whether the contained AI runs, and it stands until the next step.
//
// The step is a method of a script object, which may also have the optional methods of ScriptMethods and `CodeAISet`.
// Without `GetNextUpdateTime` the step runs in every update. The built-in preprocessors override `Preprocess` instead.
//
// A priority list does not update a dormant child, so after PS_SKIP_DORMANT only `ForceUpdate` wakes the node there.
class PreprocessingAI : public DecoratorAI {
    NI_CLASS(PreprocessingAI, DecoratorAI)
    using DecoratorAI::DecoratorAI;
    AIType GetAIType() const override { return AIType::PREPROCESSING; }

    enum PreprocessStatus : std::int32_t {
        PS_NORMAL,       // run the contained AI
        PS_SKIP_ACTIVE,  // do not run it, and report US_ACTIVE
        PS_SKIP_DORMANT, // do not run it, and report US_DORMANT
        PS_DONE,         // report US_DONE
        PS_INVALID,      // the same
        PS_NUM_STATUSES,
    };
    enum ForcedDormantStatus : std::int32_t { FDS_NORMAL, FDS_TRUE, FDS_FALSE };

    // The method takes the deadline and returns a PreprocessStatus. The instance gets this node as `pCodeAI`.
    void SetPreprocessingMethod(ScriptRef instance, const char* method);
    virtual ScriptRef GetPreprocessingInstance() { return script.GetInstance(); }

    void ForceUpdate() { isUpdateForced = true; } // the next update runs the step, whatever the time
    void ForceDormantStatus(ForcedDormantStatus status) { forcedDormantStatus = status; } // overrides IsDormant
    void ForceStatusChange(PreprocessStatus status) { lastStatus = status; }

    // If the script object's class has a built-in equivalent (see AIKinds.cpp), returns that. It has a new ID and takes
    // over the object, the name, the contained AI and the interruptable flag.
    ArtificialIntelligence* Optimize() override;

    UpdateStatus Update(double deadline) override;
    void Reset() override;
    bool IsDormant() const override;
    bool CallExternalFunction(const std::string& function, const ScriptRef& argument) override;

protected:
    virtual PreprocessStatus Preprocess(double deadline);
    // A built-in preprocessor copies its settings from the attributes of the script object that it replaces.
    virtual void ReadSettings(const ScriptRef& /*instance*/) {}

    // Returns whether the step is due, and uses up a `ForceUpdate`.
    bool BeginStep() { return std::exchange(isUpdateForced, false) || gameClock.gameTime >= nextUpdateTime; }

    void SetActive() override;
    void SetInactive() override;
    void GotFocus() override;
    void LostFocus() override;
    void Fields(Record& record) override;

    float nextUpdateTime = 0; // game time
    PreprocessStatus lastStatus = PS_NORMAL;

private:
    void RunScriptStep(double deadline);

    ScriptMethods script;
    OptionalText methodName;
    std::optional<ScriptName> internedMethodName; // made at the first call
    bool isUpdateForced = false;
    ForcedDormantStatus forcedDormantStatus = FDS_NORMAL;
};
