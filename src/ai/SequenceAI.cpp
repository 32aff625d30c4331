/*
 * Steps through the children by keeping one of them selected and moving on when it ends. Update
 * hands over to RunPass, which runs the selected child and calls ContinueAt, which either selects
 * the next child or closes a loop. Calls into a child can change the list or the selection, so the
 * code compares the current child again after such calls before it goes on.
 */
#include "ai/SequenceAI.h"

#include "ai/AITreeLog.h"
#include "framework/objects/Record.h"

void SequenceAI::AddAI(ArtificialIntelligence* child)
{
    const AICallScope call;
    AddChild(child);
}

void SequenceAI::ReleaseChild(ArtificialIntelligence& child)
{
    // Both values are read before the base class takes the child out. Afterwards the old index
    // names the successor, or equals the child count if the last child went, which ContinueAt
    // treats as a completed loop.
    const std::int32_t index = IndexOf(&child);
    const bool wasCurrent = index == current;
    ContainerAI::ReleaseChild(child);
    if (wasCurrent)
        ContinueAt(index);
}

SequenceAI::UpdateStatus SequenceAI::Update(double deadline) { return RunPass(deadline, doubleCheckAllDone); }

SequenceAI::UpdateStatus SequenceAI::RunPass(double deadline, bool doubleCheck)
{
    const AILogScope log("SequenceAI(%s)::Update, contains %d", GetLogName(), GetChildCount());
    const std::uint32_t startRevision = GetRevision();
    bool hasDormantChild = false;
    // With three children and two loops left, three children that end at once use up the steps.
    // The pass then stops with one loop left and the first child selected again.
    for (std::int32_t steps = GetChildCount(); steps > 0 && loopsLeft != 0; --steps) {
        if (current == NO_CHILD)
            Select(0);
        ArtificialIntelligence* const child = GetCurrentChild();
        if (!child)
            break;
        const UpdateStatus status = child->Run(deadline);
        if (child->GetParent() != this) // it has been removed, and its successor is selected already
            continue;
        const bool hasEnded = status == US_DONE || (status == US_DORMANT && skipDormant);
        // A dormant child keeps the sequence waiting here, and active, unless skipDormant counts
        // it as ended. A selection changed during Run also waits for the next update.
        if (!hasEnded || child != GetCurrentChild())
            return US_ACTIVE;
        hasDormantChild |= status == US_DORMANT;
        child->TakeFocus();
        // If TakeFocus led to another selection, advancing from there would skip a child.
        if (child == GetCurrentChild())
            ContinueAt(current + 1);
    }
    if (GetRevision() != startRevision && loopsLeft != 0 && GetChildCount() > 0) // there may be children yet to run
        return US_ACTIVE;
    if (hasDormantChild)
        return US_DORMANT;
    // The second pass gets false, so it cannot start a third.
    if (doubleCheck)
        return RunPass(deadline, false);
    return loopsLeft < 0 && GetChildCount() > 0 ? US_ACTIVE : US_DONE;
}

void SequenceAI::Select(std::int32_t index)
{
    ArtificialIntelligence* const next = GetChild(index);
    if (ArtificialIntelligence* const previous = GetCurrentChild())
        previous->Stop();
    // Stopping the previous child may have changed the list, so the index is looked up afresh.
    // Without a next child this leaves nothing selected.
    current = IndexOf(next);
    if (current == NO_CHILD)
        return;
    next->Reset();
    if (next == GetCurrentChild())
        next->Activate();
}

// Past the last child a loop is complete. After the last loop the current child stays selected.
void SequenceAI::ContinueAt(std::int32_t index)
{
    if (index < GetChildCount())
        return Select(index);
    // An endless count of -1 is not touched and so never reaches 0. A count of 2 drops to 1 and
    // starts over, then drops to 0 and stays put.
    if (loopsLeft > 0)
        --loopsLeft;
    if (loopsLeft != 0)
        Select(0);
}

void SequenceAI::Reset()
{
    loopsLeft = loopCount;
    // No child is started here; the next pass selects the first one.
    Select(NO_CHILD);
}

bool SequenceAI::IsDormant() const
{
    const AILogScope log("SequenceAI(%s)::IsDormant (no easy check)", GetLogName());
    for (std::int32_t i = 0; i < GetChildCount(); ++i)
        if (!GetChild(i)->IsDormant())
            return false;
    // An empty sequence is not dormant, in line with Update, which reports it as done.
    return GetChildCount() > 0;
}

void SequenceAI::SetActive()
{
    const AILogScope log("SequenceAI(%s)::SetActive", GetLogName());
    ContainerAI::SetActive();
    if (ArtificialIntelligence* const child = GetCurrentChild())
        child->Activate();
}

void SequenceAI::SetInactive()
{
    const AILogScope log("SequenceAI(%s)::SetInactive", GetLogName());
    ContainerAI::SetInactive();
    if (ArtificialIntelligence* const child = GetCurrentChild())
        child->Deactivate();
    if (resetIfInterrupted)
        Reset();
}

void SequenceAI::GotFocus()
{
    const AILogScope log("SequenceAI(%s)::GotFocus", GetLogName());
    ContainerAI::GotFocus();
}

void SequenceAI::LostFocus()
{
    const AILogScope log("SequenceAI(%s)::LostFocus", GetLogName());
    ContainerAI::LostFocus();
}

void SequenceAI::Fields(Record& record)
{
    ContainerAI::Fields(record);
    record.Values(loopsLeft, loopCount, resetIfInterrupted, doubleCheckAllDone, skipDormant);
}
