/*
 * Declares a timed action that ties an image's stay on a face to its own lifetime: playing shows
 * it, destruction hides it.
 */
#pragma once

#include "framework/actions/RKTimedAction.h"
#include "framework/faces/RKPhonemeGenerator.h"
#include "framework/objects/SavedPointer.h"
#include "framework/texts/OptionalText.h"

// Shows an image on a face for a while.
class RKOverlayAction : public RKTimedAction {
    RK_CLASS(RKOverlayAction, RKTimedAction, CT_RK_OVERLAY_ACTION, Creatable{})
    explicit RKOverlayAction(std::int32_t id = 0) : RKTimedAction(id) {}
    RKOverlayAction(RKPhonemeGenerator* generator_, std::string_view target_, const char* image_, float duration_);
    ~RKOverlayAction() override;

    void Play() override;

    void Fields(Record& record) override;

private:
    SavedPointer<RKPhonemeGenerator> generator;
    // Either may be unset; the action then neither shows nor hides an image.
    OptionalText target, image;
};
