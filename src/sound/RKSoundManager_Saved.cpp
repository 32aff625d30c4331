/*
 * Saves and restores the table of sounds and the copies that are playing. Each sound is written as
 * name, file name and flags, enough for a load to create it, and then its own fields; a load reads
 * them in the same order. Loading packs the copies into the first slots and starts none of them.
 * RebuildPlayingSlots then moves each copy to the slot that its ID belongs to and starts it, while
 * ForgetPlayingSlots drops them all.
 */
#include "sound/RKSoundManager.h"
#include "framework/objects/Record.h"
#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"

#include <algorithm>
#include <ranges>

void RKSoundManager::Fields(Record& record)
{
    RKEventHandlerObject::Fields(record);
    if (record.IsLoading())
        return LoadSounds(record);
    if (record.IsSaving())
        return SaveSounds(record);
    // A record that neither loads nor saves sees just the fields of sounds and copies, without
    // sources, flags or counts.
    for (auto& [name, sound] : sounds)
        sound->SavedFields(record);
    for (const Slot& slot : slots)
        if (slot.sound)
            slot.sound->SavedFields(record);
}

namespace {

// What a sound is created from.
struct SoundSource {
    std::string name, fileName;
    std::int32_t flags = 0;

    void Fields(Record& record)
    {
        record.Text(name);
        record.Text(fileName);
        record.Values(flags);
    }
};

} // namespace

void RKSoundManager::SaveSound(Record& record, RKSound& sound)
{
    // The flags are derived from the present state, so a sound that is not loaded now is created
    // with delayed loading later.
    const std::int32_t flags = (sound.is3D ? RKSound::LS_3D : 0) | (sound.isStreamed ? RKSound::LS_STREAMED : 0) |
                               (sound.isLoaded ? 0 : RKSound::LS_DELAY_LOADING);
    SoundSource{sound.name, sound.fileName, flags}.Fields(record);
    sound.SavedFields(record);
}

// First the sounds, then who plays, each behind a flag that says there is one more.
void RKSoundManager::SaveSounds(Record& record)
{
    for (auto& [name, sound] : sounds) {
        DebugOutput(Format("Saving sound %s (filename %s)\n", name.c_str(), sound->fileName.c_str()));
        record.Flag(true);
        SaveSound(record, *sound);
    }
    record.Flag(false);

    std::int32_t count = GetMaxSoundsAtOnce();
    record.Values(count, sfxAdjustment, sfxAdjustmentMinimum);
    for (const Slot& slot : slots)
        if (slot.sound) {
            record.Flag(true);
            SaveSound(record, *slot.sound);
        }
    record.Flag(false);
    record.Values(areAllPaused);
}

void RKSoundManager::LoadSounds(Record& record)
{
    StopAllSounds();
    stopped.clear();
    replaced.clear();
    sounds.Clear();
    std::vector<NiPointer<RKSound>> inOrder;
    while (record.Flag(false) && record.IsOk()) {
        SoundSource source;
        source.Fields(record);
        inOrder.emplace_back(new RKSound(RKSound::Unlisted(), source.fileName, source.name, source.flags));
        inOrder.back()->SavedFields(record);
        DebugOutput(Format("Loading sound %s (filename %s)\n", source.name.c_str(), source.fileName.c_str()));
    }
    // If the table gave C, B, A when saved, entering A, B, C makes it give C, B, A again.
    for (RKSound* sound : inOrder | std::views::reverse) // the newest entry of the table is its first
        EnterSound(*sound);

    std::int32_t count = 0;
    record.Values(count, sfxAdjustment, sfxAdjustmentMinimum);
    // Checked here because SetMaxSoundsAtOnce would clamp a damaged count and reading would go on.
    if (count < 0 || count > MOST_SLOTS)
        return record.Fail();
    SetMaxSoundsAtOnce(count);
    for (std::size_t used = 0; record.Flag(false) && record.IsOk(); ++used) {
        if (used == slots.size())
            return record.Fail();
        // Copies are packed from slot 0 on, so until PutIntoSlots has run, GetPlayingSound may not
        // find them by their IDs.
        slots[used].sound = LoadPlayingCopy(record);
    }
    record.Values(areAllPaused);
}

// A copy may outlive the sound that it was made from, and the name may belong to another file by now.
NiPointer<RKSound> RKSoundManager::LoadPlayingCopy(Record& record)
{
    SoundSource source;
    source.Fields(record);
    NiPointer<RKSound> original = FindOriginal(source.name, source.fileName);
    if (!original)
        original = new RKSound(RKSound::Unlisted(), source.fileName, source.name, source.flags);
    original->Load();
    const NiPointer<RKSound> copy = new RKSound(*original);
    copy->SavedFields(record);
    return copy;
}

RKSound* RKSoundManager::FindOriginal(const std::string& name, const std::string& fileName)
{
    const NiPointer<RKSound>* sound = sounds.Find(name);
    return sound && (*sound)->fileName == fileName ? sound->Get() : nullptr;
}

// The new slots get the old size before the exchange. The old ones live until the call ends and
// keep their copies alive meanwhile.
void RKSoundManager::RebuildPlayingSlots() { PutIntoSlots(std::exchange(slots, std::vector<Slot>(slots.size()))); }

// Each copy goes into the slot of its own ID and on from where it was. New IDs begin above all of these.
void RKSoundManager::PutIntoSlots(const std::vector<Slot>& playing)
{
    // Starting from idBase keeps the base from falling below its present value when the copies
    // have lower IDs.
    std::uint32_t last = idBase;
    for (const Slot& old : playing) {
        RKSound* sound = old.sound;
        const int index = sound ? SlotOf(sound->playingID) : NO_SLOT;
        if (index == NO_SLOT)
            continue;
        last = std::max(last, static_cast<std::uint32_t>(sound->playingID));
        Slot& slot = slots[static_cast<std::size_t>(index)];
        // Two loaded copies can claim one slot; the later one wins. The local pointer holds the
        // other while it stops.
        if (const NiPointer<RKSound> other = slot.sound)
            other->Stop();
        slot.sound = sound;
        if (!sound->source) {
            const RKSound* original = FindOriginal(sound->name, sound->fileName);
            sound->clip = original ? original->clip : nullptr;
            sound->Load();
        }
        if (!sound->isPaused)
            sound->StartPlaying(false);
    }
    // Rounds up to a multiple of the slot count, which SlotOf relies on. With 8 slots and 13 as
    // the highest ID, (13 + 7) / 8 * 8 gives 16, so new IDs start at 17. Without slots there is
    // nothing to divide by.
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
    for (Slot& slot : slots) // those that a failed load has read and never started
        slot.sound = nullptr;
}
