/*
 * Each update offers control to the children from the front, until one reports US_ACTIVE or a
 * script changes the list. `current` is the child that has taken over, and `isSpent` excludes a
 * finished child until Reset. TryChild makes the switch: it takes the focus from the previous
 * child, runs the new one and deactivates those behind it.
 */
#include "ai/PriorityListAI.h"

#include "ai/AITreeLog.h"

void PriorityListAI::AddAI(ArtificialIntelligence* child, std::int32_t priority)
{
    const AICallScope call;
    AddChild(child, priority);
}

void PriorityListAI::RemoveAIByPriority(std::int32_t priority)
{
    // Returning at once matters, because a removal shifts the indexes that the loop relies on.
    for (std::int32_t i = 0; i < GetChildCount(); ++i)
        if (GetEntry(i).priority == priority)
            return RemoveAI(GetChild(i));
}

PriorityListAI::UpdateStatus PriorityListAI::Update(double deadline)
{
    const AILogScope log("PriorityListAI(%s)::Update, contains %d", GetLogName(), GetChildCount());
    const std::uint32_t startRevision = GetRevision();
    bool hasDormantChild = false;
    for (std::int32_t i = 0; i < GetChildCount(); ++i) {
        if (GetEntry(i).isSpent)
            continue;
        const UpdateStatus status = TryChild(*GetChild(i), deadline);
        // If a script has changed the list, the next update decides from the start.
        if (status == US_ACTIVE || GetRevision() != startRevision)
            return US_ACTIVE;
        // One dormant child is enough to report US_DORMANT, since it may wake later; US_DONE means
        // that none is waiting.
        hasDormantChild |= status == US_DORMANT;
    }
    return hasDormantChild ? US_DORMANT : US_DONE;
}

// Returns US_INVALID for a child that may not take over.
PriorityListAI::UpdateStatus PriorityListAI::TryChild(ArtificialIntelligence& child, double deadline)
{
    // Comes before the dormancy check, so a child that stays dormant is active too and can watch
    // its conditions.
    child.Activate();
    if (ArtificialIntelligence* const previous = GetCurrentChild(); previous != &child) {
        // If child 2 is running and may not be interrupted, children 0 and 1 are turned away here
        // and the loop reaches child 2, which runs. If it finishes, child 3 gets its chance in the
        // same update, but 0 and 1 wait for the next.
        if (previous && !previous->IsInterruptable())
            return US_INVALID;
        // Only a newcomer is asked; the current child is run and reports dormancy through its
        // status.
        if (child.IsDormant())
            return US_DORMANT;
        if (previous)
            previous->TakeFocus();
        current = IndexOf(&child);
    }
    const UpdateStatus status = child.Run(deadline);
    if (GetCurrentChild() != &child) // it has been removed
        return US_INVALID;
    if (status == US_ACTIVE) {
        DeactivateChildrenFrom(current + 1);
        return status;
    }
    // A dormant child loses its turn but is tried again in the next update.
    GetEntry(current).isSpent = status == US_DONE;
    child.TakeFocus();
    current = NO_CHILD;
    return status;
}

void PriorityListAI::DeactivateChildrenFrom(std::int32_t first)
{
    for (std::int32_t i = first; i < GetChildCount(); ++i)
        if (ArtificialIntelligence* const child = GetChild(i); child->IsActive()) {
            child->Deactivate();
            if (GetChild(i) != child) // it has left the list, and its successor has moved up
                --i;
        }
}

void PriorityListAI::Reset()
{
    for (std::int32_t i = 0; i < GetChildCount(); ++i) {
        ArtificialIntelligence* const child = GetChild(i);
        GetEntry(i).isSpent = false;
        child->Reset();
        // A finished child was left out by SetActive, so it has to be activated here once it is
        // available again.
        if (IsActive() && !IsBehindCurrent(i))
            child->Activate();
    }
}

bool PriorityListAI::IsDormant() const
{
    const AILogScope log("PriorityListAI(%s)::IsDormant (no easy check)", GetLogName());
    // A running child that may not be interrupted keeps the list awake, even if it calls itself
    // dormant.
    if (const ArtificialIntelligence* const child = GetCurrentChild(); IsActive() && child && !child->IsInterruptable())
        return false;
    bool hasChildLeft = false;
    for (std::int32_t i = 0; i < GetChildCount(); ++i) {
        if (GetEntry(i).isSpent)
            continue;
        if (!GetChild(i)->IsDormant())
            return false;
        hasChildLeft = true;
    }
    // An empty or finished list is not dormant, so that a parent runs it and receives US_DONE.
    return hasChildLeft;
}

void PriorityListAI::SetActive()
{
    const AILogScope log("PriorityListAI(%s)::SetActive", GetLogName());
    ContainerAI::SetActive();
    // The conditions are checked again for each child, because activating one can run a script
    // that deactivates the list. With child 1 current, 0 and 1 are activated and 2 is not.
    for (std::int32_t i = 0; IsActive() && i < GetChildCount() && !IsBehindCurrent(i); ++i)
        if (!GetEntry(i).isSpent)
            GetChild(i)->Activate();
}

void PriorityListAI::SetInactive()
{
    const AILogScope log("PriorityListAI(%s)::SetInactive", GetLogName());
    ContainerAI::SetInactive();
    DeactivateChildrenFrom(0);
}

void PriorityListAI::GotFocus()
{
    const AILogScope log("PriorityListAI(%s)::GotFocus", GetLogName());
    ContainerAI::GotFocus();
}

void PriorityListAI::LostFocus()
{
    const AILogScope log("PriorityListAI(%s)::LostFocus", GetLogName());
    ContainerAI::LostFocus();
}
