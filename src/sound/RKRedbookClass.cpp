/*
 * Plays the tracks of a disc and works out for itself when one is over. PlayRedbookCDTrack derives
 * an end time from the track's length, and UpdateRedbookCD compares it with the clock, then starts
 * a looping track again or marks the track as finished. A `currentTrack` of 0 means that nothing
 * was started; OpenRedbookCD has to succeed before a track can play.
 */
#include "sound/RKRedbookClass.h"

#include "platform/Clock.h"
#include "platform/files/Settings.h"

#include <algorithm>
#include <cstdlib>

RKRedbookClass g_kRedbook;

bool RKRedbookClass::OpenRedbookCD()
{
    // Closing puts the earlier volume back, so the one noted below is not a volume set for the
    // disc before.
    CloseRedbookCD();
    disc = CompactDisc::Open(GetSetting("CD Folder").value_or(""));
    volumeBefore = CompactDisc::GetVolume();
    return disc != nullptr;
}

bool RKRedbookClass::CloseRedbookCD()
{
    if (!disc)
        return false;
    StopRedbookCDTrack();
    disc.reset();
    isFinished = false;
    CompactDisc::SetVolume(volumeBefore);
    return true;
}

bool RKRedbookClass::HasTrack(std::int32_t track) const
{
    return disc && track >= 1 && track <= std::min(disc->GetTrackCount(), MAX_CD_TRACKS);
}

std::int32_t RKRedbookClass::GetCDTrackLengthInMilliseconds(std::int32_t track) const
{
    if (!HasTrack(track))
        return 0;
    const int frames = disc->GetTrackLength(track);
    // Whole seconds and the rest are converted apart, which keeps the products small. At the CD
    // standard's 75 frames a second, 200 frames give 2000 + 50 * 1000 / 75 = 2666.
    return frames / CompactDisc::FRAMES_A_SECOND * 1000 +
           frames % CompactDisc::FRAMES_A_SECOND * 1000 / CompactDisc::FRAMES_A_SECOND;
}

bool RKRedbookClass::PlayRedbookCDTrack(std::int32_t track, std::int32_t minute, std::int32_t second, bool loop)
{
    if (!HasTrack(track) || !disc->Play(track, static_cast<float>(minute) * 60 + static_cast<float>(second)))
        return false;
    constexpr double grace = 2; // seconds
    currentTrack = track;
    endTime = Clock::Seconds() + GetCDTrackLengthInMilliseconds(track) / 1000.0 + grace;
    isFinished = false;
    isLooping = loop;
    return true;
}

bool RKRedbookClass::StopRedbookCDTrack()
{
    if (!disc || !currentTrack)
        return false;
    disc->Stop();
    currentTrack = 0;
    isFinished = false;
    return true;
}

void RKRedbookClass::SetRedbookCDVolume(std::int32_t volume)
{
    CompactDisc::SetVolume(std::clamp(volume, 0, CompactDisc::FULL_VOLUME));
}

bool RKRedbookClass::FadeRedbookCDVolume(std::int32_t from, std::int32_t to, std::int32_t milliseconds)
{
    constexpr std::int32_t step = 256;
    from = std::clamp(from, 0, CompactDisc::FULL_VOLUME);
    to = std::clamp(to, 0, CompactDisc::FULL_VOLUME);
    if (!disc || from == to)
        return true;
    // The time for one step: from 65535 to 0 in 1000 milliseconds it is 256 / 65535, about 0.0039
    // seconds, for 256 steps. The last step is cut short to end exactly on `to`.
    const double wait = std::max(milliseconds, 0) / 1000.0 * step / std::abs(to - from);
    while (from != to) {
        Clock::Sleep(wait);
        from = from < to ? std::min(from + step, to) : std::max(from - step, to);
        SetRedbookCDVolume(from);
    }
    return true;
}

void RKRedbookClass::UpdateRedbookCD()
{
    if (!currentTrack || isFinished || Clock::Seconds() <= endTime)
        return;
    if (isLooping)
        PlayRedbookCDTrack(currentTrack, 0, 0, true);
    else
        isFinished = true;
}
