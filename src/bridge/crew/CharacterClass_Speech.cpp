/*
 * Lets a character say lines and blink. SayLine strings an optional turn, the line and an optional
 * turn back into one sequence and plays it, while AddSoundToQueue and the questions about speaking
 * go to speakingQueue, which must exist. Blinking uses either the stages of the face or an
 * animation of the model.
 */
#include "bridge/crew/CharacterClass.h"

#include "bridge/crew/CharacterAction.h"
#include "bridge/crew/CharacterSpeakingQueue.h"
#include "framework/actions/RKAnimAction.h"
#include "framework/actions/RKSequence.h"
#include "models/animation/RKAnimationManagerClass.h"
#include "platform/Random.h"

bool CharacterClass::SpeakLine(RKLocalizationDatabase* texts, const char* line, std::int32_t priority,
                               std::int32_t subPriority, RKEvent* done)
{
    return SayLine(texts, line, nullptr, false, priority, subPriority, false, done);
}

bool CharacterClass::SayLine(RKLocalizationDatabase* texts, const char* line, const char* turnTo, bool turnBack,
                             std::int32_t priority, std::int32_t subPriority, bool waitForTurn, RKEvent* done)
{
    // Without a line the done event is not attached to anything, so a caller must check the result
    // before waiting for it.
    if (!line)
        return false;
    ClearExtraAnimations();
    auto* speech = new RKSequence;
    if (turnTo)
        speech->AppendAction(new CharacterAction(this, waitForTurn ? AT_TURN : AT_TURN_NOW, turnTo));
    speech->AppendAction(new CharacterAction(this, AT_SPEAK_LINE, line, nullptr, 0, texts, priority, subPriority));
    if (turnBack)
        speech->AppendAction(new CharacterAction(this, AT_TURN_BACK_NOW));
    // It is attached before Play, so that even a sequence that ends at once reports its end.
    speech->AddCompletedEvent(done);
    speech->Play();
    return true;
}

void CharacterClass::AddSoundToQueue(RKAction* line, std::int32_t priority, std::int32_t subPriority)
{
    if (line)
        speakingQueue->AddLine(*line, priority, subPriority);
}

bool CharacterClass::IsSpeaking() const { return speakingQueue->IsSpeaking(); }
bool CharacterClass::IsReadyToSpeak() const { return speakingQueue->IsReadyToSpeak(); }
bool CharacterClass::IsSomeoneSpeaking() { return CharacterSpeakingQueue::IsAnySpeaking(); }
float CharacterClass::GetLastTalkTime() const { return speakingQueue->GetLastStartTime(); }

float CharacterClass::GetVolumeForLineType(std::int32_t priority)
{
    // Volumes are kept by rank, so priorities of the same rank share one and setting it for one
    // sets it for the others.
    return lineVolumes[CharacterSpeakingQueue::RankOf(priority)];
}

void CharacterClass::SetVolumeForLineType(std::int32_t priority, float volume)
{
    lineVolumes[CharacterSpeakingQueue::RankOf(priority)] = volume;
}

void CharacterClass::Blink()
{
    if (!(blinkChance > 0))
        return;
    // The next wait lies between 1.5 and 4.999: a draw of 2000, for example, gives 3.5.
    blinkTimer = 1.5f + static_cast<float>(Random::Below(3500)) / 1000;
    if (blinkStages != BLINK_BY_ANIMATION)
        return face.Blink(blinkStages);

    // A character's own animation is named after its location, so different places do not share a
    // name. The standard blink has one name for everybody.
    const std::string name = blinkAnimation ? location.value_or("") + "_blink" : "__blink";
    g_kAnimationManager.LoadAnimation(blinkAnimation.value_or("data/animations/blink.NIF").c_str(), name.c_str());
    if (GetAnimNode())
        (new RKAnimAction(GetAnimNode(), name.c_str(), /*isExclusive=*/false, /*isLooping=*/false))->Play();
}
