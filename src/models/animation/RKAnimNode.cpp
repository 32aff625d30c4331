/*
 * Starts and stops animations by name on the tree below this node, and keeps track of where the
 * character stands. Each start checks that the animation is loaded, may shift the character's
 * place between root and parent, takes a blender, sets its switches and ends in Begin. Taking a
 * blender resets it, so switches must be set afterwards. Callbacks of replaced animations are
 * gathered meanwhile and made only when the new animation has started, because they may call back
 * into this node.
 */
#include "models/animation/RKAnimNode.h"

#include "engine/objects/NiCloneMap.h"
#include "models/ModelTree.h"
#include "models/animation/RKAnimationManagerClass.h"

// -- Blenders ---------------------------------------------------------------------------------------------------------

// An exclusive animation takes the first blender, running or not, and stops all others. One blender too many goes when
// it has been idle for a while.
NiPointer<RKAnimBlender> RKAnimNode::GetFreeBlender(bool exclusive)
{
    NiPointer<RKAnimBlender> chosen;
    for (std::size_t i = 0; i < GetControllers().size(); ++i) {
        const NiPointer<RKAnimBlender> blender = NiDynamicCast<RKAnimBlender>(GetControllers()[i].Get());
        if (!blender || (blender->IsPlaying() && !exclusive))
            continue;
        // For an exclusive animation this stops each blender. Otherwise it touches only the chosen
        // one, which is idle and can at most have a callback pending.
        if (!chosen || exclusive)
            Interrupt(*blender);
        if (!chosen)
            chosen = blender;
        else if (blender->IsUnused()) {
            // This removes the blender from the list being walked, so the index steps back to
            // avoid skipping the next one. It cannot fall below 0, as the chosen blender stands
            // earlier in the list.
            blender->SetTarget(nullptr);
            --i;
        }
    }
    if (!chosen) {
        chosen = new RKAnimBlender;
        chosen->SetTarget(this);
    }
    // Clears the callback as well, which is why Interrupt must have saved it before.
    chosen->Reset();
    return chosen;
}

void RKAnimNode::Interrupt(RKAnimBlender& blender)
{
    if (blender.IsPlaying())
        blender.Stop();
    // Queued instead of called, since the list of blenders is still being walked and a callback
    // could change it.
    if (const End end = blender.TakeCallback(); end.call && end.argument)
        interrupted.push_back(end);
}

// The callback of a replaced animation may start another one, or destroy the model.
void RKAnimNode::CallInterrupted(const End& started)
{
    // Keeps the node alive if a callback drops the last outside reference. A node with a count of
    // 0 must not be held, because letting go would bring the count back to 0 and delete it.
    const NiPointer<RKAnimNode> hold = GetRefCount() > 0 ? this : nullptr;
    while (!interrupted.empty()) {
        // Taken out of the list before the call: a callback that starts another animation comes
        // back into this function, which then handles the rest.
        const End end = interrupted.front();
        interrupted.erase(interrupted.begin());
        // A caller that passes the same callback again hears nothing about the replaced animation,
        // only about the end of the new one.
        if (end != started)
            end.call(end.argument);
    }
}

bool RKAnimNode::Begin(RKAnimBlender& blender, const char* animation, float start, const End& end)
{
    blender.SetBlendTime(blendTime);
    blender.SetAnimationName(animation);
    blender.SetCallback(end);
    blender.Start(start);
    // Comes after the start, so that an animation started by a callback replaces this one and not
    // the other way round.
    CallInterrupted(end);
    return true;
}

bool RKAnimNode::UseAnimation(const char* animation, bool isExclusive, float start, const End& end)
{
    // Checked before anything is touched: an unknown name leaves running animations and their
    // callbacks as they are.
    if (!g_kAnimationManager.IsLoaded(animation))
        return false;
    const NiPointer<RKAnimBlender> blender = GetFreeBlender(isExclusive);
    blender->SetBlend(false);
    blender->SetExclusive(isExclusive);
    return Begin(*blender, animation, start, end);
}

bool RKAnimNode::SetExclusiveAnimation(const char* animation, float start, bool isLooping, const End& end)
{
    if (!g_kAnimationManager.IsLoaded(animation))
        return false;
    // Folding must precede the start, because the blend takes the present pose of the root as its
    // first key.
    if (g_kAnimationManager.GetRootMotionKind(animation) == SAT_NORMAL)
        FoldParentIntoRoot();
    else
        FoldRootIntoParent();
    const NiPointer<RKAnimBlender> blender = GetFreeBlender(true);
    blender->SetLoop(isLooping);
    return Begin(*blender, animation, start, end);
}

bool RKAnimNode::SetNonExclusiveAnimation(const char* animation, float start, bool isLooping, const End& end)
{
    if (!g_kAnimationManager.IsLoaded(animation))
        return false;
    // Other kinds of motion leave the place divided between root and parent as it is.
    const RootMotion motion = g_kAnimationManager.GetRootMotionKind(animation);
    if (motion == SAT_SPECIAL)
        FoldRootIntoParent();
    else if (motion == SAT_MOVES_PELVIS)
        FoldParentIntoRoot();
    const NiPointer<RKAnimBlender> blender = GetFreeBlender(false);
    blender->SetExclusive(false);
    blender->SetLoop(isLooping);
    return Begin(*blender, animation, start, end);
}

bool RKAnimNode::SetExclusiveAnimationUseDefault(const char* animation, float start, bool isLooping, const End& end)
{
    if (!g_kAnimationManager.IsLoaded(animation))
        return false;
    const NiPointer<RKAnimBlender> blender = GetFreeBlender(true);
    // Parts whose track is otherwise unused are blended to the rest pose. The root is not folded
    // here.
    blender->SetUseDefault(true);
    blender->SetLoop(isLooping);
    return Begin(*blender, animation, start, end);
}

void RKAnimNode::UseAnimationPosition(const char* animation)
{
    if (!g_kAnimationManager.IsLoaded(animation))
        return;
    const NiPointer<RKAnimBlender> blender = GetFreeBlender(true);
    NiNode* const top = GetRootNode();
    if (top) {
        // Clears the character's present place, so that the pose does not depend on where it
        // stood.
        Put(*top, {});
        if (top->GetParent())
            Put(*top->GetParent(), parentRest);
    }
    g_kAnimationManager.PositionUsingAnimation(*blender, animation);
    Update(0);
    // The pose just taken becomes the new rest of the root, which later folds build on.
    if (top)
        rootRest = PlaceOf(*top);
    // No new callback exists to compare with, so all of the gathered ones are made.
    CallInterrupted({});
}

// Visits playing blenders until the function returns false. The function must not add or remove
// controllers, as the list is being iterated.
template <class Function> static void ForEachBlender(const NiAnimatable& node, const Function& function)
{
    for (const auto& controller : node.GetControllers())
        if (auto* const blender = NiDynamicCast<RKAnimBlender>(controller.Get()); blender && blender->IsPlaying())
            if (!function(*blender))
                return;
}

// Stops the first match only, while StopAnimation goes on to all of them. A null name matches
// nothing. The end callback is not made here; it waits until the blender is taken again or
// destroyed.
void RKAnimNode::StopNonExclusiveAnimation(const char* animation)
{
    ForEachBlender(*this, [animation](RKAnimBlender& blender) {
        const bool isIt = animation && blender.GetAnimationName() == animation;
        if (isIt)
            blender.Stop();
        return !isIt;
    });
}

void RKAnimNode::StopAnimation(const char* animation)
{
    ForEachBlender(*this, [animation](RKAnimBlender& blender) {
        if (animation && blender.GetAnimationName() == animation)
            blender.Stop();
        return true;
    });
}

void RKAnimNode::Stop()
{
    ForEachBlender(*this, [](RKAnimBlender& blender) { return blender.Stop(), true; });
}

bool RKAnimNode::IsAnimate() const
{
    bool runs = false;
    ForEachBlender(*this, [&](RKAnimBlender&) { return runs = true, false; });
    return runs;
}

// -- The root ---------------------------------------------------------------------------------------------------------

void RKAnimNode::Put(NiAVObject& object, const Place& place)
{
    object.SetRotation(place.rotation);
    object.SetTranslation(place.translation);
}

NiNode* RKAnimNode::FindNode(const char* wanted)
{
    return wanted ? NiDynamicCast<NiNode>(GetObjectByName(wanted)) : nullptr;
}

void RKAnimNode::SetRoot(NiNode* node)
{
    // The flag stands for this node itself, so that `root` never has to point back at its own
    // owner.
    isOwnRoot = node == this;
    root = isOwnRoot ? nullptr : node;
    if (!node)
        return;
    // Brings the node to time 0 first, so that the rest places are not read from some later pose.
    node->Update(0);
    rootRest = PlaceOf(*node);
    parentRest = node->GetParent() ? PlaceOf(*node->GetParent()) : Place();
}

void RKAnimNode::SetRootNode(const char* wanted) { SetRoot(FindNode(wanted)); }

void RKAnimNode::Copy(const RKAnimNode& other)
{
    // These last only if no root is found below. Otherwise SetRoot replaces them with the places
    // in this tree.
    rootRest = other.rootRest, parentRest = other.parentRest;
    const NiNode* const otherRoot = other.isOwnRoot ? &other : other.root.Get();
    SetRoot(otherRoot ? FindNode(otherRoot->GetName().c_str()) : nullptr);
}

// Moves the parent to where the character stands, and resets the root to its rest pose.
void RKAnimNode::FoldRootIntoParent()
{
    NiNode* const top = GetRootNode();
    NiNode* const above = top ? top->GetParent() : nullptr;
    if (!above)
        return;
    const Place old = PlaceOf(*above);
    // Parent times root gives the same place as before, since the transposed rest rotation cancels
    // the one that the root gets below. Without rotations, a parent at (10, 0, 0) and a root at
    // (2, 0, 3) put the parent at (12, 0, 3).
    Put(*above, {old.rotation * top->GetRotation() * rootRest.rotation.Transpose(),
                 old.translation + old.rotation * top->GetTranslation()});
    // The translation becomes zero and not that of the rest pose, because the parent now carries
    // all of it.
    Put(*top, {rootRest.rotation, {}});
}

// The reverse: the root takes over the combined place and the parent is cleared. From a parent at
// (12, 0, 3) and a root at zero, the root ends at (12, 0, 3). Repeating it changes nothing.
void RKAnimNode::FoldParentIntoRoot()
{
    NiNode* const top = GetRootNode();
    NiNode* const above = top ? top->GetParent() : nullptr;
    if (!above)
        return;
    const Place old = PlaceOf(*above);
    Put(*top, {old.rotation * top->GetRotation(), old.translation + old.rotation * top->GetTranslation()});
    Put(*above, {});
}

// -- The tree ---------------------------------------------------------------------------------------------------------

void RKAnimNode::ResetLighting()
{
    // The old properties must go before the new ones are attached, or these would be removed with
    // them. Those at the top then apply to everything below.
    RemovePropertyFromTree(this, NiProperty::VERTEX_COLOR);
    RemovePropertyFromTree(this, NiProperty::MATERIAL);
    AttachProperty(new NiVertexColorProperty);
    auto* const material = new NiMaterialProperty;
    material->ambient = material->diffuse = material->specular = NiColor::WHITE;
    AttachProperty(material);
}

void RKAnimNode::StripKeyframeData()
{
    // The controllers themselves stay, so blenders still find a channel for each part and can give
    // it keys again.
    ForEachObject(this, [](NiAVObject& object) {
        if (auto* const keyframes = object.FindController<NiKeyframeController>())
            keyframes->SetData(nullptr);
    });
}

void RKAnimNode::CopyMembers(const RKAnimNode& original, NiCloneMap& copies)
{
    AnimatedNode::CopyMembers(original, copies);
    source = original.source;
    // Still points into the original's tree until PostClone exchanges it for the copied node.
    root = original.root, isOwnRoot = original.isOwnRoot;
    rootRest = original.rootRest, parentRest = original.parentRest;
}

void RKAnimNode::PostClone(const NiCloneMap& copies) { root = static_cast<NiNode*>(copies.Find(root)); }

NI_CREATE_CLONE(RKAnimNode)
