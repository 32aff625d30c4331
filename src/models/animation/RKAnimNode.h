#pragma once

#include "framework/actions/AnimatedNode.h"
#include "models/animation/RKAnimBlender.h"
#include <memory>
#include <string>

// The top node of an animated model: crew members, parts of the bridge, moving cameras. Every loaded model has one. It
// plays the animation manager's animations on its descendants, each through its own blender: one exclusive animation,
// and gestures layered over it that take the nodes they move.
//
// Root motion: a character has a root ("Bip01") that animations move as a whole. When one animation follows another,
// the distance covered is carried over: into the root's parent if the new one travels by itself, else into the root. So
// a character never jumps back to where it started.
//
// Nothing brings a limb back after a gesture; gestures end in the pose in which the body rests.
class RKAnimNode : public AnimatedNode {
    NI_CLASS(RKAnimNode, AnimatedNode)

    // These return whether the animation is loaded; if not, nothing changes.
    bool UseAnimation(const char* animation, bool isExclusive, float start, const End& end) override;
    bool SetExclusiveAnimation(const char* animation, float start, bool isLooping, const End& end) override;
    bool SetNonExclusiveAnimation(const char* animation, float start, bool isLooping, const End& end) override;
    bool SetExclusiveAnimationUseDefault(const char* animation, float start, bool isLooping, const End& end) override;
    // Takes the pose of the first frame, at the position where the model was put.
    void UseAnimationPosition(const char* animation) override;

    // Their end callbacks stay pending until another animation takes over or the node dies.
    void StopNonExclusiveAnimation(const char* animation); // the first one of that name
    void StopAnimation(const char* animation);             // all of them
    void Stop();
    bool IsAnimate() const;

    void SetBlendTime(float seconds) override { blendTime = seconds; }
    float GetBlendTime() const { return blendTime; }

    // The part that animations move as a whole, found by name; null when there is none, or when the name is no node's.
    void SetRootNode(const char* wanted);
    NiNode* GetRootNode() { return isOwnRoot ? this : root.Get(); }
    NiNode* FindNode(const char* wanted); // a node of that name here or below
    void Copy(const RKAnimNode& other);   // the other's rest, and a root of the same name

    // How the model manager has read the model that this is, or is a clone of. Null for a model made in memory.
    struct Source {
        std::string fileName, rootNodeName, texturePath;
    };
    std::shared_ptr<const Source> source;

    void ResetLighting();     // plain white material, vertex colours ignored, for all below
    void StripKeyframeData(); // keys come from the animation manager alone; visibility keys stay

    NiPointer<NiObject> CreateClone(NiCloneMap& copies) const override;
    void PostClone(const NiCloneMap& copies) override;

protected:
    void CopyMembers(const RKAnimNode& original, NiCloneMap& copies);

private:
    struct Place {
        NiMatrix3 rotation = NiMatrix3::Identity();
        NiPoint3 translation;
    };
    static Place PlaceOf(const NiAVObject& object) { return {object.GetRotation(), object.GetTranslation()}; }
    static void Put(NiAVObject& object, const Place& place);

    NiPointer<RKAnimBlender> GetFreeBlender(bool exclusive);
    bool Begin(RKAnimBlender& blender, const char* animation, float start, const End& end);
    void Interrupt(RKAnimBlender& blender);
    void CallInterrupted(const End& started);
    void SetRoot(NiNode* node);
    void FoldRootIntoParent();
    void FoldParentIntoRoot();

    NiPointer<NiNode> root; // never this node itself, which would keep itself alive
    bool isOwnRoot = false;
    Place rootRest, parentRest; // where both stood when the root was chosen
    float blendTime = RKAnimBlender::DEFAULT_BLEND_TIME;
    std::vector<End> interrupted; // end callbacks to make once the new animation has started
};
