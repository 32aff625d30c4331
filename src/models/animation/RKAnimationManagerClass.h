#pragma once

#include "framework/actions/AnimationTable.h"
#include "framework/containers/SortedArray.h"
#include "models/animation/RKAnimation.h"

class NiNode;
class RKAnimBlender;
class RKFileStream;

// All loaded animations, by name. One can be freed while models play it: they keep their keys.
//
// With a name that is not loaded, every operation returns false or 0 and changes nothing.
class RKAnimationManagerClass : public AnimationTable {
public:
    static constexpr NiRTTI ms_RTTI{"RKAnimationManagerClass"};

    // From a file, or from a model in memory. False when the name is taken: free it first.
    bool LoadAnimation(const char* fileName, const char* name);
    bool MapDefaultAnimation(NiNode* node, const char* name);
    void FreeAnimation(const char* name);
    void ClearAnimations() { animations.DeleteAll(); }

    const RKAnimation* Find(const char* name) const;
    bool IsLoaded(const char* name) const { return Find(name); }
    float GetAnimationLength(const char* name) const; // seconds
    RootMotion GetRootMotionKind(const char* name) const;
    std::optional<float> GetLength(const char* name) const override;

    // On the tree of a blender. Callers mostly ask an RKAnimNode instead.
    bool UseAnimation(RKAnimBlender& blender, const char* name, bool exclusive, float time, float keyTime) const;
    bool BlendAnimation(RKAnimBlender& blender, float time, float seconds, bool loop, bool exclusive, bool useDefault,
                        const char* name) const;
    bool UseDefault(RKAnimBlender& blender, const char* name) const;             // the rest pose
    bool PositionUsingAnimation(RKAnimBlender& blender, const char* name) const; // the first frame

    // What was loaded from which file. An animation of a model in memory does not come back.
    bool SaveToStream(RKFileStream& stream) const;
    bool LoadFromStream(RKFileStream& stream);

private:
    SortedArray<RKAnimation, &RKAnimation::GetName> animations;
};

extern RKAnimationManagerClass& g_kAnimationManager;
