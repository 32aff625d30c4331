/*
 * Plays the phonemes of one line as game time advances. Play puts the object into the shared list
 * `running`; UpdateAll passes the time step to those in it, and Update works through the entries
 * that are due. The last entry goes to PlayLast, which takes the object off the list and then
 * completes it or hands it to RKTimedAction. SetElapsed keeps the list in step with `elapsed`.
 */
#include "framework/faces/RKPhonemeSequence.h"

#include "framework/objects/Record.h"

#include <utility>

SweptList<RKPhonemeSequence*> RKPhonemeSequence::running;

RKPhonemeSequence::RKPhonemeSequence(RKPhonemeGenerator* generator_) : generator(generator_) {}
// Takes a running object off the list, which would otherwise keep a dangling pointer.
RKPhonemeSequence::~RKPhonemeSequence() { SetElapsed(NOT_RUNNING); }

void RKPhonemeSequence::SetElapsed(float seconds)
{
    // Only a change between running and not running touches the list, so playing again while
    // running resets the time without a second entry.
    const bool wasRunning = std::exchange(elapsed, seconds) != NOT_RUNNING, isRunning = seconds != NOT_RUNNING;
    if (isRunning && !wasRunning)
        running.Add(this);
    if (wasRunning && !isRunning)
        running.Remove([this](const RKPhonemeSequence* other) { return other == this; });
}

void RKPhonemeSequence::AddEntry(std::int32_t key, float start, float length)
{
    entries.push_back({key, start, length});
}

void RKPhonemeSequence::Play()
{
    if (!generator || entries.empty() || !generator->GetEntry(entries.front().key)) {
        Completed();
        return;
    }
    RKAction::Play();
    SetElapsed(0);
}

void RKPhonemeSequence::UpdateAll(float step)
{
    running.ForEach([step](RKPhonemeSequence* sequence) { sequence->Update(step); });
}

void RKPhonemeSequence::Update(float step)
{
    elapsed += step;
    while (!entries.empty() && entries.front().start <= elapsed) {
        if (entries.size() == 1) {
            PlayLast();
            return;
        }
        // With starts 0.2, 0.3 and 0.9, a step to 0.5 skips the first phoneme and shows the
        // second.
        if (entries[1].start > elapsed) // else its time has passed already
            generator->PlayPhonemeByKey(entries.front().key);
        entries.erase(entries.begin());
    }
}

// It is shown as long as it lasts, and the sequence ends with its own duration, if it has one.
void RKPhonemeSequence::PlayLast()
{
    SetElapsed(NOT_RUNNING);
    const Entry last = entries.front();
    if (const RKPhoneme* phoneme = generator->GetEntry(last.key))
        for (const RKPhoneme::Part& part : phoneme->GetParts())
            generator->Apply(part.target, part.value.c_str(), last.length);
    if (duration == 0)
        Completed();
    else
        RKTimedAction::Play();
}

void RKPhonemeSequence::ResumeAfterLoad(float elapsedBefore)
{
    if (!generator)
        Completed();
    else if (HasTimer())
        RKTimedAction::Restart(elapsedBefore);
    else
        RKAction::Restart(elapsedBefore);
}

void RKPhonemeSequence::Fields(Record& record)
{
    RKTimedAction::Fields(record);
    record.Identity(generator);
    // Loaded through SetElapsed, so that a sequence saved while running joins the list again.
    float seconds = elapsed;
    record.Values(seconds);
    if (record.IsLoading())
        SetElapsed(seconds);
    record.List(entries, [&](Entry& entry) { record.Values(entry.key, entry.start, entry.length); }, 12);
}
