/*
 * Turns the controller's key time into an index into a list of images and sets that image on the
 * target texture property. The list and the seconds per image come from `SetImages`, from a stream
 * or from the original of a clone.
 */
#include "engine/animation/NiFlipController.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"
#include "engine/scene/NiProperty.h"

#include <algorithm>

void NiFlipController::SetImages(std::vector<NiPointer<NiImage>> images_, float secondsPerImage_)
{
    images = std::move(images_);
    secondsPerImage = secondsPerImage_;
    // Counts the member, since the parameter has been moved from. Three images of 0.5 seconds give
    // key times 0 to 1.5, so the last one also gets its full time.
    SetKeyTimes({0, static_cast<float>(images.size()) * secondsPerImage});
}

bool NiFlipController::AcceptsTarget(const NiAnimatable& candidate) const
{
    return candidate.IsKindOf(NiTextureProperty::ms_RTTI);
}

void NiFlipController::Update(float time)
{
    // With an empty list `size() - 1` below would wrap around. The negated comparison also turns
    // away NaN.
    if (!IsRunning() || images.empty() || !(secondsPerImage > 0))
        return;
    const float last = static_cast<float>(images.size() - 1);
    // With three images of 0.5 seconds, key time 1.2 gives 2.4 and so index 2; the end, 1.5, gives
    // 3 and is clamped to 2.
    const float index = std::clamp(GetKeyTime(time) / secondsPerImage, 0.0f, last);
    static_cast<NiTextureProperty*>(GetTarget())->SetImage(images[static_cast<std::size_t>(index)]);
}

void NiFlipController::Fields(NiStream& stream)
{
    NiTimeController::Fields(stream);
    stream.List(images, [&](NiPointer<NiImage>& image) { stream.Image(image); });
    stream.Values(secondsPerImage);
}

void NiFlipController::CopyMembers(const NiFlipController& original, NiCloneMap& copies)
{
    NiTimeController::CopyMembers(original, copies);
    // Copies the list but not the images, which both controllers then share.
    images = original.images, secondsPerImage = original.secondsPerImage;
}

NI_CREATE_CLONE(NiFlipController)
