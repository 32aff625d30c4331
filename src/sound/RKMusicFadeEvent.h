#pragma once

#include "framework/events/RKEvent.h"
#include "framework/texts/OptionalText.h"

// Starts the fade-in or fade-out of a piece of music. Never sent to other machines.
class RKMusicFadeEvent : public RKEvent {
    RK_CLASS(RKMusicFadeEvent, RKEvent, CT_MUSIC_FADE_EVENT, Creatable{})
    using RKEvent::RKEvent;

    static constexpr float PRESENT_VOLUME = -1;

    struct Fade {
        OptionalText piece;
        float startVolume = PRESENT_VOLUME, targetVolume = 0; // fractions of the music volume
        float duration = 0;                                   // seconds
        float startPosition = 0;                              // seconds, for a piece that does not play yet
        bool isLooping = false;
    };
    const Fade& GetValue() const { return fade; }
    void SetValue(Fade newFade) { fade = std::move(newFade); }

    void Fields(Record& record) override;

private:
    Fade fade;
};
