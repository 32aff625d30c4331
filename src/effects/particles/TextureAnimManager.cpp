/*
 * Stores sprite sheets by file name, each with a texture and tracks of frames, and picks the frame
 * for a given point of a particle's life.
 */
#include "effects/particles/TextureAnimManager.h"

#include "models/ImageManagerClass.h"

#include <algorithm>

// Lives on the heap behind a reference, so no destructor runs for it at program exit.
TextureAnimManager& g_kTextureAnimManager = *new TextureAnimManager;

TextureAnimTrack::TextureAnimTrack(int frameCount)
    : frames(static_cast<std::size_t>(std::clamp(frameCount, 0, 65536)), TextureFrame{{}, {}})
{}

bool TextureAnimTrack::SetFrame(int index, float u1, float v1, float u2, float v2)
{
    if (index < 0 || index >= std::ssize(frames))
        return false;
    frames[static_cast<std::size_t>(index)] = {{u1, v1}, {u2, v2}};
    return true;
}

const TextureFrame& TextureAnimTrack::GetFrameAt(float fraction) const
{
    // Clamps to 0 through 1; NaN fails the comparison and becomes 0.
    const float within = fraction > 0 ? std::min(fraction, 1.0f) : 0;
    // Needs at least one frame. With 5 frames, 0.5 picks index 2, and the last frame appears only
    // at exactly 1.
    return frames[static_cast<std::size_t>(static_cast<float>(frames.size() - 1) * within)];
}

TextureAnimContainer::TextureAnimContainer(const char* fileName) : texture(g_kImageManager.GetImage(fileName)) {}

std::vector<NiPointer<TextureAnimTrack>> TextureAnimContainer::GetPlayableTracks() const
{
    std::vector<NiPointer<TextureAnimTrack>> playable = tracks;
    std::erase_if(playable, [this](const TextureAnimTrack* track) { return !texture || track->IsEmpty(); });
    return playable;
}

TextureAnimContainer* TextureAnimManager::AddContainer(const char* fileName)
{
    if (!fileName)
        return nullptr;
    // Adding the same name again replaces the earlier container.
    return containers[fileName] = new TextureAnimContainer(fileName);
}

TextureAnimContainer* TextureAnimManager::Find(const char* fileName) const
{
    const auto found = fileName ? containers.find(fileName) : containers.end();
    return found == containers.end() ? nullptr : found->second.Get();
}
