/*
 * Plays a phoneme by handing its parts to the generator. A single part is applied directly while
 * this action runs its time; several become a sequence of one-part actions, and its end completes
 * this one.
 */
#include "framework/faces/RKPhonemeAction.h"

#include "framework/EventTypes.h"
#include "framework/actions/RKSequence.h"
#include "framework/objects/Record.h"

RKPhonemeAction::RKPhonemeAction(RKPhonemeGenerator* generator_, const RKPhoneme& phoneme_, float duration_)
    : generator(generator_), phoneme(phoneme_.Clone())
{
    duration = duration_ == AS_LONG_AS_ITS_PARTS ? phoneme.duration : duration_;
}

void RKPhonemeAction::Play()
{
    const auto& parts = phoneme.GetParts();
    if (generator && parts.size() > 1) {
        PlayParts();
        return;
    }
    if (generator && parts.size() == 1)
        generator->Apply(parts[0].target, parts[0].value.c_str(), phoneme.duration);
    // With no parts or no time there is nothing to wait for, so it completes at once.
    if (!parts.empty() && duration > 0)
        RKTimedAction::Play();
    else
        Completed();
}

// Plays the parts as a sequence, whose end completes this action.
void RKPhonemeAction::PlayParts()
{
    const float scale = phoneme.duration < duration ? phoneme.duration / duration : 1;
    auto* together = new RKSequence;
    for (const RKPhoneme::Part& part : phoneme.GetParts()) {
        // Added without its start, because the sequence already delays it; its duration is
        // therefore 0.
        RKPhoneme alone;
        alone.AddPart(part.target.c_str(), part.value.c_str());
        together->AddAction(new RKPhonemeAction(generator, alone), nullptr, scale * part.start);
    }
    together->AddCompletedEvent(NewCommand(ET_ACTION_COMPLETED));
    together->Play();
}

void RKPhonemeAction::Fields(Record& record)
{
    RKTimedAction::Fields(record);
    record.Identity(generator);
    phoneme.Fields(record);
    // Keeps a fixed place at the end of the record; dropping it would change the layout.
    std::int32_t end = 1234;
    record.Values(end);
}
