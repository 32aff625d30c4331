#include "sound/RKSoundManager.h"
#include "framework/objects/Record.h"

#include <algorithm>

void RKSoundManager::Fields(Record& record)
{
    RKEventHandlerObject::Fields(record);
    if (record.IsLoading())
        return LoadSounds(record);
    if (record.IsSaving())
        return SaveSounds(record);
    for (auto& [name, sound] : sounds)
        sound->SavedFields(record);
    for (const Slot& slot : slots)
        if (slot.sound)
            slot.sound->SavedFields(record);
}

// First the sounds, then who plays, each behind a flag that says there is one more.
void RKSoundManager::SaveSounds(Record& record)
{
    for (auto& [name, sound] : sounds) {
        record.Flag(true);
        record.Text(sound->name);
        record.Text(sound->fileName);
        std::int32_t flags = (sound->is3D ? RKSound::LS_3D : 0) | (sound->isStreamed ? RKSound::LS_STREAMED : 0) |
                             (sound->isLoaded ? 0 : RKSound::LS_DELAY_LOADING);
        record.Values(flags);
        sound->SavedFields(record);
    }
    record.Flag(false);

    std::int32_t count = GetMaxSoundsAtOnce();
    record.Values(count, sfxAdjustment, sfxAdjustmentMinimum);
    for (const Slot& slot : slots)
        if (slot.sound) {
            record.Flag(true);
            record.Text(slot.sound->name);
            slot.sound->SavedFields(record);
        }
    record.Flag(false);
    record.Values(areAllPaused);
}

// A damaged game leaves the sounds that there were: the menu has its own.
void RKSoundManager::LoadSounds(Record& record)
{
    StopAllSounds();
    stopped.clear();
    replaced.clear();
    HashMap<std::string, NiPointer<RKSound>> before = std::exchange(sounds, {});
    ReadSounds(record);
    if (!record.IsOk())
        sounds = std::move(before);
}

void RKSoundManager::ReadSounds(Record& record)
{
    constexpr std::int32_t most_slots = 255; // sources of the device
    while (record.Flag(false) && record.IsOk()) {
        std::string name, file;
        record.Text(name);
        record.Text(file);
        std::int32_t flags = 0;
        record.Values(flags);
        (new RKSound(file.c_str(), name.c_str(), flags))->SavedFields(record);
    }

    std::int32_t count = 0;
    record.Values(count, sfxAdjustment, sfxAdjustmentMinimum);
    if (count < 0 || count > most_slots)
        return record.Fail();
    SetMaxSoundsAtOnce(count);
    std::size_t used = 0;
    while (record.Flag(false) && record.IsOk()) {
        std::string name;
        record.Text(name);
        const NiPointer<RKSound>* original = sounds.Find(name);
        if (!original || used == slots.size())
            return record.Fail();
        (*original)->Load();
        slots[used].sound = new RKSound(**original);
        slots[used++].sound->SavedFields(record);
    }
    record.Values(areAllPaused);
}

void RKSoundManager::RebuildPlayingSlots() { PutIntoSlots(std::exchange(slots, std::vector<Slot>(slots.size()))); }

// Each copy goes into the slot of its own ID and on from where it was. New IDs begin above all of these.
void RKSoundManager::PutIntoSlots(const std::vector<Slot>& playing)
{
    std::uint32_t last = idBase;
    for (const Slot& old : playing) {
        RKSound* sound = old.sound;
        const int place = sound ? SlotOf(sound->playingID) : NO_SLOT;
        if (place == NO_SLOT)
            continue;
        last = std::max(last, static_cast<std::uint32_t>(sound->playingID));
        Slot& slot = slots[static_cast<std::size_t>(place)];
        if (const NiPointer<RKSound> other = slot.sound)
            other->Stop();
        slot.sound = sound;
        if (!sound->source) {
            const NiPointer<RKSound>* original = sounds.Find(sound->name);
            sound->clip = original ? (*original)->clip : nullptr;
            sound->Load();
        }
        if (!sound->isPaused)
            sound->StartPlaying(false);
    }
    if (const auto count = static_cast<std::uint32_t>(slots.size()))
        idBase = (last + count - 1) / count * count;
}

// Without end events, because their receivers are gone.
void RKSoundManager::ForgetPlayingSlots()
{
    for (Slot& slot : slots)
        if (slot.sound) {
            slot.sound->endEvent = {};
            slot.sound->settings.isSingleShot = false;
        }
    StopAllSounds();
    stopped.clear();
}
