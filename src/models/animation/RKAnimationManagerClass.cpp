/*
 * Keeps the animations sorted by name and lets callers work with names alone. The two loaders fill
 * the array, from a file or from a tree in memory. Queries and blender operations look the name up
 * through Find; a hit is handed to the blender, which does the actual work. A saved game holds
 * only names and file names, and reading it back loads the files again.
 */
#include "models/animation/RKAnimationManagerClass.h"

#include "engine/objects/NiStream.h"
#include "framework/streams/RKFileStream.h"
#include "models/RKModelManager.h"
#include "platform/files/File.h"

// Allocated and left alive at exit, so that destructors of other static objects can still reach
// it.
RKAnimationManagerClass& g_kAnimationManager = *new RKAnimationManagerClass;

const RKAnimation* RKAnimationManagerClass::Find(const char* name) const
{
    // The test for null must come first, since a string_view cannot be made from a null pointer.
    return name ? animations.FindEntry(std::string_view(name)) : nullptr;
}

bool RKAnimationManagerClass::LoadAnimation(const char* fileName, const char* name)
{
    if (!fileName || !name || IsLoaded(name) || !FileExists(fileName))
        return false;
    NiStream stream;
    stream.SetTextureMap(&g_kModelManager.GetSharedTextures());
    if (!stream.Load(fileName))
        return false;
    // If the first object is no NiNode the cast gives null, and the animation is stored without
    // tracks and with length 0. Its name counts as loaded all the same.
    animations.Insert(std::make_unique<RKAnimation>(name, fileName, NiDynamicCast<NiNode>(stream.GetObjectAt(0))));
    return true;
}

bool RKAnimationManagerClass::MapDefaultAnimation(NiNode* node, const char* name)
{
    if (!node || !name || IsLoaded(name))
        return false;
    // The empty file name marks it as made in memory; SaveToStream writes null in its place.
    animations.Insert(std::make_unique<RKAnimation>(name, "", node));
    return true;
}

void RKAnimationManagerClass::FreeAnimation(const char* name)
{
    if (name)
        animations.Remove(std::string_view(name));
}

// 0 may also be the length of a loaded animation without keys; GetLength tells the two apart.
float RKAnimationManagerClass::GetAnimationLength(const char* name) const { return GetLength(name).value_or(0.0f); }

std::optional<float> RKAnimationManagerClass::GetLength(const char* name) const
{
    const RKAnimation* const animation = Find(name);
    return animation ? std::optional(animation->GetLength()) : std::nullopt;
}

RootMotion RKAnimationManagerClass::GetRootMotionKind(const char* name) const
{
    const RKAnimation* const animation = Find(name);
    return animation ? animation->GetRootMotion() : SAT_NORMAL;
}

// -- On a blender -----------------------------------------------------------------------------------------------------

bool RKAnimationManagerClass::UseAnimation(RKAnimBlender& blender, const char* name, bool exclusive, float time,
                                           float keyTime) const
{
    const RKAnimation* const animation = Find(name);
    if (animation)
        blender.Play(*animation, exclusive, time, keyTime);
    return animation;
}

bool RKAnimationManagerClass::BlendAnimation(RKAnimBlender& blender, float time, float seconds, bool loop,
                                             bool exclusive, bool useDefault, const char* name) const
{
    const RKAnimation* const animation = Find(name);
    if (animation)
        blender.Blend(*animation, time, seconds, loop, exclusive, useDefault);
    return animation;
}

bool RKAnimationManagerClass::UseDefault(RKAnimBlender& blender, const char* name) const
{
    const RKAnimation* const animation = Find(name);
    if (animation)
        blender.TakeRest(*animation);
    return animation;
}

bool RKAnimationManagerClass::PositionUsingAnimation(RKAnimBlender& blender, const char* name) const
{
    const RKAnimation* const animation = Find(name);
    if (animation)
        blender.TakeFirstKeys(*animation);
    return animation;
}

// -- Saved games ------------------------------------------------------------------------------------------------------

bool RKAnimationManagerClass::SaveToStream(RKFileStream& stream) const
{
    stream.WriteInt(animations.GetCount());
    for (std::int32_t i = 0; i < animations.GetCount(); ++i) {
        const RKAnimation& animation = *animations.At(i);
        stream.WriteSizedString(animation.GetName().c_str());
        stream.WriteSizedString(animation.GetFileName().empty() ? nullptr : animation.GetFileName().c_str());
    }
    return stream.GetError() == 0;
}

bool RKAnimationManagerClass::LoadFromStream(RKFileStream& stream)
{
    for (std::int32_t left = stream.ReadCount(2 * sizeof(std::int32_t)); left > 0 && stream.GetError() == 0; --left) {
        // The name is read before the file name, in the order in which SaveToStream wrote them.
        const std::optional<std::string> name = stream.ReadSizedString(), fileName = stream.ReadSizedString();
        // An entry that lacks either string is passed over. The result is ignored: a name already
        // loaded keeps its present animation, and a file that is gone does not make the whole load
        // fail.
        if (name && fileName)
            LoadAnimation(fileName->c_str(), name->c_str());
    }
    return stream.GetError() == 0;
}
