#pragma once

#include "framework/objects/ClassTable.h"
#include "platform/audio/CompactDisc.h"

#include <cstdint>
#include <memory>

// CD audio: plays the sound files of the folder that the setting "CD Folder" names. Without a disc its functions return
// false or do nothing.
class RKRedbookClass {
public:
    static constexpr ClassRecord ms_RTTI{{"RKRedbookClass", nullptr}};
    static constexpr std::int32_t MAX_CD_TRACKS = 30;

    bool OpenRedbookCD();
    bool CloseRedbookCD(); // restores the volume; returns whether a disc was open
    std::int32_t GetCDID() const { return disc != nullptr; }

    // To the track's end, from the first track = 1.
    bool PlayRedbookCDTrack(std::int32_t track, std::int32_t minute, std::int32_t second, bool loop);
    bool StopRedbookCDTrack();
    bool IsRedbookCDTrackFinishedPlaying() const { return disc && currentTrack && isFinished; }
    void SetCDDonePlaying() { isFinished = true; }
    std::int32_t GetCDTrackLengthInMilliseconds(std::int32_t track) const; // 0 for one that is not there

    void SetRedbookCDVolume(std::int32_t volume); // 0 to 65535
    // Lasts as long as the fade: the game stands still.
    bool FadeRedbookCDVolume(std::int32_t from, std::int32_t to, std::int32_t milliseconds);

    void UpdateRedbookCD(); // once a frame

private:
    bool HasTrack(std::int32_t track) const;

    std::unique_ptr<CompactDisc> disc;
    std::int32_t volumeBefore = 0;
    std::int32_t currentTrack = 0;
    double endTime = 0; // of the platform's clock, in seconds
    bool isFinished = false, isLooping = false;
};

extern RKRedbookClass g_kRedbook;
