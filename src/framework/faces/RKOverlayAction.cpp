/*
 * Shows an image on one target of a generator from `Play` until the action is destroyed. Hiding
 * hangs on the destructor, so whoever keeps the action alive keeps the image up.
 */
#include "framework/faces/RKOverlayAction.h"

#include "framework/objects/Record.h"

RKOverlayAction::RKOverlayAction(RKPhonemeGenerator* generator_, std::string_view target_, const char* image_,
                                 float duration_)
    : generator(generator_), target(target_), image(image_)
{
    duration = duration_;
}

RKOverlayAction::~RKOverlayAction()
{
    if (generator && target && image)
        generator->HideImage(*target, *image);
}

void RKOverlayAction::Play()
{
    // Without one of the three nothing is shown, but the time still runs.
    if (generator && target && image)
        generator->ShowImage(*target, image->c_str());
    RKTimedAction::Play();
}

void RKOverlayAction::Fields(Record& record)
{
    RKTimedAction::Fields(record);
    record.Identity(generator);
    record.TextOrNull(target);
    record.TextOrNull(image);
}
