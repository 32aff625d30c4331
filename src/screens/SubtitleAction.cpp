/*
 * Play hands the line to the subtitle window and keeps the key it gets back. Skip, Completed and
 * Abort take the line down by that key before the base class does its part.
 */
#include "screens/SubtitleAction.h"

#include "framework/objects/Record.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "screens/SubtitleWindow.h"

SubtitleAction::SubtitleAction(RKUIObject* line_, float factor_) : factor(factor_), line(line_) {}

SubtitleAction::~SubtitleAction()
{
    // Without a key the window has not taken the line over, so it still belongs to the action.
    if (line && !lineKey)
        delete line.Get();
}

SubtitleAction* SubtitleAction::Create(const RKLocalizationDatabase& texts, const char* key, float factor)
{
    return new SubtitleAction(texts.GetString(key ? key : ""), factor);
}

void SubtitleAction::Play()
{
    if (SubtitleWindow* window = SubtitleWindow::Find())
        lineKey = line ? window->AddLineObject(line) : window->AddLine(text);
    // A duration of 4 with factor 1.25 becomes 5 seconds. Without a duration the timed base class
    // is bypassed, both here and in Restart, so no time limit is started.
    if (duration > 0) {
        duration *= factor;
        RKTimedAction::Play();
    } else
        RKAction::Play();
}

void SubtitleAction::Restart(float elapsed)
{
    duration > 0 ? RKTimedAction::Restart(elapsed) : RKAction::Restart(elapsed);
}

void SubtitleAction::TakeDown()
{
    // The key is set to 0 as it is handed over, so a second call removes nothing.
    if (SubtitleWindow* window = SubtitleWindow::Find(); window && lineKey)
        window->RemoveLine(std::exchange(lineKey, 0));
}

void SubtitleAction::Skip()
{
    TakeDown();
    RKTimedAction::Skip();
}

void SubtitleAction::Completed()
{
    TakeDown();
    RKTimedAction::Completed();
}

void SubtitleAction::Abort()
{
    TakeDown();
    RKTimedAction::Abort();
}

void SubtitleAction::Fields(Record& record)
{
    RKTimedAction::Fields(record);
    record.Values(lineKey);
    record.WideText(text);
    record.Values(factor);
    // A line that is shown stands in the window's record.
    record.Ref(line);
    // A line not yet shown is in no window's record, so the object itself is written here.
    if (!record.Flag(line && !lineKey))
        return;
    if (record.IsSaving() && !line->Serialize(record.GetStream()))
        record.Fail();
    if (record.IsLoading() && !RKObject::LoadObject<RKUIObject>(record.GetStream()))
        record.Fail();
}
