/*
 * Treats each file of a folder that `SoundFile` can read as a track, and streams one track at a
 * time through the disc's single `AudioSource`. The volume and the pointer to the disc in the
 * drive are static, so the volume is kept between discs and `Play` applies it anew.
 */
#include "platform/audio/CompactDisc.h"

#include "platform/audio/SoundFile.h"
#include "platform/files/Folder.h"

#include <algorithm>

static int discVolume = CompactDisc::FULL_VOLUME;
static CompactDisc* discInDrive = nullptr;

std::unique_ptr<CompactDisc> CompactDisc::Open(std::string_view folder)
{
    if (folder.empty())
        return nullptr;
    std::unique_ptr<CompactDisc> disc(new CompactDisc);
    for (const std::string& name : ListFolder(folder).files) {
        const std::string file = std::string(folder) + "/" + name;
        // Multiplied before it is divided, so that parts of a second count: 441000 frames at 44100
        // a second give 441000 * 75 / 44100 = 750.
        if (const auto sound = SoundFile::Open(file))
            disc->tracks.push_back({file, static_cast<int>(sound->GetLength() * FRAMES_A_SECOND / sound->GetRate())});
    }
    if (disc->tracks.empty())
        return nullptr;
    discInDrive = disc.get();
    return disc;
}

CompactDisc::~CompactDisc()
{
    // A disc that was opened later may have taken the drive; that one stays.
    if (discInDrive == this)
        discInDrive = nullptr;
}

int CompactDisc::GetTrackLength(int track) const
{
    return track >= 1 && track <= GetTrackCount() ? tracks[static_cast<std::size_t>(track - 1)].length : 0;
}

bool CompactDisc::Play(int track, float startSeconds)
{
    if (track < 1 || track > GetTrackCount())
        return false;
    if (!source.OpenStream(tracks[static_cast<std::size_t>(track - 1)].file, false))
        return false;
    source.SetTime(startSeconds);
    SetVolume(discVolume);
    return source.Play();
}

void CompactDisc::Stop() { source.Unload(); }

void CompactDisc::SetVolume(int volume)
{
    discVolume = std::clamp(volume, 0, FULL_VOLUME);
    if (discInDrive)
        discInDrive->source.SetGain(static_cast<float>(discVolume) / FULL_VOLUME);
}

int CompactDisc::GetVolume() { return discVolume; }
