#pragma once

#include "engine/images/NiImage.h"
#include "engine/math/NiPoint2.h"

#include <map>
#include <vector>

// A rectangle of a texture. The first corner is drawn at the lower left, so it usually has the greater v.
struct TextureFrame {
    NiPoint2 lowerLeft{0, 1}, upperRight{1, 0};
};

// One animation on a sprite sheet.
class TextureAnimTrack : public NiObject {
    NI_CLASS(TextureAnimTrack, NiObject)

    explicit TextureAnimTrack(int frameCount);

    bool SetFrame(int index, float u1, float v1, float u2, float v2); // false when there is no such frame
    // The frame at this fraction of the animation; the last one shows only at 1. The track must have frames.
    const TextureFrame& GetFrameAt(float fraction) const;
    bool IsEmpty() const { return frames.empty(); }

private:
    std::vector<TextureFrame> frames;
};

// A sprite sheet and the animations on it.
class TextureAnimContainer : public NiObject {
    NI_CLASS(TextureAnimContainer, NiObject)

    explicit TextureAnimContainer(const char* fileName);

    TextureAnimTrack* AddTextureTrack(int frameCount) { return tracks.emplace_back(new TextureAnimTrack(frameCount)); }
    std::vector<NiPointer<TextureAnimTrack>> GetPlayableTracks() const; // those with frames; none without a texture
    NiImage* GetTexture() const { return texture; }                     // null when the file is missing

private:
    const NiPointer<NiImage> texture;
    std::vector<NiPointer<TextureAnimTrack>> tracks;
};

// The sprite sheets, by the exact name of their file. Scripts describe each one once. They are not saved, and stay
// until the program ends.
class TextureAnimManager {
public:
    static constexpr NiRTTI ms_RTTI{"TextureAnimManager"};

    TextureAnimContainer* AddContainer(const char* fileName); // replaces one of that name; running effects keep theirs
    TextureAnimContainer* Find(const char* fileName) const;
    void DeleteAll() { containers.clear(); }

private:
    std::map<std::string, NiPointer<TextureAnimContainer>, std::less<>> containers;
};

extern TextureAnimManager& g_kTextureAnimManager;
