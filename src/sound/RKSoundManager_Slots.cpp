/*
 * Hands out the slots in which copies of sounds play, and the IDs by which callers find them. An
 * ID is idBase plus the slot index plus 1, so the slot follows from the ID alone as long as idBase
 * is a multiple of the slot count. AllocatePlayingSlot picks a slot and an ID, AssignPlayingSlot
 * puts the copy there, and ReleasePlayingSlot takes it out.
 */
#include "sound/RKSoundManager.h"

#include <algorithm>

int RKSoundManager::SlotOf(std::int32_t id) const
{
    return id && !slots.empty() ? static_cast<int>((static_cast<std::uint32_t>(id) - 1) % slots.size()) : NO_SLOT;
}

RKSound* RKSoundManager::GetPlayingSound(std::int32_t id)
{
    const int slot = SlotOf(id);
    RKSound* sound = slot == NO_SLOT ? nullptr : slots[static_cast<std::size_t>(slot)].sound.Get();
    // Many IDs share a slot: with 32 slots, both 6 and 38 lead to slot 5. The comparison keeps an
    // old ID from reaching a newer copy.
    return sound && sound->playingID == id ? sound : nullptr;
}

RKSound* RKSoundManager::GetPlayingSoundByName(const char* name)
{
    for (const Slot& slot : slots)
        if (slot.sound && name && slot.sound->name == name)
            return slot.sound;
    return nullptr;
}

bool RKSoundManager::StopPlayingSound(std::int32_t id)
{
    if (RKSound* sound = GetPlayingSound(id))
        sound->Stop();
    return true;
}

// A free slot, best one whose ID is new; else that of the least important copy, when it matters less than this one.
int RKSoundManager::ChooseSlot(float priority) const
{
    int free = NO_SLOT, least = NO_SLOT;
    // Copies with a priority of 1 or more are not below this start value, so they are never
    // displaced.
    float leastPriority = 1;
    for (int i = 0; i < GetMaxSoundsAtOnce(); ++i) {
        const Slot& slot = slots[static_cast<std::size_t>(i)];
        if (!slot.sound || !slot.sound->IsPlayingOrPaused()) {
            if (!slot.isMarked)
                return i;
            free = i;
        }
        if (slot.sound && slot.sound->settings.priority < leastPriority) {
            leastPriority = slot.sound->settings.priority;
            least = i;
        }
    }
    if (free != NO_SLOT)
        return free;
    // An equal priority is not enough: 0.5 displaces a copy with 0.2, but not one with 0.5.
    return priority > leastPriority ? least : NO_SLOT;
}

std::int32_t RKSoundManager::AllocatePlayingSlot(float priority)
{
    const int index = ChooseSlot(priority);
    if (index == NO_SLOT)
        return 0;
    Slot& slot = slots[static_cast<std::size_t>(index)];
    // A marked slot has already given out its ID for this idBase. Moving the base on by one full
    // round makes all IDs new, so all marks go.
    if (slot.isMarked) {
        idBase += static_cast<std::uint32_t>(slots.size());
        for (Slot& other : slots)
            other.isMarked = false;
    }
    if (const NiPointer<RKSound> old = slot.sound)
        old->Stop();
    slot.isMarked = true;
    return static_cast<std::int32_t>(idBase + static_cast<std::uint32_t>(index) + 1);
}

void RKSoundManager::AssignPlayingSlot(RKSound& copy, std::int32_t id)
{
    copy.playingID = id;
    slots[static_cast<std::size_t>(SlotOf(id))].sound = &copy;
}

void RKSoundManager::ReleasePlayingSlot(RKSound& copy)
{
    // A copy that has no slot, or has lost it to another, changes nothing here.
    if (GetPlayingSound(copy.playingID) != &copy)
        return;
    stopped.emplace_back(&copy);
    slots[static_cast<std::size_t>(SlotOf(copy.playingID))].sound = nullptr;
    copy.playingID = 0;
}

void RKSoundManager::SetMaxSoundsAtOnce(std::int32_t count)
{
    // Skips the IDs of the present round, then rounds up for the new count. From base 64 with 32
    // slots to 20 slots: 96, then 100, so the next IDs start at 101 in slot 0.
    idBase += static_cast<std::uint32_t>(slots.size());
    StopAllSounds();
    const auto wanted = static_cast<std::uint32_t>(std::clamp(count, 0, MOST_SLOTS));
    slots = std::vector<Slot>(wanted);
    if (wanted)
        idBase = (idBase + wanted - 1) / wanted * wanted;
}
