/*
 * Passes the events of a leaf's life on to its script object and paces the script's Update by game
 * time. While `nextUpdateTime` lies ahead, Update repeats `lastStatus` without calling the
 * script's Update. Both values are recorded with the script, so a loaded leaf resumes its pause.
 */
#include "ai/PlainAI.h"

#include "framework/GameClock.h"
#include "framework/objects/Record.h"

void PlainAI::SetScriptModule(const char* className)
{
    if (!className)
        return;
    const AICallScope call;
    const std::string module = std::string("AI.PlainAI.") + className;
    script.SetInstance(PyEmbed_CallFunction<ScriptRef>(module, className, CreateScriptObject()));
}

PlainAI::UpdateStatus PlainAI::Update(double)
{
    const AILogScope log("PlainAI(%s)::Update", GetLogName());
    if (gameClock.gameTime >= nextUpdateTime) {
        static const ScriptName update("Update");
        lastStatus = PyEmbed_CallMethod<UpdateStatus>(script.GetInstance().Get(), update).value_or(US_DONE);
        // A finished leaf sets no new time, so another Update calls the script again at once. If
        // the script gives no time, the next step is due immediately.
        if (lastStatus != US_DONE)
            nextUpdateTime = script.AskNextUpdateTime().value_or(gameClock.gameTime);
    }
    script.LogStatusInfo();
    return lastStatus;
}

void PlainAI::Reset()
{
    script.Call(ScriptMethods::RESET);
    nextUpdateTime = 0;
}

bool PlainAI::IsDormant() const
{
    const AILogScope log("PlainAI(%s)::IsDormant, (false)", GetLogName());
    // A sleeping script shows only in the US_DORMANT that Update returns, so a parent has to run
    // the leaf to find out.
    return false;
}

bool PlainAI::CallExternalFunction(const std::string& function, const ScriptRef& argument)
{
    const OptionalText method = FindExternalMethod(function);
    // An unregistered function gives false here, whereas PreprocessingAI reports true for it.
    return method && PyEmbed_CallMethod(script.GetInstance().Get(), *method, argument);
}

void PlainAI::SetActive()
{
    const AILogScope log("PlainAI(%s)::SetActive", GetLogName());
    ArtificialIntelligence::SetActive();
    script.Call(ScriptMethods::ACTIVATE);
}

void PlainAI::SetInactive()
{
    const AILogScope log("PlainAI(%s)::SetInactive", GetLogName());
    ArtificialIntelligence::SetInactive();
    script.Call(ScriptMethods::DEACTIVATE);
}

void PlainAI::GotFocus()
{
    const AILogScope log("PlainAI(%s)::GotFocus", GetLogName());
    ArtificialIntelligence::GotFocus();
    // Set before the script is told, so the step is due whatever its GotFocus does.
    nextUpdateTime = gameClock.gameTime;
    script.Call(ScriptMethods::GOT_FOCUS);
}

void PlainAI::LostFocus()
{
    const AILogScope log("PlainAI(%s)::LostFocus", GetLogName());
    ArtificialIntelligence::LostFocus();
    script.Call(ScriptMethods::LOST_FOCUS);
}

void PlainAI::Fields(Record& record)
{
    ArtificialIntelligence::Fields(record);
    script.Fields(record);
    record.Values(lastStatus, nextUpdateTime);
}
