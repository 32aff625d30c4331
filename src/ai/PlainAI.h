#pragma once

#include "ai/ArtificialIntelligence.h"
#include "ai/ScriptMethods.h"

// The leaf of an AI tree. Its behaviour is a script object with these methods:
//
//   Update()              does one step and returns an UpdateStatus; if it fails, the leaf is done
//   GetNextUpdateTime()   returns the seconds of game time until the next step; until then the last status stands
//
// It may also have Activate, Deactivate, GotFocus, LostFocus, Reset and GetStatusInfo. Gaining the focus and being
// reset both cut the pause short.
class PlainAI final : public ArtificialIntelligence {
    NI_CLASS(PlainAI, ArtificialIntelligence)
    using ArtificialIntelligence::ArtificialIntelligence;
    AIType GetAIType() const override { return AIType::PLAIN; }

    // Makes the script object by calling `AI.PlainAI.<className>.<className>(thisNode)`.
    void SetScriptModule(const char* className);
    void SetScriptInstance(ScriptRef instance) { script.SetInstance(std::move(instance)); }
    const ScriptRef& GetScriptInstance() const { return script.GetInstance(); }
    void StopCallingActivate() { script.Drop(ScriptMethods::ACTIVATE); }

    UpdateStatus Update(double deadline) override;
    void Reset() override;
    bool IsDormant() const override;
    bool CallExternalFunction(const std::string& function, const ScriptRef& argument) override;

private:
    void SetActive() override;
    void SetInactive() override;
    void GotFocus() override;
    void LostFocus() override;
    void Fields(Record& record) override;

    ScriptMethods script;
    UpdateStatus lastStatus = US_DONE;
    float nextUpdateTime = 0; // game time
};
