/*
 * Draws a random child that is not spent and stays with it from update to update. A child that
 * stops before it has ever been active does not count: it is marked as spent, and another is drawn
 * in the same update. `hasDormantChild` remembers whether any child was passed over as dormant,
 * which decides between US_DORMANT and US_DONE when none is left. Activation and Reset start
 * afresh.
 */
#include "ai/RandomAI.h"

#include "ai/AITreeLog.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/objects/Record.h"

void RandomAI::AddAI(ArtificialIntelligence* child)
{
    const AICallScope call;
    AddChild(child);
    // A new child also brings the spent ones back into the draw, while a chosen child keeps
    // running.
    MakeAllAvailable();
}

RandomAI::UpdateStatus RandomAI::Update(double deadline)
{
    const AILogScope log("RandomAI(%s)::Update, contains %d", GetLogName(), GetChildCount());
    // Each failed try spends one child, so as many tries as there are children suffice.
    for (std::int32_t tries = GetChildCount(); tries > 0; --tries) {
        ArtificialIntelligence* const child = current != NO_CHILD ? GetCurrentChild() : ChooseNext();
        if (!child)
            break;
        const UpdateStatus status = child->Run(deadline);
        if (child != GetCurrentChild()) // a script has removed it or has reset this node
            return US_ACTIVE;
        hasChosenChildRun |= status == US_ACTIVE;
        if (status != US_DONE && status != US_DORMANT)
            return status;
        hasDormantChild |= status == US_DORMANT;
        // A child that has been active settles the node's result. It stays chosen, so the next
        // Update returns to it unless a Reset comes first.
        if (hasChosenChildRun) {
            child->Stop();
            return status;
        }
        // Must come before Choose, which clears `current`.
        GetEntry(current).isSpent = true;
        child->Stop();
        Choose(NO_CHILD);
    }
    return hasDormantChild ? US_DORMANT : US_DONE;
}

void RandomAI::MakeAllAvailable()
{
    for (std::int32_t i = 0; i < GetChildCount(); ++i)
        GetEntry(i).isSpent = false;
    hasDormantChild = false;
}

void RandomAI::Choose(std::int32_t index)
{
    ArtificialIntelligence* const next = GetChild(index);
    if (ArtificialIntelligence* const previous = GetCurrentChild())
        previous->Deactivate();
    // Deactivating the previous child can run a script that changes the list, so the index is
    // looked up afresh. If child 0 has left, a chosen child 2 is now at 1.
    current = IndexOf(next);
    hasChosenChildRun = false;
    if (current == NO_CHILD || !IsActive())
        return;
    next->Activate();
    next->Reset();
}

// Returns null if no child is left that has anything to do.
ArtificialIntelligence* RandomAI::ChooseNext()
{
    std::int32_t available = 0;
    for (std::int32_t i = 0; i < GetChildCount(); ++i)
        available += !GetEntry(i).isSpent;
    while (available > 0) {
        // Draws over the whole list and repeats when it hits a spent child. The loop ends because
        // `available` counts the children that can still be hit.
        const std::int32_t index = g_kSystemWrapper.GetRandomNumber(GetChildCount());
        if (GetEntry(index).isSpent)
            continue;
        if (!GetChild(index)->IsDormant()) {
            Choose(index);
            break;
        }
        // A dormant child is out of the draw until MakeAllAvailable, even if it wakes sooner.
        GetEntry(index).isSpent = true;
        hasDormantChild = true;
        --available;
    }
    return GetCurrentChild();
}

void RandomAI::Reset()
{
    MakeAllAvailable();
    // Only drops the chosen child; the next Update draws a new one.
    Choose(NO_CHILD);
}

bool RandomAI::IsDormant() const
{
    const ArtificialIntelligence* const child = GetCurrentChild();
    // Without a chosen child the node counts as awake, so that a parent updates it and the draw
    // takes place.
    return child && child->IsDormant();
}

void RandomAI::SetActive()
{
    const AILogScope log("RandomAI(%s)::SetActive", GetLogName());
    ContainerAI::SetActive();
    Reset();
}

void RandomAI::SetInactive()
{
    const AILogScope log("RandomAI(%s)::SetInactive", GetLogName());
    ContainerAI::SetInactive();
    // The child stays chosen, but the Reset in SetActive drops it before it could resume.
    if (ArtificialIntelligence* const child = GetCurrentChild())
        child->Deactivate();
}

void RandomAI::GotFocus()
{
    const AILogScope log("RandomAI(%s)::GotFocus", GetLogName());
    ContainerAI::GotFocus();
}

void RandomAI::LostFocus()
{
    const AILogScope log("RandomAI(%s)::LostFocus", GetLogName());
    ContainerAI::LostFocus();
}

void RandomAI::Fields(Record& record)
{
    ContainerAI::Fields(record);
    // Without the first flag, a loaded node would take the end of a running child for a failed try
    // and draw another.
    record.Values(hasChosenChildRun, hasDormantChild);
}
